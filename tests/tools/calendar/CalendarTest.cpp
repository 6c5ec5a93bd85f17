// The packaged calendar against published times.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <set>
#include <sstream>

#include "app/calendar/CalendarProvider.h"
#include "astronomy/time/DateText.h"
#include "tests/app/core/SceneInTest.h"
#include "tools/tables/TextTable.h"

using namespace Corvane;
using Astronomy::DateText;
using Astronomy::ParseDate;
using Kelvara2::CalendarEvent;
using Kelvara2::EventType;

namespace {

constexpr double Minute = 1.0 / 1440;

/// In the scene, so that all objects are there.
struct Packaged : Kelvara2::SceneInTest {
    explicit Packaged(const std::string& locale = "en_US") : SceneInTest([] {}, In(locale)) {}

    CalendarEvent* Find(const std::string& id) const {
        const auto event = std::ranges::find(events, "event_2_" + id,
                                             [](const auto& event) { return event->EventID(); });
        return event == events.end() ? nullptr : event->get();
    }

    std::string Text(const std::string& id) const {
        const CalendarEvent* event = Find(id);
        return event ? event->Description() : "none: " + id;
    }

    const std::vector<std::shared_ptr<CalendarEvent>> events =
        *Kelvara2::CalendarProvider::Instance().GetEvents();

private:
    static Engine::Options In(const std::string& locale) {
        Engine::Options options = Options();
        options.locale = locale;
        return options;
    }
};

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
        {"Opposition_1930-01-09_91", "1930-01-09T12:29", "", 5},
        {"Opposition_2026-07-27_91", "2026-07-27T06:54", "", 5},
        {"OrbitInsertion_2000-02-14_199600801_2000433", "2000-02-14T15:33", "", 1},
        {"SpacecraftLastContact_1968-02-21_196800101_31", "1968-02-21T12:00", "", 1},
        {"OrbitInsertion_1969-07-19_196905903_31", "1969-07-19T17:22", "", 1},
        {"OrbitInsertion_1971-07-29_197106303_31", "1971-07-29T20:06", "", 1},
        {"OrbitInsertion_1976-06-19_197507501_4", "1976-06-19T16:38", "", 1},
        {"OrbitInsertion_2018-06-27_201407601_2162173", "2018-06-27T00:35", "", 1},
        {"SpacecraftFlyby_2010-12-08_2_201002005", "2010-12-08T07:39", "", 1},
        {"SpacecraftFlyby_2019-01-01_Arrokoth", "2019-01-01T05:33", "", 1},
        {"SpacecraftLanding_1970-09-24_197007201_3", "1970-09-24T05:26", "", 1},
        {"SpacecraftLanding_2020-12-05_Hayabusa2", "2020-12-05T17:54", "", 1},
        {"ClosestApproach_2003-08-27_4", "2003-08-27T09:51", "", 15},
        {"Conjunction_2020-12-21_5_6", "2020-12-21T18:23", "", 15},
        {"MoonAtPerigee_2023-01-21", "2023-01-21T20:57", "", 2},
        {"MoonAtPerigee_2026-12-24", "2026-12-24T08:31", "", 2},
        {"Perihelion_2026-01-03_3", "2026-01-03T17:16", "", 15},
        {"Conjunction_2032-11-13_1_0", "2032-11-13T06:42", "2032-11-13T11:07", 2}};
    const Packaged calendar;
    for (const auto& [id, start, end, minutes] : cases) {
        CalendarEvent* event = calendar.Find(id);
        ASSERT_TRUE(event) << id;
        EXPECT_NEAR(event->Start(), ParseDate(start), minutes * Minute)
            << id << " begins at " << DateText(event->Start());
        if (*end) {
            EXPECT_NEAR(event->FinishJD().value_or(0), ParseDate(end), minutes * Minute) << id;
        }
    }
}

TEST(Calendar, CometsComeBackOnTheirPublishedDays) {
    const Packaged calendar;
    const auto comets = Catalog::TextTable::Read("content/catalog/comets.tsv");
    std::set<std::string> expected, found;
    for (size_t i = 0; i < comets.Size(); ++i) {
        std::istringstream days(comets[i].Text("days"));
        for (std::string day; days >> day;)
            expected.insert("event_2_Perihelion_" + day.substr(0, 10) + "_" + comets[i].Text("id"));
    }
    for (const auto& event : calendar.events)
        if (event->Kind() == EventType::Perihelion)
            found.insert(event->EventID());
    EXPECT_GE(expected.size(), 64u);
    EXPECT_THAT(found, testing::IsSupersetOf(expected));
    // Nobody foretells what is more than one return ahead.
    EXPECT_EQ(std::ranges::count_if(found, [](const auto& id) { return id.ends_with("_1000025"); }),
              13);
}

// Total in one place and a ring in another. Some are so by a few metres of the shadow's length.
TEST(Calendar, FindsAllHybridEclipses) {
    const std::vector<std::string> published = {
        "1908-12-23", "1909-06-17", "1912-04-17", "1930-04-28", "1986-10-03",
        "1987-03-29", "2005-04-08", "2013-11-03", "2023-04-20", "2031-11-14",
        "2049-11-25", "2050-05-20", "2067-12-06"};
    const Packaged calendar;
    const std::string name = calendar.Find("SolarEclipse_2023-04-20")->Name();
    std::vector<std::string> found;
    for (const auto& event : calendar.events)
        if (event->Name() == name)
            found.push_back(event->EventID().substr(event->EventID().size() - 10));
    EXPECT_EQ(found, published);
}

TEST(Calendar, EventsFitTogether) {
    const Packaged calendar;
    ASSERT_GT(calendar.events.size(), 11800u);
    std::set<std::string> ids;
    std::map<EventType, std::vector<double>> moons;
    for (const auto& event : calendar.events) {
        const std::string& id = event->EventID();
        EXPECT_TRUE(ids.insert(id).second) << id;
        EXPECT_GT(event->FinishJD().value_or(1e9), event->Start()) << id;
        EXPECT_EQ(event->Name().find('%'), std::string::npos) << id << ": " << event->Name();
        EXPECT_EQ(event->Description().find('%'), std::string::npos) << id;
        EXPECT_TRUE(event->SelectedObject()) << id;
        for (const std::string& object : event->Objects())
            EXPECT_TRUE(Kelvara2::CalendarProvider::GetSkyObjectByObjectId(object)) << id;
        moons[event->Kind()].push_back(event->Start());
    }
    const std::vector<double>&newMoons = moons[EventType::NewMoon],
          &fullMoons = moons[EventType::FullMoon];
    for (size_t i = 1; i < newMoons.size(); ++i)
        EXPECT_NEAR(newMoons[i] - newMoons[i - 1], 29.55, 0.35) << DateText(newMoons[i]);
    for (const auto& event : calendar.events) {
        const bool isSolar = event->Kind() == EventType::SolarEclipse;
        if ((!isSolar && event->Kind() != EventType::LunarEclipse) ||
            event->Start() < newMoons.front() || event->Start() > newMoons.back())
            continue;
        const double middle = (event->Start() + event->FinishJD().value_or(0)) / 2;
        EXPECT_TRUE(std::ranges::any_of(isSolar ? newMoons : fullMoons, [&](double moon) {
            return std::abs(moon - middle) < 0.05;
        })) << event->EventID();
    }
}

TEST(Calendar, TellsLaunchesIntoOrbitFromThoseThatLeaveTheEarth) {
    const Packaged calendar;
    const auto text = [&](const std::string& launch) {
        return calendar.Text("SpacecraftLaunch_" + launch + "_3");
    };
    const std::string intoOrbit = text("1990-04-24_20580");                 // Hubble
    EXPECT_EQ(text("2014-12-05_201407701"), intoOrbit);                     // Orion EFT-1
    EXPECT_EQ(text("2001-08-08_200103401"), text("1977-09-05_197708401"));  // Genesis, Voyager 1
    EXPECT_NE(text("2001-08-08_200103401"), intoOrbit);
}

TEST(Calendar, TellsHowCraftLand) {
    const Packaged calendar;
    const std::pair<const char*, const char*> cases[] = {
        {"1969-07-20_196905903_31", "Two astronauts"},     // Apollo 11 on the Moon
        {"1969-07-24_196905903_3", "comes home"},          // and on the Earth
        {"1966-02-03_196600601_31", "all by themselves"},  // Luna 9
        {"2023-09-24_OSIRISREx", "The craft itself flew on"}};
    for (const auto& [landing, words] : cases) {
        const std::string text = calendar.Text(std::string("SpacecraftLanding_") + landing);
        EXPECT_NE(text.find(words), std::string::npos) << text;
    }
}

/// No ring of fire lasts "0 minutes", no planets are "0°" apart, and a partial eclipse leaves some
/// of the Sun.
TEST(Calendar, FiguresMakeSenseInTheirSentences) {
    const std::pair<const char*, const char*> cases[] = {
        {"MoonAtPerigee_2026-12-24", "The Moon is 356,650 km away"},
        {"SolarEclipse_1948-05-09", "up to 0.1 min"},
        {"SolarEclipse_2086-12-06", "99 per cent of the diameter"},
        {"Conjunction_2032-08-23_1_4", "only 0.01° apart"}};
    const Packaged calendar;
    for (const auto& [id, figure] : cases)
        EXPECT_NE(calendar.Text(id).find(figure), std::string::npos) << calendar.Text(id);
}

/// Nobody there would say "149 millions".
TEST(Calendar, CountsFarDistancesInJapaneseByHundredsOfMillions) {
    const Packaged calendar("ja_JP");
    EXPECT_NE(calendar.Text("Opposition_2025-01-16_4").find("0.96億km"), std::string::npos)
        << calendar.Text("Opposition_2025-01-16_4");
    for (const auto& event : calendar.events)
        if (event->Kind() == EventType::Perihelion) {
            EXPECT_NE(event->Description().find("億km"), std::string::npos) << event->EventID();
        }
}
