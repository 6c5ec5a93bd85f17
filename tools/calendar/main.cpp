/*
 * Turns the words of the command line into at most one call of the calendar's functions and the
 * outcome into an exit code. Run picks the branch by the first word and the number of words, and
 * falls through to the usage text when nothing fits. Errors thrown on the way reach main, which
 * prints them to stderr and answers 1.
 */
#include <algorithm>
#include <cstdio>
#include <exception>
#include <string>
#include <vector>

#include "tools/calendar/Build.h"
#include "tools/calendar/CometPath.h"
#include "tools/calendar/List.h"

namespace {

constexpr const char* Usage =
    "calendar build                computes the events and writes content/data/calendar/\n"
    "calendar build --check        only tells whether the files there are those\n"
    "calendar list FROM TO [KIND]  the events between two dates, such as 2026-08-01 2026-09-01\n"
    "                              or 2020-01-01 2040-01-01 SolarEclipse; times are UTC\n"
    "calendar comets               the table sky/model/CometReturns.inc\n"
    "calendar notices [OPTIONS]    what will be announced in the next 30 days, in local time;\n"
    "                              OPTIONS are the program's own, such as --now, --time-zone and\n"
    "                              --locale\n";

int Run(const std::vector<std::string>& words) {
    using namespace Corvane::Calendar;
    // Asked before the commands, so that `build --help` prints the text and writes no files.
    if (std::ranges::count(words, "--help")) {
        std::fputs(Usage, stdout);
        return 0;
    }
    const std::string command = words.empty() ? "" : words[0];
    if (command == "build" && words.size() == 1)
        return Build("content");
    if (command == "build" && words.size() == 2 && words[1] == "--check")
        return Check("content");
    if (command == "list" && (words.size() == 3 || words.size() == 4)) {
        List(words[1], words[2], words.size() == 4 ? words[3] : "");
        return 0;
    }
    if (command == "comets" && words.size() == 1) {
        std::fputs(CometReturnsFile("content").c_str(), stdout);
        return 0;
    }
    if (command == "notices") {
        Notices(Engine::Options::Parse({words.begin() + 1, words.end()}));
        return 0;
    }
    // An unknown command and a wrong number of words both end here, such as `list 2026-08-01`
    // without its second date.
    std::fputs(Usage, stderr);
    return 2;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::fprintf(stderr, "calendar: %s\n", error.what());
        return 1;
    }
}
