/*
 * Turns the rows of calendar-events.tsv into events and merges them with the computed ones.
 * TypedEvents checks kind, date and object ids of a row, the ids against the lists in
 * Sky::Objects, and stops at the first row that fails. A row then gives one event, or one for each
 * year or fifth year up to LastYear. AddTyped compares the results with the computed events, where
 * a typed flight event replaces its counterpart, corrects its date or is added.
 */
#include "tools/calendar/TypedEvents.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cstdio>
#include <span>
#include <sstream>

#include "astronomy/time/DateText.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/culture/DateTime.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/calendar/EventKinds.h"
#include "tools/missions/Flights.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Calendar {

using Catalog::TextTable;

namespace {

constexpr int FirstYear = 2020, LastYear = 2050;  // of what comes again
constexpr int YearsBetweenAnniversaries = 5;

struct Day {
    int year = 0, month = 0, day = 0;
    /// At noon it is that day nearly everywhere on the Earth.
    int hour = 12, minute = 0;

    // Month, day and time stay as typed; only the year is exchanged, so one row can serve many
    // years.
    double In(int otherYear) const {
        return TimeUtils::UTCtoJD({otherYear, month, day, hour, minute, 0});
    }
};

Day DayOf(const TextTable::Row& row) {
    const std::string& text = row.Text("date");
    Day day;
    // Takes any character after the minutes. For 2004-09-08T15:58Z sscanf then reports 6 fields,
    // the expected length falls to 10, and the text with its 17 characters is refused.
    char end = 0;
    const int found = std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d%c", &day.year, &day.month,
                                  &day.day, &day.hour, &day.minute, &end);
    // Comparing the length enforces leading zeros and whole times: 1781-3-13 has 9 characters and
    // 2004-09-08T15 has 13, and neither passes. With the date alone, the time stays at noon.
    const size_t length = found == 5 ? 16 : 10;
    if (found < 3 || text.size() != length || day.month < 1 || day.month > 12 || day.day < 1 ||
        day.day > Engine::DateTime::DaysInMonth(day.year, day.month) || day.hour > 23 ||
        day.minute > 59)
        row.Fail(
            fmt::format("expected a date such as 1781-03-13 or 2004-09-08T15:58, got {}", text));
    return day;
}

using Kinds = std::span<const EventType>;

/// These happen once.
constexpr EventType OfFlights[] = {EventType::OrbitInsertion, EventType::SpacecraftFlyby,
                                   EventType::SpacecraftLanding};
constexpr EventType Others[] = {EventType::Discovery, EventType::SpacecraftFailure};
/// These come every year.
constexpr EventType Yearly[] = {EventType::AstronomerBirthday, EventType::AstronautBirthday,
                                EventType::InternationalAstronomyHolidays, EventType::Anniversary};

bool IsOneOf(Kinds kinds, EventType kind) {
    return std::ranges::find(kinds, kind) != kinds.end();
}

EventType KindOf(const TextTable::Row& row) {
    const std::string& name = row.Text("kind");
    std::vector<std::string_view> names;
    for (const Kinds kinds : {Kinds(OfFlights), Kinds(Others), Kinds(Yearly)})
        for (const EventType kind : kinds) {
            // Qualified, because the plain name would find only the function we are in. The names
            // are collected for the message, and kinds outside the three lists are refused.
            names.push_back(Calendar::KindOf(kind).name);
            if (names.back() == name)
                return kind;
        }
    row.Fail(fmt::format("expected one of {}, got {}", fmt::join(names, ", "), name));
}

const Sky::MissionSolarObject* CraftOf(const std::string& id) {
    const auto& craft = Sky::Objects::Instance().missionObjects;
    const auto found = std::ranges::find(craft, id, &Sky::SolarObject::objString);
    return found == craft.end() ? nullptr : *found;
}

std::string GalleryTagOf(const std::string& id) {
    const auto& bodies = Sky::Objects::Instance().solarObjects;
    const auto body = std::ranges::find(bodies, id, &Sky::SolarObject::objString);
    return body == bodies.end() ? "" : (*body)->galleryTag();
}

/// Satellites are known by their numbers alone: which of them are there is up to a server.
const std::string& CheckedId(const TextTable::Row& row, const std::string& id) {
    const auto& bodies = Sky::Objects::Instance().solarObjects;
    if (!id.starts_with("6-") && !CraftOf(id) &&
        std::ranges::find(bodies, id, &Sky::SolarObject::objString) == bodies.end())
        row.Fail(fmt::format("expected the kind and number of an object, such as 2-7, got {}", id));
    // This is the caller's own string, not a copy, so it must outlive the use of the result.
    return id;
}

std::vector<std::string> ObjectsOf(const TextTable::Row& row) {
    std::vector<std::string> ids;
    std::istringstream list(row.Text("objects"));
    for (std::string id; std::getline(list, id, ',');)
        ids.push_back(CheckedId(row, id));
    // EventIn takes the first object without asking. Text between commas is used as it is: in
    // "2-5, 2-6" the second id starts with a space and isn't found.
    if (ids.empty())
        row.Fail("expected at least one object");
    return ids;
}

Event EventIn(int year, const TextTable::Row& row, EventType kind, const Day& day) {
    Event event;
    event.kind = kind;
    event.start = day.In(year);
    event.selected = CheckedId(row, row.Text("selected"));
    event.objects = ObjectsOf(row);
    event.name = row.Text("name");
    event.text = row.Text("text");
    event.mark = "_" + row.Text("word");
    if (kind == EventType::Anniversary) {
        event.values = {static_cast<double>(year - day.year)};
        const Sky::MissionSolarObject* craft = CraftOf(event.objects.front());
        // While the craft is between launch and stop on that date, it is shown itself; otherwise
        // the typed choice stays.
        if (craft && event.start > craft->LaunchJD() && event.start < craft->StopJD())
            event.selected = event.objects.front();
    }
    // Has to come last, since an anniversary may have changed the selection.
    event.portrait = GalleryTagOf(event.selected);
    return event;
}

}  // namespace

Events TypedEvents(const std::filesystem::path& content) {
    const Missions::Flights flights(content);
    const TextTable table = TextTable::Read(content / "catalog/calendar-events.tsv");
    Events events;
    for (size_t i = 0; i < table.Size(); ++i) {
        const TextTable::Row row = table[i];
        const EventType kind = KindOf(row);
        const Day day = DayOf(row);
        // A flight event may lack a name, because AddTyped can use it just to correct a computed
        // date.
        if (row.Text("name").empty() && !IsOneOf(OfFlights, kind))
            row.Fail("expected a name: no flight gives events of this kind");
        if (!IsOneOf(Yearly, kind)) {
            events.push_back(EventIn(day.year, row, kind, day));
            continue;
        }
        // Starts after the year of the date itself, so no anniversary counts zero years. One of
        // 2004 comes in 2024, 2029 and so on to 2049; a date in 2050 or later gives nothing.
        for (int year = std::max(FirstYear, day.year + 1); year <= LastYear; ++year)
            if (kind != EventType::Anniversary ||
                (year - day.year) % YearsBetweenAnniversaries == 0)
                events.push_back(EventIn(year, row, kind, day));
    }
    return events;
}

void AddTyped(Events typed, Events& computed) {
    constexpr double SameVisit = 30;  // days: some come to a body more than once
    for (Event& event : typed) {
        // Other kinds than those of flights never match and are simply added. Objects may stand in
        // any order, and the 30 days keep two visits to the same body apart.
        const auto same = std::ranges::find_if(computed, [&](const Event& other) {
            return IsOneOf(OfFlights, event.kind) && other.kind == event.kind &&
                   std::abs(other.start - event.start) < SameVisit &&
                   std::ranges::is_permutation(other.objects, event.objects);
        });
        if (same == computed.end() && event.name.empty())
            throw std::invalid_argument(fmt::format(
                "calendar-events.tsv: no flight gives the {} of {} about {}: it needs a name",
                Calendar::KindOf(event.kind).name, fmt::join(event.objects, ","),
                Astronomy::DateText(event.start)));
        // Without a name only the start is taken over, and the computed name, text and values
        // stay. With a name the typed event replaces the whole computed one.
        if (same == computed.end())
            computed.push_back(std::move(event));
        else if (event.name.empty())
            same->start = event.start;
        else
            *same = std::move(event);
    }
}

}  // namespace Corvane::Calendar
