/*
 * The command line of the gallery tool. `main` passes on the words after the program's name, Run
 * picks the command, and its answer becomes the exit code. An exception from any of them ends as a
 * message and code 1, while words that fit no command give the usage and code 2.
 */
#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "engine/runtime/Runtime.h"
#include "tools/gallery/Build.h"

namespace {

constexpr const char* Usage =
    "gallery build           takes missing pictures of content/catalog/gallery.tsv, and writes\n"
    "                        content/data/Online/Gallery/\n"
    "gallery check           looks for what is missing there, black or twice the same\n"
    "gallery sheet FOLDER    contact sheets of all pictures, to judge them before they are "
    "committed\n";

int Run(const std::vector<std::string>& words) {
    using namespace Corvane::GalleryTool;
    if (std::ranges::count(words, "--help")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    // Must live until the command returns, as all of them need it. Help is answered before and
    // starts nothing. "content" is relative, so the tool has to run in the project's folder.
    const Engine::Runtime runtime;
    if (words == std::vector<std::string>{"build"})
        return Build("content");
    if (words == std::vector<std::string>{"check"})
        return Check("content");
    if (words.size() == 2 && words[0] == "sheet")
        return Sheet("content", words[1]);
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "gallery: %s\n", error.what());
        return 1;
    }
}
