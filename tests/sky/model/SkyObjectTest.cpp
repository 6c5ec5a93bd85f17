/*
 * Checks what an observer on the ground is told about a body: rise, transit and set, the day's
 * list of events, and the figures shown as text. The times are Julian dates in UTC, and 0 stands
 * for an event that does not happen. Show(day) prepares the observer and the bodies before the
 * searches. The later tests make sure that moving the scene's origin or entering the orrery leaves
 * the figures alone, and that null objects can be compared.
 */
#include "sky/model/SkyObject.h"

#include <gtest/gtest.h>

#include <cmath>

#include "astronomy/time/DateText.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Corvane::Astronomy::ParseDate;

namespace {

/// "06:46" on the day that begins at `day`; 0 for "-".
double TimeOn(double day, const std::string& text) {
    // stoi stops at the colon, so the first call reads the hours and the second the minutes:
    // "06:46" is 6/24 + 46/1440 = 0.2819 of a day.
    return text == "-" ? 0 : day + std::stoi(text) / 24.0 + std::stoi(text.substr(3)) / 1440.0;
}

}  // namespace

// Times of an independent library, for the same heights of the horizon.
TEST(SkyObject, RisesCulminatesAndSetsAsInAnAlmanac) {
    SkyInTest sky;
    struct Case {
        double latitude, longitude;
        const char *day, *body, *rise, *transit, *set;
    };
    const Case cases[] = {
        {48.2, 16.4, "2000-01-01", "Sun", "06:46", "10:58", "15:09"},
        {48.2, 16.4, "2000-01-01", "Moon", "01:31", "06:53", "12:08"},
        {48.2, 16.4, "2024-03-20", "Sun", "04:57", "11:02", "17:07"},
        {48.2, 16.4, "2024-03-20", "Moon", "12:02", "20:04", "03:26"},
        {48.2, 16.4, "2024-06-21", "Sun", "02:55", "10:56", "18:58"},
        {48.2, 16.4, "2024-06-21", "Moon", "19:18", "22:51", "01:32"},
        {48.2, 16.4, "2026-12-25", "Moon", "16:51", "-", "08:09"},
        {-0.2, -78.5, "2000-01-01", "Sun", "11:14", "17:17", "23:21"},
        {-0.2, -78.5, "2024-06-21", "Moon", "23:15", "04:27", "10:39"},
        {69.65, 18.96, "2000-01-01", "Sun", "-", "10:47", "-"},
        {69.65, 18.96, "2000-01-01", "Moon", "02:32", "06:43", "10:37"},
        {69.65, 18.96, "2024-03-20", "Moon", "-", "19:53", "-"},
        {69.65, 18.96, "2024-06-21", "Sun", "-", "10:46", "-"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.body) + " on " + c.day);
        SkyStandIn observer(c.latitude, c.longitude);
        const double day = ParseDate(c.day);
        observer.Show(day);
        SolarObject& body = sky.Body(c.body);
        // Three minutes, as a fraction of a day.
        constexpr double Tolerance = 3.0 / 1440;
        const double correction = body.RiseSetCorrection();
        EXPECT_NEAR(body.GetRiseTime(day + 0.5, observer), TimeOn(day, c.rise), Tolerance);
        // -1 looks for the crossing downwards, between the two midnights. This can be the end of
        // an earlier pass: on 2024-03-20 the Moon sets at 03:26 and rises only at 12:02.
        EXPECT_NEAR(body.GetCrossZeroTime(observer, -1, day, day + 1, correction),
                    TimeOn(day, c.set), Tolerance);
        // The set belongs to that rise, even if it is tomorrow's.
        const double rise = body.GetRiseTime(day + 0.5, observer);
        const double set = body.GetSetTime(day + 0.5, observer, rise);
        // Without a rise there is no set to compare with it.
        EXPECT_TRUE(rise == 0 || (rise < set && set < rise + 1));
        // The Moon's transit comes later each day, so a day can pass without one, as 2026-12-25
        // does.
        if (std::string(c.transit) != "-") {
            EXPECT_NEAR(body.GetTransitTime(observer, c.longitude, day, day + 1),
                        TimeOn(day, c.transit), Tolerance);
        }
    }
}

TEST(SkyObject, ListsTheEventsOfADayInOrder) {
    SkyInTest sky;
    SkyStandIn observer(48.2, 16.4);
    const double day = ParseDate("2024-03-20");
    observer.Show(day);
    // The Moon is up at midnight: its day begins with a set.
    const auto events = sky.Body("Moon").GetAstronomicalEvents(observer, day, day + 2);
    using Event = SkyObject::AstronomicalEvent;
    std::vector<Event::Type> types;
    for (size_t i = 0; i < events.size(); ++i) {
        types.push_back(events[i].type);
        if (i > 0) {
            // Strictly later, so the same event cannot be listed twice.
            EXPECT_GT(events[i].JD, events[i - 1].JD);
        }
    }
    // By the table above the Moon sets at 03:26, rises at 12:02 and is highest at 20:04; the last
    // two events belong to the next day.
    EXPECT_EQ(types,
              (std::vector{Event::Set, Event::Rise, Event::MaxRise, Event::Set, Event::Rise}));
}

TEST(SkyObject, SearchesEndInTheShortestWindow) {
    SkyInTest sky;
    SkyStandIn observer(48.2, 16.4);
    // 3e-6 of a day is about a quarter of a second. The searches must still come to an end in a
    // window this small.
    const double day = ParseDate("2024-03-20"), moment = 3e-6;
    observer.Show(day);
    SolarObject& moon = sky.Body("Moon");
    EXPECT_NEAR(moon.GetMaximalRiseTime(observer, day, day + moment, 1), day, 2 * moment);
    // The Moon is already up at this midnight, so there is no upward crossing and the result is 0.
    EXPECT_EQ(moon.GetCrossZeroTime(observer, 1, day, day + moment, 0), 0);
}

// The scene's origin sits on the followed body, and the orrery moves planets together.
TEST(SkyObject, FiguresAreTheObserversWhateverTheSceneShows) {
    SkyInTest sky;
    Objects& objects = Objects::Instance();
    objects.FillSatellitesEmpty();
    SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
    SkyStandIn observer(48.2, 16.4);
    const double jd = ParseDate("2025-11-21T18:00");
    // A missing value becomes "no " and its key, so the lists keep their length and a mismatch
    // shows which figure is absent.
    const auto figures = [&] {
        std::vector<std::string> texts;
        for (SolarObject* body : {&sky.Body("Venus"), &sky.Body("Moon"), &sky.Body("Saturn"),
                                  objects.satellitesObj.at(0)})
            for (const char* key : {"ALT", "AZM", "SET", "VISUAL_MAGNITUDE", "APPARENT_DIAMETER"})
                texts.push_back(body->GetValueForKey(key, jd, *Objects::sun(), observer)
                                    .value_or(std::string("no ") + key));
        return texts;
    };
    observer.Show(jd);
    const std::vector<std::string> expected = figures();
    // A body's position is relative to the observer's centre, so adding that centre gives the
    // place of Venus, which becomes the new origin.
    objects.UpdatePositions(sky.Body("Venus").position + observer.Center(jd), jd, true);
    EXPECT_EQ(figures(), expected) << "Venus is followed";
    // At full progress the orrery moves the bodies in the scene, yet height, set time and
    // brightness must still come from the real places.
    objects.SetFakeSizeProgress(1);
    objects.UpdatePositions({}, jd, true);
    EXPECT_EQ(figures(), expected) << "in the orrery";
}

TEST(SkyObject, EqualityNeedsNumberAndKind) {
    SkyInTest sky;
    SolarObject &earth = sky.Body("Earth"), &mars = sky.Body("Mars");
    // Null is allowed on either side: two nulls are equal, and null equals no object.
    EXPECT_TRUE(SkyObject::AreObjectsEqual(nullptr, nullptr));
    EXPECT_FALSE(SkyObject::AreObjectsEqual(nullptr, &earth));
    EXPECT_TRUE(SkyObject::AreObjectsEqual(&earth, &earth));
    EXPECT_FALSE(SkyObject::AreObjectsEqual(&earth, &mars));
}
