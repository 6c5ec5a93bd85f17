/*
 * Reads the command line and hands the work to the building, report or chart code, whose result
 * becomes the exit code. Words that fit no command print the usage to the error stream and give 2;
 * an exception prints its message and gives 1.
 */
#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "tools/missions/Build.h"
#include "tools/missions/Chart.h"
#include "tools/missions/Report.h"

namespace {

constexpr const char* Usage =
    "missions build [NAME]     makes the mission catalogue and the trajectory tables of the text\n"
    "                          tables in content/catalog/; with a name, only that craft's tables\n"
    "missions build --check    only tells whether the files in content/ are those\n"
    "missions report [NAME]    one line for each flight, or one for each piece of one flight\n"
    "missions chart NAME FILE  draws the path from above; the ending tells the kind of picture\n";

int Run(const std::vector<std::string>& words) {
    using namespace Corvane::Missions;
    const std::string command = words.empty() ? "" : words[0];
    // Looked for among all words and before any command, so asking for help never starts a build.
    if (std::ranges::count(words, "--help")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    // Must come before the next test, which would take "--check" for a craft's name.
    if (command == "build" && words.size() == 2 && words[1] == "--check")
        return Check("content");
    if (command == "build" && words.size() <= 2)
        return Build("content", words.size() == 2 ? words[1] : "");
    if (command == "report" && words.size() <= 2)
        return words.size() == 2 ? Report(words[1]) : Report();
    if (command == "chart" && words.size() == 3)
        return Chart(words[1], words[2]);
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        // Leaves out the program's own name, so the command is word 0.
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "missions: %s\n", error.what());
        return 1;
    }
}
