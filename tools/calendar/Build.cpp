/*
 * Computes the calendar's events, turns them into the texts of three files, and either writes
 * these or compares them with what is on disk. Both entry points go through Files, so Check judges
 * the same texts that Build writes. AllEvents searches the sky on several threads while the main
 * thread does the flights, then merges the lists.
 */
#include "tools/calendar/Build.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <future>

#include "engine/runtime/Files.h"
#include "tools/calendar/CalendarFiles.h"
#include "tools/calendar/EventPictures.h"
#include "tools/calendar/FlightEvents.h"
#include "tools/calendar/SkyEvents.h"
#include "tools/calendar/TypedEvents.h"

namespace Corvane::Calendar {

namespace fs = std::filesystem;

namespace {

Events AllEvents(const fs::path& content) {
    Events typed = TypedEvents(content);  // First: people hear of their mistakes at once.
    std::vector<std::future<Events>> groups;
    for (const auto compute :
         {MoonPhases, MoonDistances, Seasons, LunarEclipses, SolarEclipses, Oppositions,
          Elongations, Conjunctions, ClosestApproaches, Perihelia})
        groups.push_back(std::async(std::launch::async, compute));
    // Flights need the scene's catalogue, which belongs to the main thread.
    Events events = FlightEvents(content);
    AddTyped(std::move(typed), events);
    // Here get waits for its search and passes on an exception from it. Collecting in launch order
    // keeps the list independent of which search ends first.
    for (std::future<Events>& group : groups)
        std::ranges::move(group.get(), std::back_inserter(events));
    ChoosePictures(content, events);
    return events;
}

struct File {
    fs::path path;
    std::string text;
};

std::array<File, 3> Files(const fs::path& content) {
    const fs::path folder = content / "data/calendar";
    return {{{folder / "events.txt", EventsFile(AllEvents(content))},
             {folder / "eventTypes.txt", EventTypesFile()},
             {folder / "categories.txt", CategoriesFile()}}};
}

}  // namespace

int Build(const fs::path& content) {
    // All three texts exist before the first write, so an error while computing leaves the old
    // files alone.
    for (const auto& [path, text] : Files(content)) {
        Engine::Files::WriteAtomically(path, text);
        // Beside the rows there are an opening and a closing line: three rows make five line ends,
        // and 5 - 2 is 3.
        fmt::print("{:<40}{:>8} rows\n", path.string(), std::ranges::count(text, '\n') - 2);
    }
    return 0;
}

int Check(const fs::path& content) {
    int result = 0;
    for (const auto& [path, text] : Files(content))
        if (Engine::Files::TryRead(path) != text) {
            fmt::print("{} isn't what `calendar build` gives\n", path.string());
            result = 1;
        }
    if (result == 0)
        fmt::print("the calendar's files are what `calendar build` gives\n");
    return result;
}

}  // namespace Corvane::Calendar
