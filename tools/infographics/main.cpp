// Draws the pictures that show figures at a glance: see README.md.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <exception>

#include "tools/infographics/Build.h"

namespace {

constexpr const char* Usage =
    "infographics build [TAG…]     draws the pictures of these objects, or all of them anew, and "
    "their lists\n"
    "infographics sheet FILE.png [TAG|KEY…]   many pictures on one sheet\n"
    "infographics archives FOLDER  the same pictures as a server offers them\n";

// Returns 0 when the work is done or help was asked for and 2 when the words make no command.
// Failures arrive as exceptions, which main turns into 1.
int Run(const std::vector<std::string>& words) {
    using namespace Corvane::Infographics;
    const std::string command = words.empty() ? "" : words[0];
    // Looked for in any position and before the commands, so "build --help" draws nothing.
    if (std::ranges::count(words, "--help")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    if (command == "build") {
        // The list is empty when no tag follows.
        Build({words.begin() + 1, words.end()});
        return 0;
    }
    // A file name is required; the words after it may be missing.
    if (command == "sheet" && words.size() > 1) {
        MakeSheet(words[1], {words.begin() + 2, words.end()});
        return 0;
    }
    if (command == "archives" && words.size() == 2) {
        MakeArchives(words[1]);
        return 0;
    }
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // Leaves out the program's own name.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        fmt::print(stderr, "infographics: {}\n", error.what());
        return 1;
    }
}
