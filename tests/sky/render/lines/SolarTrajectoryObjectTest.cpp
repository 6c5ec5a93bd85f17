/*
 * Checks what the way of a body reports: its period, its size, and where the body stands on it.
 * The first test reads the ways that bodies of the sky carry and compares them with known figures.
 * The second builds a probe by hand and changes the parent of its line, which decides whose motion
 * the way describes.
 */
#include "sky/render/lines/SolarTrajectoryObject.h"

#include <gtest/gtest.h>

#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/trajectories/Trajectory.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double J2000 = 2451545;

}  // namespace

// Periods and semi-major axes of the planetary fact sheets.
TEST(SolarTrajectoryObject, KnowsOrbits) {
    const SkyInTest sky;
    InstallTrajectoryHooks();
    struct Case {
        const char* tag;
        double days, earthRadii;
    };
    const Case cases[] = {{"Earth", 365.26, 23481},
                          {"Jupiter", 4332.6, 122190},
                          {"Moon", 27.32, 60.3},
                          {"Io", 1.769, 66.2}};
    for (const Case& c : cases) {
        ITrajectoryObject& way = *sky.Body(c.tag).TrajectoryObject;
        // As a ratio, one limit suits periods from 1.769 to 4332.6 days.
        EXPECT_NEAR(way.TrajectoryPeriod(J2000) / c.days, 1, 0.02) << c.tag;
        // Sizes have room for the farthest point and for disturbances.
        const double size = way.TrajectorySize(J2000, false) / c.earthRadii;
        EXPECT_TRUE(size > 0.99 && size < 1.3) << c.tag << " " << size;
    }
    // A period of 0 stands for a body without an orbit.
    EXPECT_EQ(sky.Body("Sun").TrajectoryObject->TrajectoryPeriod(J2000), 0);
}

// A probe round Io whose line is drawn around Jupiter shows Io's way.
TEST(SolarTrajectoryObject, FollowsTheParentOfTheLine) {
    SkyInTest sky;
    TimeManager::Instance().SetJD(J2000);
    BaseSolarObject* io = sky.Body("Io").baseObject.get();
    BaseSolarObject* jupiter = sky.Body("Jupiter").baseObject.get();
    auto base = std::make_shared<BaseSolarObject>("Probe", 1);
    const auto segment = [&](double from, double to) {
        // Borrows Io's own mathematics with Io as the parent, so the probe moves around Io as Io
        // does around Jupiter.
        auto orbit = std::make_shared<SolarOrbit>("segment", io, io->orbits()[0]->bodyMath, true,
                                                  io->orbits()[0]->orbit->Accuracy());
        orbit->startJD = from;
        orbit->finishJD = to;
        return orbit;
    };
    // The segments meet at J2000 - 1, so J2000 lies within the second.
    base->SetOrbits({segment(0, J2000 - 1), segment(J2000 - 1, J2000 + 100)});
    MissionSolarObject probe(201000001, "Probe", base);
    SolarTrajectoryObject way(probe);

    EXPECT_EQ(way.ReferenceObject(J2000), base.get());
    way.SetTrajectoryParent(jupiter);  // The clock stands still.
    EXPECT_EQ(way.ReferenceObject(J2000), io);
    // Although the reference is now Io, the position is still the probe's own, seen from Jupiter.
    const Vector3D expected = base->GetHeliocentricEclipticPosition(J2000, false) -
                              jupiter->GetHeliocentricEclipticPosition(J2000, false);
    EXPECT_LT(Vector3D::Distance(way.TrajectoryPosition(J2000, false), expected), 1e-6);
    way.SetTrajectoryParent(nullptr);
    EXPECT_EQ(way.ReferenceObject(J2000), base.get());
}
