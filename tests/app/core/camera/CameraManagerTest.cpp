/*
 * Tests how the camera travels, stops, turns and changes its stage in the whole main scene. Most
 * tests open the scene, select a body or move a finger or wheel, let frames pass and then measure
 * the view: the distance, the angle to a body, or how far the followed body is from the middle.
 * With NoAnimation set, selecting takes the camera to its goal without a flight, which makes room
 * for many dates and spacecraft. The orrery flag is static and outlives a scene, so tests that set
 * it put it back at their end.
 */
#include "app/core/camera/CameraManager.h"

#include <gtest/gtest.h>

#include "app/core/camera/CameraControl.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "astronomy/time/DateText.h"
#include "engine/math/Random.h"
#include "engine/runtime/Screen.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

/// Where the followed object is on the screen, in pixels from the middle; huge behind the camera.
double OffMiddle() {
    SkyViewerScript& viewer = SceneInTest::Viewer();
    const Vector3D p =
        viewer.WorldToScreenCenteredPoint(viewer.FollowObject()->position - viewer.Position());
    // The huge value makes a comparison such as "less than one pixel" fail for a body behind the
    // camera, whose projected point might by chance lie in the middle.
    return p.z > 0 ? std::hypot(p.x, p.y) : 1e9;
}

// What the camera did within one frame: the way it went, in units of the scene, and the angle it
// turned by.
struct Step {
    double length;
    double turn;  // degrees
};

/// How the camera moves among the bodies, frame by frame, until it has arrived and rested.
std::vector<Step> Watch(SceneInTest& scene) {
    SkyViewerScript& viewer = scene.Viewer();
    // The origin of the coordinates moves along with the camera at times. Adding the zero point
    // gives a place that such a shift doesn't change, so it isn't taken for a leap.
    const auto place = [&] { return viewer.Position() + viewer.ZeroPoint(); };
    std::vector<Step> steps;
    Vector3D position = place();
    QuaternionD rotation = viewer.Rotation();
    // Ten frames in a row without flying count as rest; a new leg or flight sets the count back to
    // 0. The 2000 steps bound the loop if the camera doesn't arrive.
    for (int rest = 0; rest < 10 && steps.size() < 2000;) {
        scene.Frames(1);
        steps.push_back({Vector3D::Distance(place(), position),
                         QuaternionD::Angle(viewer.Rotation(), rotation) * 57.3});
        position = place();
        rotation = viewer.Rotation();
        rest = scene.Camera().Flying() ? 0 : rest + 1;
    }
    return steps;
}

/// The median of the nine values around.
double Usual(const std::vector<Step>& steps, size_t i) {
    // Needs four steps on either side of i, which the caller's loop sees to. The median is the
    // fifth smallest of the nine: a single leap among them hardly changes it, whereas it would
    // raise a mean and so hide itself.
    std::vector<double> around;
    for (size_t k = i - 4; k <= i + 4; ++k)
        around.push_back(steps[k].length);
    std::ranges::nth_element(around, around.begin() + 4);
    return around[4];
}

}  // namespace

// Worked out by hand for a window of 1280×720 with a field of view of 30°.
TEST(CameraManager, StopsWhereBodiesAreLargeOrSmall) {
    SceneInTest scene;
    scene.Open();
    struct Case {
        const char* tag;
        double arrival, min, max;
    };
    // A body fills 0.7 of the height on arrival, and half the field of view is 15°, so the
    // distance is the radius / (0.7 × tan 15°). The Earth's radius of 1 gives 1 / 0.18756 =
    // 5.3315; the Moon's 0.2727 gives 1.4539.
    const Case cases[] = {{"Sun", 582.69, 214.68, 8650210},
                          {"Earth", 5.3315, 1.9642, 570.09},
                          {"Moon", 1.4539, 0.42406, 10.177},
                          {"Jupiter", 58.504, 21.554, 2657.1}};
    CameraManager& camera = scene.Camera();
    for (const Case& c : cases) {
        scene.Select(c.tag);
        scene.Arrive();
        // Compared as ratios, since the distances reach from 0.4 to more than eight million.
        EXPECT_NEAR(camera.CameraDistance() / c.arrival, 1, 1e-3) << c.tag;
        EXPECT_NEAR(camera.limits.MinDistance / c.min, 1, 1e-3) << c.tag;
        EXPECT_NEAR(camera.limits.MaxDistance / c.max, 1, 1e-3) << c.tag;
    }
}

// Their radius counts the room around them.
TEST(CameraManager, ArrivesNearSmallSpacecraftAsNearOthers) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    for (const char* name : {"Hayabusa2", "OSIRIS-REx", "Voyager 2"}) {
        Sky::MissionSolarObject* craft = Sky::Objects::Instance().MissionByName(name);
        // Moves the clock to a time that suits the spacecraft. A frame has to pass so that it has
        // its place there before the camera goes to it.
        SelectTime::Now().Select(craft);
        scene.Frames(1);
        scene.Selection().SetSelectedObject(craft);
        scene.Frames(20);
        // 720 is the height of the window: spacecraft fill 0.7 of it, just as planets do.
        EXPECT_NEAR(scene.Viewer().PixelSize(*craft) / 720, 0.7, 0.01) << name;
    }
}

TEST(CameraManager, AStepAwayFromACometShowsItAndTheSun) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    struct Case {
        const char *comet, *date;
        double nearest;
    };
    // Halley's Comet is near the Sun in March 1986 and far out in 1990, so the nearest distance
    // from which both can be seen grows about fifteenfold.
    for (const Case& c :
         {Case{"1P_Halley", "1986-03-08", 8.32e4}, Case{"1P_Halley", "1990-01-01", 1.24e6},
          Case{"C_1996 B2 (Hyakutake)", "1996-03-25", 1.06e5}}) {
        KelvaraTimeManager::Instance().SetJD(Astronomy::ParseDate(c.date));
        scene.Select(c.comet);
        scene.Frames(50);
        // One stage outwards: from the comet to the Sun.
        scene.Viewer().UpdateFollowedObject(1);
        scene.Frames(50);
        EXPECT_EQ(scene.Followed(), "Sun base");
        EXPECT_NEAR(scene.Camera().limits.MinDistance / c.nearest, 1, 0.05) << c.date;
        // Leaves the comet again, as two cases in a row choose the same one.
        scene.Select("Earth");
        scene.Frames(50);
    }
}

TEST(CameraManager, FliesFromTheStarsToTheSun) {
    SceneInTest scene;
    // With the frame run by the constructor this is the 504th, the one in which the flight reaches
    // its end. The next frame declares the first flight over.
    scene.Frames(503);
    EXPECT_NEAR(scene.Camera().CameraDistance(), 582.69, 0.01);
    scene.Frames(1);
    EXPECT_FALSE(SkyCore::Instance->InitialFlight());
}

TEST(CameraManager, StaysWhereATouchEndsTheFirstFlight) {
    struct Case {
        int frame;
        bool orrery;
        double distance, max;
        const char* followed;
    };
    // The first distance lies on the curve of the flight. At frame 210 the camera is still beyond
    // what the Sun's nearer stage allows, so it is brought to that limit; at 300 it is within it
    // and stays. A distance of 0 means that it isn't checked.
    const Case cases[] = {{100, false, 3.662e10, 1e11, "Sun star"},
                          {210, false, 8650210, 8650210, "Sun base"},
                          {300, false, 4.898e6, 8650210, "Sun base"},
                          {504, true, 0, 26600, "Sun base"}};
    for (const Case& c : cases) {
        SceneInTest scene([&] { States::isOrreryMode = c.orrery; });
        // One frame has passed in the constructor already.
        scene.Frames(c.frame - 1);
        scene.Camera().cameraControl->OnBegin({640, 360});
        scene.Camera().cameraControl->OnEnd();
        if (c.distance > 0) {
            EXPECT_NEAR(scene.Camera().CameraDistance() / c.distance, 1, 1e-3) << c.frame;
        }
        // The touch must end the flight for good: the distance is the same a second later as right
        // after it.
        scene.Frames(50);
        if (c.distance > 0) {
            EXPECT_NEAR(scene.Camera().CameraDistance() / c.distance, 1, 1e-3) << c.frame;
        }
        EXPECT_NEAR(scene.Camera().limits.MaxDistance / c.max, 1, 1e-2) << c.frame;
        EXPECT_EQ(scene.Followed(), c.followed) << c.frame;
    }
    States::isOrreryMode = false;
}

TEST(CameraManager, FitsBodiesIntoUprightScreens) {
    SceneInTest scene;
    scene.Open();
    // The share of the window's width that the followed body takes up, once 60 frames have let the
    // camera adapt to a new size or goal.
    const auto width = [&] {
        scene.Frames(60);
        return scene.Viewer().PixelSize(*scene.Viewer().FollowObject()) /
               float(Engine::Screen::Width());
    };
    Engine::Screen::SetSize(540, 1170);
    EXPECT_NEAR(width(), 0.7, 0.01);  // turned while the Sun was shown
    scene.Select("Earth");
    scene.Arrive();
    EXPECT_NEAR(width(), 0.7, 0.01);
    Engine::Screen::SetSize(1170, 540);
    // In a wide window the height decides: 0.7 × 540 = 378 pixels of 1170, or 0.323 of the width.
    EXPECT_NEAR(width(), 0.7 * 540 / 1170, 0.01);
}

TEST(CameraManager, StaysWithABodyAtTheLimitWhenTheScreenTurns) {
    for (const bool orrery : {false, true}) {
        SceneInTest scene([&] { States::isOrreryMode = orrery; });
        Engine::Screen::SetSize(540, 1170);
        scene.Open();
        scene.Select("Saturn");
        scene.Arrive();
        // Sixty notches outwards take the camera to the far limit of Saturn's stage. A change of
        // the window's shape must not count as a push beyond it, which would hand the camera on to
        // the Sun.
        scene.Camera().cameraControl->OnWheel(-60);
        scene.Frames(100);
        for (const auto& [width, height] : {std::pair(1170, 540), {540, 1170}}) {
            Engine::Screen::SetSize(width, height);
            scene.Frames(100);
            EXPECT_EQ(scene.Followed(), "Saturn base") << width << (orrery ? ", orrery" : "");
        }
    }
    States::isOrreryMode = false;
}

// The grabbed point stays under the finger: that is how people notice that they hold the Earth.
TEST(CameraManager, TurnsABodyWithTheFinger) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Earth");
    scene.Arrive();
    // With the clock running the Earth would move on, and the grabbed point with it.
    KelvaraTimeManager::Instance().Stop();
    scene.Frames(5);
    SkyViewerScript& viewer = scene.Viewer();
    const Vector3D grabbed = -viewer.Forward();  // on the Earth's surface, in the middle
    const QuaternionD before = viewer.Rotation();

    scene.Drag({640, 360}, {100, 0}, 10);
    scene.Frames(60);
    // A pixel's place 100 to the right is seen at atan(100 × tan 15° / 360) = 4.26° from the
    // middle. From a distance of 5.3315 that ray meets the sphere where asin(5.3315 × sin 4.26°) =
    // 23.31° less 4.26° leaves 19.06° of turn.
    EXPECT_NEAR(QuaternionD::Angle(before, viewer.Rotation()) * 57.2958, 19.06, 0.05);
    // The surface point that was in the middle must now be seen where the finger let go, 100
    // pixels to the right.
    const Vector3D p = viewer.WorldToScreenCenteredPoint(viewer.FollowObject()->position + grabbed -
                                                         viewer.Position());
    EXPECT_NEAR(p.x, 100, 0.5);
    EXPECT_NEAR(p.y, 0, 0.5);
}

TEST(CameraManager, ClimbsToTheNextStageOnlyFromTheLimit) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Earth");
    scene.Arrive();
    CameraControl& control = *scene.Camera().cameraControl;
    // Turns the wheel, outwards for negative notches, and waits both for the spring at the limit
    // and for a flight to another stage before it tells who is followed.
    const auto turn = [&](float notches, int frames = 100) {
        control.OnWheel(notches);
        scene.Frames(frames);
        scene.Arrive();
        return scene.Followed();
    };
    EXPECT_EQ(turn(-60), "Earth base");  // far beyond the limit, but not from it
    EXPECT_NEAR(scene.Camera().CameraDistance(), 570.09, 1);
    EXPECT_EQ(turn(-1), "Earth base");  // springs back
    EXPECT_EQ(turn(1), "Earth base");
    // From inside the limit even three notches just lead back to it. Then one notch springs back,
    // and the next one climbs to the Sun.
    EXPECT_EQ(turn(-3), "Earth base");
    EXPECT_EQ(turn(-1), "Earth base");
    EXPECT_EQ(turn(-1), "Sun base");
    EXPECT_NEAR(scene.Camera().CameraDistance() / 90121, 1, 0.01);
    EXPECT_EQ(turn(1), "Sun base");  // nearer, to the limit
    EXPECT_EQ(turn(2), "Earth base");
    // Who only turns on gets there, too.
    for (int i = 0; i < 60 && scene.Followed() == "Earth base"; ++i)
        turn(-1, 5);
    EXPECT_EQ(scene.Followed(), "Sun base");
}

TEST(CameraManager, PlansItsWay) {
    // One expected leg of the flight; a distance of 0 means that it isn't checked.
    struct Leg {
        const char *from, *to;
        double distance;
    };
    struct Case {
        const char *from, *to;
        double tappedFrom;  // from above at this distance; 0: chosen by name
        std::vector<Leg> legs;
    };
    // The Earth chosen by name from close to the Sun needs a first leg that draws back to 108600.
    // Tapped from 110000 it is in view already, and one leg does. From the Moon to Io the way
    // leads by the Sun.
    const Case cases[] = {
        {"Sun", "Earth", 0, {{"Sun", "Sun", 108600}, {"Sun", "Earth", 5.3315}}},
        {"Sun", "Earth", 110000, {{"Sun", "Earth", 5.3315}}},
        {"Moon", "Earth", 0, {{"Moon", "Earth", 276}, {"Earth", "Earth", 5.3315}}},
        {"Moon", "Io", 0, {{"Moon", "Sun", 0}, {"Sun", "Io", 1.524}}},
        {"Jupiter", "Europa", 1500, {{"Jupiter", "Europa", 1.306}}},
    };
    for (const Case& c : cases) {
        SceneInTest scene;
        scene.Open();
        // Opening ends at the Sun, so cases that begin there need no flight to their start.
        if (scene.Followed() != c.from + std::string(" base")) {
            scene.Select(c.from);
            scene.Arrive();
        }
        const std::string what = c.from + std::string(" to ") + c.to;
        if (c.tappedFrom > 0) {
            scene.LookFromNorth(c.tappedFrom);
            ASSERT_TRUE(scene.Tap(c.to)) << what;
        } else {
            scene.Select(c.to);
        }
        // Has to be looked at before any frame runs, because legs vanish from the list as they are
        // flown.
        const auto& legs = scene.Camera().Flight().Legs();
        ASSERT_EQ(legs.size(), c.legs.size()) << what;
        for (size_t i = 0; i < c.legs.size(); ++i) {
            EXPECT_EQ(legs[i].A->tag(), c.legs[i].from) << what;
            EXPECT_EQ(legs[i].B->tag(), c.legs[i].to) << what;
            if (c.legs[i].distance > 0) {
                EXPECT_NEAR(legs[i].DistanceB() / c.legs[i].distance, 1, 0.02) << what;
            }
        }
        scene.Arrive();
        EXPECT_LT(OffMiddle(), 1) << what;
    }
}

// Wherever the bodies are, the flight ends in front of its goal, the right way round, and not over
// the night.
TEST(CameraManager, ArrivesAtAnyDate) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    // A constant seed gives the same bodies and dates in each run, so a failure can be repeated.
    Engine::SeededRandom random(7);
    const auto& bodies = Sky::Objects::Instance().solarObjects;
    for (int i = 0; i < 300; ++i) {
        Sky::SolarObject* body = bodies[random.Next(static_cast<int>(bodies.size()))];
        if (!body->IsSelectable)
            continue;
        KelvaraTimeManager::Instance().SetJD(2415020 +
                                             73050 * random.NextDouble());  // 1900 to 2100
        scene.Frames(1);
        // Must be asked before the selection changes. A body selected already keeps its view,
        // whatever side that shows, so 180° then demands nothing.
        const bool isAnother = scene.Selection().SelectedObject() != body;
        scene.Selection().SetSelectedObject(body);
        scene.Frames(3);
        const QuaternionD view = scene.Viewer().Rotation();
        // A rotation is a quaternion of length 1; any other length would distort the view.
        ASSERT_NEAR(QuaternionD::Dot(view, view), 1, 1e-9) << body->tag();
        ASSERT_LT(OffMiddle(), 1) << body->tag() << " at " << Sky::TimeManager::Instance().JD();
        const Vector3D fromSun = body->position - scene.Body("Sun").position;
        // The angle between the view and the sunlight: at 0° the camera looks at the middle of the
        // day side, at 180° at the night. Up to 111° part of the day side is still in sight.
        ASSERT_LT(Vector3D::Angle(scene.Viewer().Forward(), fromSun) * 57.3, isAnother ? 111 : 180)
            << body->tag() << " at " << Sky::TimeManager::Instance().JD();
    }
}

// Wherever on its way round Mars the spacecraft is left.
TEST(CameraManager, ComesBackFromSpacecraftOverTheDay) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    Sky::SolarObject* craft = Sky::Objects::Instance().FindMissionById(200502901);
    const Vector3D& sun = scene.Body("Sun").position;
    for (int i = 0; i < 8; ++i) {
        // Steps of 0.01 days are 14.4 minutes, so the eight of them spread over about 100 minutes
        // of the spacecraft's way round.
        KelvaraTimeManager::Instance().SetJD(2460000 + 0.01 * i);
        scene.Frames(1);
        scene.Selection().SetSelectedObject(craft);
        scene.Frames(3);
        scene.Select("Mars");
        scene.Frames(3);
        // 1.94 radians are the same 111° as at any other date.
        EXPECT_LT(Vector3D::Angle(scene.Viewer().Forward(), scene.Body("Mars").position - sun),
                  1.94)
            << i;
    }
}

// A flight to what is in view has one leg, and begins while the clock runs.
TEST(CameraManager, TheClockDoesntLeapWhenAFlightBegins) {
    SceneInTest scene;
    scene.Open();
    scene.Select("Earth");
    scene.Arrive();
    scene.Frames(20);
    Sky::SolarObject* voyager = Sky::Objects::Instance().FindMissionById(197708401);
    const Vector3D ahead = (voyager->position - scene.Body("Earth").position).normalized();
    // Looks 0.3 radians, or 17°, past the spacecraft. Half the window's width covers about 25°, so
    // it is in view but not in the middle, and there is a flight to make.
    scene.Camera().FixCamera(
        {}, ViewRotation(QuaternionD::AngleAxis(0.3, Vector3D::up) * ahead, Vector3D::up), true);
    scene.Frames(2);
    const double before = Sky::TimeManager::Instance().JD();
    scene.Selection().SetSelectedObject(voyager);
    scene.Frames(5);
    // If the flight were over already, the clock would no longer be seen at its beginning.
    ASSERT_TRUE(scene.Camera().Flying());
    EXPECT_GT(Sky::TimeManager::Instance().JD(), before);
    EXPECT_LT(Sky::TimeManager::Instance().JD(), before + 0.1);
}

TEST(CameraManager, FliesWithoutJerks) {
    SceneInTest scene;
    scene.Open();
    scene.Frames(10);
    const auto check = [&](const std::string& what) {
        const std::vector<Step> steps = Watch(scene);
        ASSERT_GT(steps.size(), 50) << what;
        // Leaves out four steps at both ends, where Usual would reach outside the list.
        for (size_t i = 4; i + 4 < steps.size(); ++i) {
            // A thousandth of the distance is the least yardstick. Near rest the usual step is
            // almost 0, and the smallest movement would otherwise be many times as long.
            const double least = 1e-3 * scene.Camera().CameraDistance();
            ASSERT_LT(steps[i].length, 10 * std::max(least, Usual(steps, i))) << what << " " << i;
            // At 50 frames a second 4° a frame are 200° a second.
            ASSERT_LT(steps[i].turn, 4) << what << " " << i;
        }
        EXPECT_LT(OffMiddle(), 1) << what;
    };
    for (const double speed : {0.0, 8.0}) {
        for (const char* tag : {"Earth", "Mars", "Phobos", "Io", "Moon", "Charon", "Saturn"}) {
            // The maximum is raised before the speed is set, so that the speed of 8 lies within
            // it.
            Sky::TimeManager::Instance().MaxSpeed = 8;
            Sky::TimeManager::Instance().SetJDspeed(speed);
            scene.Select(tag);
            check(tag);
        }
        // Three stages outwards and three back in.
        for (const int stage : {1, 1, 1, -1, -1, -1}) {
            scene.Viewer().UpdateFollowedObject(stage);
            check("stage " + scene.Followed());
        }
    }
    // Somebody who changes his mind on the way
    scene.Select("Jupiter");
    // Two seconds on the way, then a new goal: the second flight has to take over from wherever
    // the first one has brought the camera, without a leap.
    scene.Frames(100);
    scene.Select("Venus");
    check("Venus instead of Jupiter");
}

// There planets are few solar radii away, and flights arrive from the Sun's side.
TEST(CameraManager, StaysOutOfTheSunInTheOrrery) {
    {
        // The inner block ends the scene before the flag is put back, so the scene sees the orrery
        // for its whole life.
        SceneInTest scene([] { States::isOrreryMode = true; });
        scene.Open();
        const Sky::SolarObject& sun = scene.Body("Sun");
        for (const char* tag : {"Mercury", "Earth", "Jupiter"}) {
            scene.Select(tag);
            scene.Arrive();
            scene.Camera().cameraControl->OnWheel(-10);
            scene.Frames(100);
            EXPECT_GT(Vector3D::Distance(scene.Viewer().Position(), sun.position),
                      scene.Viewer().SurfaceRadius(scene.Body("Sun")))
                << tag;
        }
    }
    States::isOrreryMode = false;
}

// At a launch or a splashdown the Earth fills half the view, and no finger gets below the ground.
TEST(CameraManager, SeesLowSpacecraftFromAbove) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    SkyViewerScript& viewer = scene.Viewer();
    const struct {
        const char* name;
        bool atEnd;
        const char* over;
    } cases[] = {{"Galileo", false, "Earth"},
                 {"Buran", false, "Earth"},
                 {"Apollo 11", true, "Earth"},
                 {"Columbia", true, "Earth"},
                 {"Lunar Reconnaissance Orbiter", false, "Earth"},
                 {"BepiColombo", true, "Mercury"}};
    for (const auto& [name, atEnd, over] : cases) {
        Sky::MissionSolarObject& craft = *Sky::Objects::Instance().MissionByName(name);
        Sky::SolarObject& body = scene.Body(over);
        // Height over the ground in units of the scene, in which the Earth's radius is 1; below 0
        // the camera would be inside the body.
        const auto height = [&] {
            return Vector3D::Distance(viewer.Position(), body.position) -
                   viewer.SurfaceRadius(body);
        };
        // Every case starts from the Sun, so that the camera has to arrive anew.
        scene.Select("Sun");
        scene.Frames(2);
        KelvaraTimeManager::Instance().SetJD(atEnd ? craft.StopJD() : craft.LaunchJD());
        scene.Selection().SetSelectedObject(&craft);
        scene.Frames(3);
        EXPECT_GT(height(), 0) << name;
        EXPECT_LT(height(), 0.5) << name;
        // Down once and up twice, so the camera is pushed to both sides of where it began.
        // Starting half the way before the middle keeps the finger in the window: 300 goes from
        // 210 to 510.
        for (const float way : {300.f, -300.f, -300.f}) {
            scene.Drag({640, 360 - way / 2}, {0, way}, 5);
            EXPECT_GT(height(), 0) << name << " dragged by " << way;
        }
    }
}

TEST(CameraManager, SeesTheWorldThatASpacecraftLeavesOrPasses) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    SkyViewerScript& viewer = scene.Viewer();
    const struct {
        const char *craft, *date, *world;
    } cases[] = {{"Akatsuki", "2010-05-21T00:30", "Earth"},
                 {"Dawn", "2007-09-27T14:00", "Earth"},
                 {"Gaia", "2013-12-19T11:30", "Earth"},
                 {"Voyager 1", "1979-03-05T12:05", "Jupiter"},
                 {"Voyager 2", "1989-08-25T03:56", "Neptune"},
                 {"New Horizons", "2015-07-14T11:50", "Pluto"}};
    for (const auto& [name, date, world] : cases) {
        Sky::SolarObject& body = scene.Body(world);
        scene.Select("Sun");
        scene.Frames(2);
        KelvaraTimeManager::Instance().SetJD(Astronomy::ParseDate(date));
        scene.Selection().SetSelectedObject(Sky::Objects::Instance().MissionByName(name));
        scene.Frames(3);
        const Vector3D way = body.position - viewer.Position();
        // The body's angular radius. Taken from the angle to its middle, it leaves the angle to
        // its edge, and 15° is half the field of view: some part of the world is in sight.
        const double halfWidth = std::asin(viewer.SurfaceRadius(body) / way.magnitude());
        EXPECT_LT((Vector3D::Angle(viewer.Forward(), way) - halfWidth) * 57.3, 15) << name;
    }
}

TEST(CameraManager, ArrivesUprightBesideWhatFliesRoundAPlanet) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    const struct {
        const char *name, *date, *parent;
    } cases[] = {{"Mir", "1995-01-01", "Earth"},
                 {"MESSENGER", "2012-01-01", "Mercury"},
                 {"Lunar Reconnaissance Orbiter", "2020-01-01", "Moon"}};
    for (const auto& [name, date, parent] : cases) {
        Sky::MissionSolarObject& craft = *Sky::Objects::Instance().MissionByName(name);
        scene.Select("Sun");
        scene.Frames(2);
        KelvaraTimeManager::Instance().SetJD(Astronomy::ParseDate(date));
        scene.Selection().SetSelectedObject(&craft);
        scene.Frames(3);
        const Vector3D zenith = (craft.position - scene.Body(parent).position).normalized();
        // Its world lies below, and near enough to the middle to be seen.
        SkyViewerScript& viewer = scene.Viewer();
        // The zenith must point more upwards than sideways on the screen, which means a tilt of
        // less than 45°.
        EXPECT_GT(Vector3D::Dot(viewer.Up(), zenith),
                  std::abs(Vector3D::Dot(viewer.Right(), zenith)))
            << name;
    }
}

// Its place may be in view when the search sends the clock to its time.
TEST(CameraManager, ArrivesUprightBehindAFade) {
    SceneInTest scene;
    scene.Open();
    // Leaves the time to the search and waits 300 frames, or 6 s, for the fade to end. The
    // spacecraft's position at the time reached gives the zenith, and 0.8 allows about 37° between
    // it and the screen's upward direction.
    const auto search = [&](int32_t id) {
        Sky::SolarObject* craft = Sky::Objects::Instance().FindMissionById(id);
        scene.Selection().SelectObjectFromSearch(craft, SelectTime::Nothing());
        scene.Frames(300);
        const double jd = Sky::TimeManager::Instance().JD();
        const Vector3D zenith = craft->baseObject->GetEclipticPosition(jd).normalized();
        EXPECT_GT(Vector3D::Dot(scene.Viewer().Up(), zenith), 0.8) << craft->name;
    };
    search(195700102);  // Sputnik 1
    search(201510001);  // IXV
    scene.Select("Sun");
    scene.Frames(250);
    KelvaraTimeManager::Instance().SetJD(2461402.5);
    scene.Frames(2);
    search(198601701);  // Mir
}

// The camera turns with the rocket, which begins upright and leans over.
TEST(CameraManager, KeepsTheEarthBelowARocket) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    Sky::MissionSolarObject& rocket = *Sky::Objects::Instance().MissionByName("Apollo 11");
    KelvaraTimeManager::Instance().SetJD(rocket.LaunchJD());
    scene.Selection().SetSelectedObject(&rocket);
    scene.Frames(3);
    // Ten minutes of ascent in steps of 10 s, one frame each, so the camera has to keep up with
    // the rocket's turning. Julian days need the seconds divided by 86400.
    for (int seconds = 10; seconds <= 600; seconds += 10) {
        KelvaraTimeManager::Instance().SetJD(rocket.LaunchJD() + seconds / 86400.0);
        scene.Frames(1);
    }
    const Vector3D zenith = (rocket.position - scene.Body("Earth").position).normalized();
    // 0.7 allows about 45° between the zenith and the top of the screen.
    EXPECT_GT(Vector3D::Dot(scene.Viewer().Up(), zenith), 0.7);
}

// There the frame of a spacecraft may leap, and the sky with it.
TEST(CameraManager, DoesntSwingRoundWhereTwoPiecesOfAFlightJoin) {
    // Ten seconds, in days.
    constexpr double Step = 10 / 86400.0;
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    for (const char* name :
         {"Cassini", "Akatsuki", "Luna 16", "Apollo 11", "Mir", "Hayabusa2", "Venera 7 lander"}) {
        Sky::MissionSolarObject& craft = *Sky::Objects::Instance().MissionByName(name);
        for (const auto& piece : craft.baseObject->orbits()) {
            // Leaves out pieces that begin in the first ten minutes after the launch or before it,
            // and those after the end. The start 20 steps ahead of a joint is thereby well after
            // the launch.
            if (piece->startJD < craft.LaunchJD() + 60 * Step || piece->startJD > craft.StopJD())
                continue;
            scene.Select("Sun");
            scene.Frames(2);
            KelvaraTimeManager::Instance().SetJD(piece->startJD - 20 * Step);
            scene.Selection().SetSelectedObject(&craft);
            scene.Frames(3);
            double most = 0;
            // From 190 s before the joint to 190 s after it. The rotation is compared from frame
            // to frame, so a slow turn passes while a sudden swing at the joint stands out.
            for (int i = -19; i < 20; ++i) {
                const QuaternionD before = scene.Viewer().Rotation();
                KelvaraTimeManager::Instance().SetJD(piece->startJD + i * Step);
                scene.Frames(1);
                most = std::max(most, QuaternionD::Angle(scene.Viewer().Rotation(), before) * 57.3);
            }
            EXPECT_LT(most, 8) << name << " at " << piece->name;
        }
    }
}
