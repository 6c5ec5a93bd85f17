// Each kind of event of the packaged calendar, shown in the sky.

#include <gtest/gtest.h>

#include "app/calendar/CalendarProvider.h"
#include "app/core/scene/EventViews.h"
#include "app/core/state/States.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {
namespace {

// Shows events of the packaged calendar in a test scene and checks where the camera goes and how
// the clock runs. EventOf finds an event by its id without the common prefix and gives null for an
// unknown one, which the tests assert against before they show it. All cases of a test share one
// scene, so each must leave behind the state that the next one expects.
std::shared_ptr<CalendarEvent> EventOf(const std::string& id) {
    const CalendarEvents events = CalendarProvider::Instance().GetEvents();
    const auto event =
        std::ranges::find(*events, "event_2_" + id, [](const auto& e) { return e->EventID(); });
    return event == events->end() ? nullptr : *event;
}

TEST(StagedEvents, EachKindLooksAtItsBodyOnItsDay) {
    struct Case {
        const char *id, *followed;
        bool isOrrery = false;
    };
    const Case cases[] = {
        {"SolarEclipse_2026-08-12", "Earth base"},
        {"LunarEclipse_2026-03-03", "Moon base"},
        {"FullMoon_2026-03-03", "Moon base", true},
        {"MoonAtPerigee_2026-03-22", "Earth base"},
        {"Equinox_2026-03-20", "Sun base"},
        {"Opposition_2026-01-10_5", "Sun base", true},
        {"Elongation_2026-08-15_2", "Sun base", true},
        {"Conjunction_2020-12-21_5_6", "Sun base", true},
        {"Perihelion_2026-01-03_3", "Sun base"},
        {"ClosestApproach_2003-08-27_4", "Mars base"},
        {"OrbitInsertion_1976-06-19_197507501_4", "Mars base"},
        {"OrbitInsertion_2018-06-27_201407601_2162173", "Ryugu base"},
        {"SpacecraftLanding_2012-08-06_201107001_4", "201107001 base"},
        {"SpacecraftFlyby_2015-07-14_91_200600101", "200600101 base"},
        {"SpacecraftLaunch_2002-05-04_27424_3", "Earth base"},
        {"Discovery_1930-02-18_Pluto", "Pluto base"},
        {"Anniversary_2035-04-24_Hubble", "Earth base"},
        {"AstronomerBirthday_2041-11-08_Halley", "1P_Halley base"},
    };
    SceneInTest scene;
    scene.Open();
    for (const Case& c : cases) {
        const auto event = EventOf(c.id);
        ASSERT_TRUE(event) << c.id;
        // Without animation the camera is at its goal within the three frames below, so the checks
        // see the final view and not one on the way.
        SceneInTest::Camera().NoAnimation = true;
        EventViews::Show(*event);
        scene.Frames(3);
        SceneInTest::Camera().NoAnimation = false;
        EXPECT_EQ(SceneInTest::Followed(), c.followed) << c.id;
        EXPECT_EQ(States::isOrreryMode, c.isOrrery) << c.id;
        EXPECT_NEAR(Sky::ShownJD(), event->Start(), 0.3) << c.id;
        // The body's radius as a part of the camera's distance from it: 1 or more would put the
        // camera at or below the surface.
        const double size = SceneInTest::Viewer().SurfaceRadius(
                                *SceneInTest::Viewer().FollowTaggedObject()->SkyObj) /
                            SceneInTest::Camera().CameraDistance();
        EXPECT_LT(size, 1) << c.id << ": inside the body";
        // The mode is static and would otherwise carry over into the next case.
        States::isOrreryMode = false;
    }
}

// After 100 frames the clock must have moved on from the start of the event, but by less than the
// limit of its case. The limits are in days, like the dates: three minutes are 3/1440 of a day.
TEST(StagedEvents, TimePassesSlowlyEnoughToWatch) {
    constexpr double Minute = 1 / 1440.0;
    const std::pair<const char*, double> cases[] = {
        {"SpacecraftFlyby_2001-05-25_51_198908402", 3 * Minute},
        {"Discovery_1610-01-07_Callisto", 60 * Minute},
        {"Anniversary_2047-08-20_Voyager2", 180 * Minute},
    };
    SceneInTest scene;
    scene.Open();
    for (const auto& [id, most] : cases) {
        const auto event = EventOf(id);
        ASSERT_TRUE(event) << id;
        SceneInTest::Camera().NoAnimation = true;
        EventViews::Show(*event);
        scene.Frames(100);
        EXPECT_GT(Sky::ShownJD(), event->Start()) << id;
        EXPECT_LT(Sky::ShownJD(), event->Start() + most) << id;
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
