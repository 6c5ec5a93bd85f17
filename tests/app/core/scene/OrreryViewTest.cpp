/*
 * Switches the orrery on and off in a running scene, at once or gradually, and measures what
 * people would see: sizes on the screen, distances of moons in radii of their planets, and whether
 * the Sun covers a planet. The switch goes through IMainScreen::Current(), bodies are chosen
 * through the selection, and frames are stepped until flights and transitions are over. Since
 * distances and sizes change with the mode, the tests compare drawn values from the viewer and not
 * the real ones.
 */
#include "app/core/scene/OrreryView.h"

#include <gtest/gtest.h>

#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/state/States.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::Vector3D;

namespace {

float SizeOf(std::string_view tag) {
    // The viewer keeps computed values; without this the size could be that of an earlier state.
    SceneInTest::Viewer().InvalidateCaches();
    return SceneInTest::Viewer().PixelSize(SceneInTest::Body(tag));
}

}  // namespace

TEST(OrreryView, ABodyKeepsItsSizeOnTheScreenHoweverQuicklyTheViewChanges) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Saturn");
    scene.Arrive();
    const float size = SizeOf("Saturn");
    for (const bool immediately : {true, false}) {
        // On comes first, so that each way begins from the opposite state. An immediate switch has
        // to be right after one frame, a gradual one after 60.
        for (const bool on : {true, false}) {
            IMainScreen::Current()->SetOrreryMode(on, immediately);
            scene.Frames(immediately ? 1 : 60);
            EXPECT_NEAR(SizeOf("Saturn") / size, 1, 0.02) << immediately << on;
        }
    }
}

// The orrery keeps moons inside their planets until somebody comes to that system.
TEST(OrreryView, BringsTheMoonsOutHoweverPeopleGetThere) {
    SceneInTest scene;
    scene.Open();
    IMainScreen::Current()->SetOrreryMode(true, true);
    // Distance in drawn radii of the planet: below 1 the moon's centre is inside it, and 1.5 is
    // half a radius above the surface.
    const auto fromPlanet = [&](std::string_view moon, std::string_view planet) {
        return Vector3D::Distance(scene.Body(moon).position, scene.Body(planet).position) /
               scene.Viewer().GetSurfaceRadius(&scene.Body(planet));
    };
    scene.Selection().SelectObjectFromSearch(&scene.Body("Titan"), SelectTime::Exact(2461200));
    scene.Frames(200);
    EXPECT_GT(fromPlanet("Titan", "Saturn"), 1.5);

    // Somebody who changes his mind while they are still coming out doesn't dive into the planet.
    scene.Select("Io");
    scene.Frames(30);
    scene.Select("Europa");
    // The legs are planned while Io's system is still changing. Each must end more than a tenth of
    // a radius above the surface of its target.
    for (const FlightData& leg : scene.Camera().Flight().Legs())
        EXPECT_GT(leg.DistanceB(), 1.1 * scene.Viewer().GetSurfaceRadius(leg.B)) << leg.B->tag();
    scene.Arrive();
    EXPECT_GT(fromPlanet("Europa", "Jupiter"), 1.5);
}

// There it would have no size, and the camera would never come away from it.
TEST(OrreryView, GivesWayToASpacecraft) {
    SceneInTest scene;
    scene.Open();
    constexpr int VoyagerTwo = 197707601;
    Sky::MissionSolarObject* voyager = Sky::Objects::Instance().FindMissionById(VoyagerTwo);
    ASSERT_TRUE(voyager);
    const auto showOrrery = [](bool on) { IMainScreen::Current()->SetOrreryMode(on, false); };
    // The orrery may be complete, half gone or not yet begun when the spacecraft is chosen. Only
    // the first two cases wait for the flight to Jupiter to end.
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"shown",
         [&] {
             scene.Arrive();
             showOrrery(true);
             scene.Frames(60);
         }},
        {"on its way out",
         [&] {
             scene.Arrive();
             showOrrery(true);
             scene.Frames(60);
             showOrrery(false);
             scene.Frames(3);
         }},
        {"waiting for the end of a flight", [&] { showOrrery(true); }}};
    for (const auto& [what, prepare] : cases) {
        scene.Select("Jupiter");
        scene.Frames(10);
        prepare();
        scene.Selection().SetSelectedObject(voyager);
        scene.Arrive();
        scene.Frames(60);
        EXPECT_FALSE(States::isOrreryMode) << what;
        EXPECT_GT(scene.Viewer().PixelSize(*voyager), 100) << what;
    }
}

// There the Sun is a giant, and the camera may stand behind it.
TEST(OrreryView, TheSunStaysBesideThePlanetThatPeopleLookAt) {
    SceneInTest scene;
    scene.Open();
    const Sky::SolarObject& sun = scene.Body("Sun");
    for (const char* tag : {"Mercury", "Venus", "Earth", "Mars", "Jupiter", "Neptune"}) {
        const Sky::SolarObject& planet = scene.Body(tag);
        scene.Select(tag);
        scene.Arrive();
        for (const double distance :
             {scene.Camera().CameraDistance(), scene.Camera().limits.MaxDistance}) {
            const Vector3D away = (planet.position - sun.position).normalized();
            // Looking from the Sun towards the planet puts the camera on the line through both,
            // where a Sun that grows is most likely to get in the way.
            scene.Camera().FixCamera(distance, ViewRotation(away, Vector3D::up), true);
            IMainScreen::Current()->SetOrreryMode(true, false);
            scene.Frames(60);
            const Vector3D eye = scene.Viewer().Position();
            const Vector3D toPlanet = planet.position - eye, toSun = sun.position - eye;
            // The angle that the Sun's drawn radius covers; cut off at 1 for an eye inside it,
            // where asin would have no value.
            const double past = std::asin(std::min(
                1.0, scene.Viewer().GetSurfaceRadius(&scene.Body("Sun")) / toSun.magnitude()));
            // The Sun may be farther away than the planet, or nearer if its disc doesn't reach the
            // planet's centre.
            EXPECT_TRUE(toSun.magnitude() > toPlanet.magnitude() ||
                        Vector3D::Angle(toPlanet, toSun) > past)
                << tag << " from " << distance;
            EXPECT_LT(Vector3D::Angle(toPlanet, scene.Viewer().Forward()), 1e-3) << tag;
            // Off at once, so the next distance starts from the ordinary view.
            IMainScreen::Current()->SetOrreryMode(false, true);
            scene.Frames(2);
        }
    }
}
