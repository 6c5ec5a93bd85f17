#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/catalog/Build.h"
#include "tools/catalog/Icons.h"
#include "tools/catalog/Import.h"
#include "tools/catalog/Satellites.h"

namespace {

constexpr const char* Usage =
    "catalog import SOURCES    takes figures out of the packages that tools/catalog/sources "
    "brings\n"
    "catalog satellites SOURCES    makes the packaged category of satellites of the same packages\n"
    "catalog icons             draws the pictures of the search\n"
    "catalog build             makes the sky's database and star files of the text tables\n"
    "catalog build --check     only tells whether the files in content/ are those\n";

constexpr const char* Tables = "content/catalog";

int Check() {
    const auto differing = Corvane::Catalog::Check(Tables, "content");
    for (const std::string& file : differing)
        std::printf("content/%s isn't what the tables give\n", file.c_str());
    if (differing.empty())
        std::puts("all files are what the tables give");
    return differing.empty() ? 0 : 1;
}

int Run(int count, char** arguments) {
    const std::string_view command = count > 1 ? arguments[1] : "";
    if (command == "import" && count == 3) {
        Corvane::Catalog::Import(arguments[2], Tables);
        return 0;
    }
    if (command == "satellites" && count == 3) {
        Corvane::Catalog::WriteSatellites(arguments[2], Tables, "content");
        return 0;
    }
    if (command == "icons" && count == 2) {
        Corvane::Catalog::DrawIcons(Tables, "content");
        return 0;
    }
    if (command == "build" && count == 2) {
        Corvane::Catalog::Build(Tables, "content");
        return 0;
    }
    if (command == "build" && count == 3 && std::string_view(arguments[2]) == "--check")
        return Check();
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run(count, arguments);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "catalog: %s\n", error.what());
        return 1;
    }
}
