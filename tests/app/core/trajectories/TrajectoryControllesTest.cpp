/*
 * Runs the whole scene and checks the orbit lines in it: that they pass through their bodies
 * within half a pixel, and that they come and go with the setting and the selection. Lines are
 * looked up anew through LineOf whenever they are needed, as the manager may drop or replace them
 * between frames.
 */
#include "app/core/trajectories/TrajectoryControlles.h"

#include <gtest/gtest.h>

#include "app/core/scene/IMainScreen.h"
#include "app/core/state/States.h"
#include "engine/scene/Node.h"
#include "sky/render/lines/LineMesh.h"
#include "sky/render/trajectories/TrajectoryManager.h"
#include "sky/studio/DrawnLine.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {

using Sky::SolarObject;
using Sky::Trajectory;
using Sky::TrajectoryManager;

namespace {

// Null when the body has no line at present, which the tests also use as the sign that a line is
// gone.
Trajectory* LineOf(SolarObject& body) {
    return TrajectoryManager::Instance().GetTrajectory(body.TrajectoryObject.get(),
                                                       SkyCore::skyViewer.Get());
}

/// The largest distance between the body and its line in so many frames, in pixels. Counts those in
/// which the line is drawn.
double FarthestOff(SceneInTest& scene, SolarObject& body, int frames, int& drawnFrames) {
    double farthest = 0;
    for (int i = 0; i < frames; ++i) {
        scene.Frames(1);
        const Trajectory* line = LineOf(body);
        // Put this way round, the test also skips an opacity that isn't a number.
        if (!line || !(line->Alpha() > 0))
            continue;
        // Taken anew in each frame, as both the line and the body may have moved.
        const Sky::DrawnLine drawn(*line->Line());
        ++drawnFrames;
        // A ring counts as drawn but isn't measured.
        if (!drawn.isRing)
            farthest = std::max(farthest, drawn.DistanceTo(body.position, scene.Viewer()));
    }
    return farthest;
}

}  // namespace

// Whatever the clock, the wheel and the orrery do
TEST(TrajectoryControlles, LinesStayOnTheirBodies) {
    SceneInTest scene;
    scene.Open();
    for (const char* tag : {"Earth", "Moon", "Pluto"}) {
        SolarObject& body = scene.Body(tag);
        // Runs on through all seven calls, 480 frames in all. More than 100 must show the line, or
        // the limit of half a pixel would be met by drawing nothing.
        int frames = 0;
        scene.Select(tag);
        // Measured before Arrive, so while the camera is still on its way.
        EXPECT_LT(FarthestOff(scene, body, 300, frames), 0.5) << tag << ", on the flight";
        scene.Arrive();
        scene.LookFromNorth(body.SurfaceRadiusAtMaximalZoom() * 60);
        for (const double speed : {0.0, 0.1, 8.0, 100.0}) {
            Sky::TimeManager::Instance().SetJDspeed(speed);
            EXPECT_LT(FarthestOff(scene, body, 30, frames), 0.5)
                << tag << ", days a second: " << speed;
        }
        IMainScreen::Current()->SetOrreryMode(true, false);
        EXPECT_LT(FarthestOff(scene, body, 30, frames), 0.5) << tag << ", to the orrery";
        IMainScreen::Current()->SetOrreryMode(false, false);
        EXPECT_LT(FarthestOff(scene, body, 30, frames), 0.5) << tag << ", back";
        EXPECT_GT(frames, 100) << tag;
    }
}

TEST(TrajectoryControlles, OrbitsFollowTheSetting) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Mars");
    scene.Arrive();
    SolarObject &mars = scene.Body("Mars"), &earth = scene.Body("Earth");
    scene.Frames(60);
    ASSERT_TRUE(LineOf(earth) && LineOf(mars));

    // 20 frames are too few for the fade to end, so the line is switched on again while it hides
    // and has to turn back.
    States::isOrbits = false;
    scene.Frames(20);
    States::isOrbits = true;  // While they fade
    scene.Frames(100);
    EXPECT_TRUE(LineOf(earth) && !LineOf(earth)->IsHiding());

    States::isOrbits = false;
    scene.Frames(60);
    // After the fade the line is removed, not just transparent.
    EXPECT_FALSE(LineOf(earth));
    EXPECT_TRUE(LineOf(mars)) << "the selected one stays";
    // Drops the line of the selected body while the setting is off: the selection alone has to
    // bring it back, within two frames.
    TrajectoryManager::Forget(*mars.TrajectoryObject);  // New elements
    scene.Frames(2);
    EXPECT_TRUE(LineOf(mars));
    scene.Select("Earth");
    scene.Frames(60);
    EXPECT_TRUE(LineOf(earth));
    EXPECT_FALSE(LineOf(mars));
    // The setting is static and would otherwise stay off for the tests that follow.
    States::isOrbits = true;
}

}  // namespace Corvane::Kelvara2
