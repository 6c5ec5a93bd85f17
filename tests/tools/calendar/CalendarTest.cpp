// The packaged calendar against published times.

#include <gtest/gtest.h>

#include <cmath>
#include <set>

#include "astronomy/time/DateText.h"
#include "tools/calendar/CalendarFiles.h"

using namespace Corvane::Calendar;
using Corvane::Astronomy::ParseDate, Corvane::Astronomy::DateText;

namespace {

constexpr double Minute = 1.0 / 1440;

const Events& Packaged() {
    static const Events events = ReadEvents("content/data/calendar/events.txt");
    return events;
}

const Event* Find(const std::string& id) {
    const auto event = std::ranges::find(Packaged(), "event_2_" + id, &Event::Id);
    return event == Packaged().end() ? nullptr : &*event;
}

}  // namespace

TEST(Calendar, TimesAreThoseOfAlmanacs) {
    struct Case {
        const char *id, *start, *end;
        double minutes;
    };
    const Case cases[] = {
        {"NewMoon_2000-01-06", "2000-01-06T18:14", "", 1.5},
        {"NewMoon_2024-04-08", "2024-04-08T18:21", "", 1.5},
        {"FullMoon_2025-09-07", "2025-09-07T18:09", "", 1.5},
        {"FirstQuarterMoon_2026-03-25", "2026-03-25T19:18", "", 1.5},
        {"Equinox_2000-03-20", "2000-03-20T07:35", "", 1.5},
        {"Equinox_2025-03-20", "2025-03-20T09:01", "", 1.5},
        {"Solstice_2025-12-21", "2025-12-21T15:03", "", 1.5},
        {"LunarEclipse_2025-09-07", "2025-09-07T16:27", "2025-09-07T19:56", 1.5},
        {"LunarEclipse_2026-03-03", "2026-03-03T09:50", "2026-03-03T13:17", 1.5},
        {"SolarEclipse_2024-04-08", "2024-04-08T16:39", "2024-04-08T19:55", 1.5},
        {"SolarEclipse_2026-08-12", "2026-08-12T16:58", "2026-08-12T18:34", 1.5},
        {"Opposition_2025-01-16_4", "2025-01-16T02:38", "", 2.5},
        {"Opposition_2026-01-10_5", "2026-01-10T08:42", "", 2.5},
        {"ClosestApproach_2003-08-27_4", "2003-08-27T09:51", "", 15},
        {"Conjunction_2020-12-21_5_6", "2020-12-21T18:23", "", 15},
        {"MoonAtPerigee_2023-01-21", "2023-01-21T20:57", "", 2},
        {"MoonAtPerigee_2026-12-24", "2026-12-24T08:31", "", 2},
        {"Perihelion_2026-01-03_3", "2026-01-03T17:16", "", 15},
        {"Conjunction_2032-11-13_1_0", "2032-11-13T06:42", "2032-11-13T11:07", 2}};
    for (const auto& [id, start, end, minutes] : cases) {
        const Event* event = Find(id);
        ASSERT_TRUE(event) << id;
        EXPECT_NEAR(event->start, ParseDate(start), minutes * Minute)
            << id << " begins at " << DateText(event->start);
        if (*end) {
            EXPECT_NEAR(event->end, ParseDate(end), minutes * Minute)
                << id << " ends at " << DateText(event->end);
        }
    }
}

TEST(Calendar, EventsFitTogether) {
    ASSERT_GT(Packaged().size(), 10000u);
    std::set<std::string> ids;
    double lastNew = 0;
    std::vector<double> newMoons, fullMoons;
    for (const Event& event : Packaged()) {
        EXPECT_TRUE(ids.insert(event.Id()).second) << event.Id();
        EXPECT_TRUE(event.end == 0 || event.end > event.start) << event.Id();
        if (event.kind == EventType::NewMoon) {
            if (lastNew != 0) {
                EXPECT_NEAR(event.start - lastNew, 29.55, 0.35) << event.Id();
            }
            lastNew = event.start;
            newMoons.push_back(event.start);
        } else if (event.kind == EventType::FullMoon) {
            fullMoons.push_back(event.start);
        }
    }
    for (const Event& event : Packaged()) {
        const bool isSolar = event.kind == EventType::SolarEclipse;
        if ((!isSolar && event.kind != EventType::LunarEclipse) || event.start < newMoons.front() ||
            event.start > newMoons.back())
            continue;
        EXPECT_TRUE(std::ranges::any_of(isSolar ? newMoons : fullMoons, [&](double moon) {
            return std::abs(moon - (event.start + event.end) / 2) < 0.05;
        })) << event.Id();
    }
}
