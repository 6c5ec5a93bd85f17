/*
 * Drives trajectories frame by frame and checks which dates they sample, when they rebuild, how
 * they fade and what the manager keeps for an object and its viewer. WayInTest supplies the
 * positions, EyeInTest the viewer, and AddLine the line nodes that trajectories find by name. The
 * clock stands still until a test gives it a speed or another date. The manager is one shared
 * instance, while the objects shown through it are local to a test.
 */
#include "sky/render/trajectories/Trajectory.h"

#include <gtest/gtest.h>

#include "engine/scene/Node.h"
#include "sky/model/TimeManager.h"
#include "sky/render/lines/LineMesh.h"
#include "sky/render/trajectories/TrajectoryManager.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/sky/render/trajectories/WayInTest.h"

namespace Corvane::Sky {

using Engine::Color;
using Engine::Node;
using MathLib::Vector3D;

constexpr double Start = 2451545;

/// A running layer with the folder for lines, where one named "Way" waits.
class TrajectoryTest : public testing::Test {
public:
    TrajectoryTest() {
        TimeManager::Instance().SetJD(Start);
        TimeManager::Instance().SetJDspeed(0);
        folder = Node::Create("Trajectories", Node::Create("Sky"));
        AddLine("Way");
    }
    // The node joins the folder only when mesh and material are in place. A trajectory takes its
    // line for itself, so tests that make several in turn call this again.
    void AddLine(const std::string& name) {
        Node* node = Node::CreateDetached(name);
        auto* line = node->Add<LineMesh>();
        line->material = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/Line"));
        Node::Attach(*node, *folder);
    }
    // Runtime first, then the clock, then the trajectory, so each update sees the date of its own
    // frame. A step is the 0.1 s given to sky.
    void Frames(Trajectory& way, int count) {
        for (int i = 0; i < count; ++i) {
            sky.runtime.Step();
            TimeManager::Instance().Update();
            way.Update(true);
        }
    }

    SkyInTest sky{0.1};
    EyeInTest eye;
    Node* folder = nullptr;
};

TEST_F(TrajectoryTest, SamplesAboutOnePeriodAsDenselyAsTheViewAsks) {
    WayInTest circle = WayInTest::Circle(1000, 365);
    // Half of the view is 2944 units wide there: pieces of a twentieth of that at most, and at
    // least thirty in a period.
    Trajectory way("Way", 0.75f);
    way.ShowTrajectory(&circle, eye, false);
    EXPECT_EQ(way.SampleScale(), 1.0 / 4096);
    // The samples reach 0.35 periods ahead and 0.85 back, 1.2 in all; with 30 steps in a period
    // that is the 36 below. The tolerance is one such step, about 12.2 days.
    EXPECT_NEAR(way.Times().Last() - Start, 0.35 * 365, 365 / 30.0);
    EXPECT_NEAR(Start - way.Times().First(), 0.85 * 365, 365 / 30.0);
    EXPECT_NEAR(way.Positions().Count(), 36, 2);

    // Close by the number of samples is limited, and they span less.
    eye.place = circle.place(Start) + Vector3D{0, 1, 0};
    Frames(way, 1);
    EXPECT_LE(way.Positions().Count(), 341 + 140);
    EXPECT_GT(way.Positions().Count(), 300);
}

TEST_F(TrajectoryTest, EndsWhereTheMotionIsUnknownOrRests) {
    struct Case {
        const char* what;
        std::function<void(WayInTest&)> change;
        double first, last;
    };
    const auto segment = [](WayInTest& way, double from, double to, SolarOrbit::OrbitType type) {
        auto& added = way.segments.emplace_back(
            std::make_unique<SolarOrbit>("part", nullptr, type, way.motion, true, 0));
        added->startJD = from;
        added->finishJD = to;
    };
    // Where nothing cuts the way, the range is that of the first test: 310.25 days back and 127.75
    // ahead, rounded to 311 and 128. For the landing, the first segment is shortened to end at
    // Start + 40, where the resting one begins.
    const Case cases[] = {
        {"model", [](WayInTest& way) { way.motion->first = Start - 50; }, Start - 50, Start + 128},
        {"landing",
         [&](WayInTest& way) {
             way.segments[0]->finishJD = Start + 40;
             segment(way, Start + 40, Start + 1e6, SolarOrbit::Stationary);
         },
         Start - 311, Start + 40},
        {"no segment", [](WayInTest& way) { way.segments[0]->startJD = Start - 30; }, Start - 30,
         Start + 128},
    };
    for (const Case& c : cases) {
        WayInTest circle = WayInTest::Circle(1000, 365);
        c.change(circle);
        Trajectory way("Way", 0.75f);
        way.ShowTrajectory(&circle, eye, false);
        EXPECT_GE(way.Times().First(), c.first - 0.1) << c.what;
        // An end may stop up to one sample short of the border: 365 / 30 is about 12.2 days, hence
        // 13. It must not pass the border by more than 0.1.
        EXPECT_LE(way.Times().First(), c.first + 13) << c.what;
        EXPECT_LE(way.Times().Last(), c.last + 0.1) << c.what;
        EXPECT_GE(way.Times().Last(), c.last - 13) << c.what;
        AddLine("Way");
    }
}

// A comet at its turn near the Sun, a flight that never returns, a body that stands still and one
// whose numbers are broken: no endless loop, nothing but numbers in the mesh.
TEST_F(TrajectoryTest, EndsForAllWays) {
    struct Case {
        const char* what;
        std::function<Vector3D(double)> place;
        double period;
        int least;
    };
    // Moving bodies with a period must get at least 30 samples, one at rest just 1, while broken
    // numbers or no period may give none. The comet's 628 days are one turn of its angle, 2 * pi /
    // 0.01.
    const Case cases[] = {
        {"comet",
         [](double JD) {
             const double a = 0.01 * (JD - Start);
             return Vector3D{1000 * (std::cos(a) - 0.9999), 0, 14 * std::sin(a)};
         },
         628, 30},
        {"flight",
         [](double JD) {
             return Vector3D{JD - Start, 0, 500};
         },
         1e7, 30},
        {"rest",
         [](double) {
             return Vector3D{1, 2, 3};
         },
         10, 1},
        {"broken",
         [](double) {
             return Vector3D{NAN, 0, 0};
         },
         10, 0},
        {"no period",
         [](double JD) {
             return Vector3D{JD - Start, 0, 0};
         },
         0, 0},
    };
    for (const Case& c : cases) {
        WayInTest source(c.place);
        source.period = c.period;
        Trajectory way("Way", 0.75f);
        way.ShowTrajectory(&source, eye, false);
        Frames(way, 2);
        EXPECT_GE(way.Positions().Count(), c.least) << c.what;
        EXPECT_LE(way.Positions().Count(), 481) << c.what;
        // A line needs two points, so with fewer the strip is not read.
        if (way.Positions().Count() > 1) {
            for (const Engine::Vector3& vertex : way.Line()->Strip().vertices)
                ASSERT_TRUE(std::isfinite(vertex.SqrLength())) << c.what;
        }
        AddLine("Way");
    }
}

TEST_F(TrajectoryTest, FollowsTheClock) {
    WayInTest circle = WayInTest::Circle(1000, 365);
    Trajectory way("Way", 0.75f);
    way.ShowTrajectory(&circle, eye, false);
    const int builds = way.Builds();
    TimeManager::Instance().SetJDspeed(0.1);
    Frames(way, 50);
    EXPECT_EQ(way.Builds(), builds) << "the samples still reach far enough";

    // The new date is a hundred periods on, far outside the old samples, and one frame must be
    // enough to sample around it.
    TimeManager::Instance().SetJD(Start + 36500);  // A jump
    Frames(way, 1);
    EXPECT_GT(way.Builds(), builds);
    EXPECT_LT(way.Times().First(), Start + 36500);
    EXPECT_GT(way.Times().Last(), Start + 36500);

    // Fast clocks in both directions make the range move all the time. Dates and positions are
    // kept apart, so their first indices must stay equal.
    for (const double speed : {1500.0, -1500.0}) {
        TimeManager::Instance().SetJDspeed(speed);
        Frames(way, 2000);
        EXPECT_LE(way.Positions().Count(), 341 + 140) << speed;
        EXPECT_EQ(way.Positions().FirstIndex(), way.Times().FirstIndex()) << speed;
    }
}

// A flight that began some days ago has no more samples to add behind it.
TEST_F(TrajectoryTest, KeepsItsMeshWhileThereIsNothingToAdd) {
    WayInTest circle = WayInTest::Circle(1000, 365);
    // The motion is known for just 30 days each way, less than the range asked for, so all of it
    // is sampled at once and later frames must not rebuild.
    circle.motion->first = Start - 30;
    circle.motion->last = Start + 30;
    Trajectory way("Way", 0.75f);
    way.ShowTrajectory(&circle, eye, false);
    const int builds = way.Builds();
    TimeManager::Instance().SetJDspeed(0.1);
    Frames(way, 50);
    EXPECT_EQ(way.Builds(), builds);
}

TEST_F(TrajectoryTest, FadesWhileTheObjectRests) {
    WayInTest circle = WayInTest::Circle(1000, 365);
    circle.motion->last = Start;
    Trajectory way("Way", 0.75f);
    way.ShowTrajectory(&circle, eye, false);
    TimeManager::Instance().SetJD(Start + 1);
    // A full fade takes ten steps of 0.1 s: five leave 0.5, and the next six go past the end,
    // where the node is switched off.
    Frames(way, 5);
    EXPECT_NEAR(way.Alpha(), 0.5, 0.01);
    Frames(way, 6);
    EXPECT_EQ(way.Alpha(), 0);
    EXPECT_FALSE(way.Line()->GetNode()->ActiveSelf());
    TimeManager::Instance().SetJD(Start - 1);
    Frames(way, 11);
    EXPECT_EQ(way.Alpha(), 1);
}

using TrajectoryManagerTest = TrajectoryTest;

TEST_F(TrajectoryManagerTest, ShowsHidesAndBringsBack) {
    TrajectoryManager& manager = TrajectoryManager::Instance();
    WayInTest circle = WayInTest::Circle(1000, 365), still = WayInTest::Circle(1, 0);
    // The list for eye below holds circle alone, so a source without a period gets no trajectory.
    still.period = 0;
    EyeInTest second;
    for (const char* name : {"Trajectory Way", "Trajectory Way 1", "Trajectory Still"})
        AddLine(name);
    const auto show = [&](ITrajectoryObject& source, IViewer& viewer, const char* name) {
        manager.ShowTrajectory(&source, viewer, name, 0.75f, Color::White, Color::White);
    };
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            sky.runtime.Step();
            manager.Update(false);
        }
    };
    show(circle, eye, "Way");
    show(circle, second, "Way");
    show(still, eye, "Still");
    EXPECT_EQ(manager.GetTrajectoryObjects(eye), std::vector<ITrajectoryObject*>{&circle});
    // The first line of that name is taken for eye, so the second viewer gets the one with the
    // number.
    EXPECT_EQ(manager.GetTrajectory(&circle, &second)->Line()->Name(), "Trajectory Way 1");
    frames(12);
    Trajectory* way = manager.GetTrajectory(&circle, &eye);
    EXPECT_EQ(way->Alpha(), 1);

    manager.HideTrajectory(&circle, eye);
    frames(5);
    const float half = way->Alpha();
    EXPECT_TRUE(half > 0.1f && half < 0.9f) << half;
    show(circle, eye, "Way");  // Comes back from where it is, and isn't ended later
    frames(1);
    EXPECT_GE(way->Alpha(), half);
    frames(15);
    EXPECT_EQ(way->Alpha(), 1);

    manager.HideTrajectory(&circle, eye);
    frames(12);
    EXPECT_EQ(manager.GetTrajectory(&circle, &eye), nullptr);
    EXPECT_NE(manager.GetTrajectory(&circle, &second), nullptr);
    // Removes the object for the remaining viewer at once, without a fade, before circle goes out
    // of scope.
    TrajectoryManager::Forget(circle);
    EXPECT_EQ(manager.GetTrajectory(&circle, &second), nullptr);
}

TEST_F(TrajectoryManagerTest, GivesLinesAnotherParentWhenTheyHaveFaded) {
    TrajectoryManager& manager = TrajectoryManager::Instance();
    WayInTest circle = WayInTest::Circle(1000, 365);
    BaseSolarObject* parent = sky.Body("Jupiter").baseObject.get();
    AddLine("Trajectory Way");
    manager.ShowTrajectory(&circle, eye, "Way", 0.75f, Color::White, Color::White);
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            sky.runtime.Step();
            manager.Update(false);
        }
    };
    frames(12);
    manager.SetParent(circle, parent, true);
    frames(5);
    // Halfway through the fade the old parent still holds. It changes while the line can't be
    // seen, and then the line comes back.
    EXPECT_EQ(circle.parent, nullptr);
    frames(7);
    EXPECT_EQ(circle.parent, parent);
    frames(12);
    EXPECT_EQ(manager.GetTrajectory(&circle, &eye)->Alpha(), 1);
    TrajectoryManager::Forget(circle);
}

}  // namespace Corvane::Sky
