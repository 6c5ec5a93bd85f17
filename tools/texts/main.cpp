#include <cstdio>
#include <exception>
#include <string_view>

#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tools/texts/BidiTables.h"
#include "tools/texts/Check.h"
#include "tools/texts/Help.h"
#include "tools/texts/Packages.h"
#include "tools/texts/Texts.h"

namespace {

constexpr const char* Usage =
    "texts build             makes the program's string tables and its help of content/texts\n"
    "texts check             looks for everything that somebody couldn't read\n"
    "texts import SOURCES    takes names out of the packages that tools/catalog/sources brings\n";

using namespace Corvane;

int Check() {
    const auto findings = Texts::Check(".");
    for (const std::string& line : Texts::TellWork("."))
        std::printf("%s\n", line.c_str());
    for (const std::string& finding : findings)
        std::printf("%s\n", finding.c_str());
    if (findings.empty())
        std::puts("no mistakes found");
    return findings.empty() ? 0 : 1;
}

int Run(int count, char** arguments) {
    const std::string_view command = count > 1 ? arguments[1] : "";
    if (command == "build" && count == 2) {
        const Engine::Runtime runtime;
        for (const auto& [name, text] : Texts::MakeFiles(Texts::ReadTables("content")))
            Engine::Files::WriteAtomically("content/resources/Localization/" + name, text);
        for (const auto& files : {Texts::MakeHelp("."), Texts::MakeBidiTables()})
            for (const auto& [name, bytes] : files)
                Engine::Files::WriteAtomically("content/" + name, bytes);
        return 0;
    }
    if (command == "check" && count == 2)
        return Check();
    if (command == "import" && count == 3) {
        Texts::ImportPackages(arguments[2], "content");
        return 0;
    }
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run(count, arguments);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "texts: %s\n", error.what());
        return 1;
    }
}
