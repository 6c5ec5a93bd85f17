#include <cstdio>
#include <exception>
#include <string_view>

#include "tools/catalog/Import.h"

namespace {

constexpr const char* Usage =
    "catalog import SOURCES    takes figures out of the packages that tools/catalog/sources "
    "brings\n";

int Run(int count, char** arguments) {
    const std::string_view command = count > 1 ? arguments[1] : "";
    if (command == "import" && count == 3) {
        Corvane::Catalog::Import(arguments[2], "content/catalog");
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
        std::fprintf(stderr, "catalog: %s\n", error.what());
        return 1;
    }
}
