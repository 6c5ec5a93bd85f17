/*
 * Checks that models which carry a craft between a site and an orbit, or between two orbits, begin
 * and end where their neighbours are and don't leap in between. The Flight fixture supplies an
 * Earth at rest in the origin and two circular orbits around it. A test builds one segment on
 * these, asks it for places at or just inside its first and last dates, and compares them with
 * what the neighbour's cache says for the same dates. Formulas and arcs that need no neighbour are
 * checked with plain numbers. Dates are in days and lengths in Earth radii.
 */
#include <gtest/gtest.h>

#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/BezierBodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MergeEllipseBodyMath.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "tests/astronomy/motion/CachedModel.h"

using namespace Corvane::Astronomy;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double Minute = 1.0 / 1440;
// Longitude and latitude in degrees are x and y, as LonLatDegToDecart takes them below.
const Vector3D Site{-80, 28, 1};

/// No step from one minute to the next may be much longer than those around it.
void ExpectNoJumps(IBodyMath& model, double from, double to) {
    Vector3D last = model.GetPosition(from);
    // A negative length marks that there is no earlier step yet, so the first step is only
    // remembered.
    double lastStep = -1;
    for (double jd = from + Minute; jd < to; jd += Minute) {
        const Vector3D now = model.GetPosition(jd);
        const double step = Vector3D::Distance(last, now);
        if (lastStep >= 0) {
            // The 0.02 lets a craft get moving from rest, where twice the last step is still 0.
            // The low orbit covers 2π · 1.06 / 0.064 / 1440 ≈ 0.072 Earth radii a minute, so the
            // step after it may be up to about 0.165. A step may shrink freely.
            EXPECT_LT(step, 2 * lastStep + 0.02) << "after days: " << jd - from;
        }
        last = now;
        lastStep = step;
    }
}

// The two orbits differ in radius, period and tilt, so a segment that confused its neighbours
// would miss them. A model holds a bare pointer to the cache beside it; segments made in a test's
// body die before the fixture does.
struct Flight : testing::Test {
    CachedModel<PathBodyMath> earth{[](double) { return Vector3D::zero; }};
    CachedModel<PathBodyMath> low{Circle(1.06, 0.064, 0.5), 0.064};
    CachedModel<PathBodyMath> high{Circle(6.6, 1, 0.1), 1.0};
};

}  // namespace

TEST_F(Flight, ALaunchLeavesItsSiteAndMeetsTheNextSegment) {
    LaunchBodyMath launch(earth.model, low.model, 0, 0.02, Site, 51.6);
    const Vector3D site = launch.LocalRotation(*earth.model, 0) *
                          Corvane::MathLib::MathEx::LonLatDegToDecart(Site.x, Site.y);
    // A day before the launch the craft stands on its site, as this is turned at the launch date
    // 0.
    EXPECT_LT(Vector3D::Distance(launch.GetPosition(-1), site), 1e-9);
    // The low orbit moves on by about 1e-7 Earth radii in 1e-9 days, so the limit leaves room for
    // that but not for a visible gap.
    EXPECT_LT(Vector3D::Distance(launch.GetPosition(0.02 - 1e-9), low.At(0.02)), 1e-5);
    // Long after the finish the launch has to give the next segment's own place.
    EXPECT_LT(Vector3D::Distance(launch.GetPosition(0.5), low.At(0.5)), 1e-9);
    ExpectNoJumps(launch, 0, 0.04);
}

TEST_F(Flight, ALaunchWithoutANextSegmentCirclesOnTheParkingOrbit) {
    LaunchBodyMath launch(earth.model, Site, Vector3D::right, Vector3D::up, 0, 0.1);
    for (const double jd : {0.12, 0.15, 0.3})
        EXPECT_NEAR(launch.GetPosition(jd).magnitude(), 1.03, 1e-9);
}

TEST_F(Flight, ALaunchFollowsItsInclination) {
    struct Case {
        double inclination, highestLatitude;
        bool eastwards;
    };
    // An orbit reaches as far north as its inclination, or 180° less it when it runs westwards:
    // 98° gives 82°. It can't stay south of the site it starts from, so 5° and 170° (which would
    // give 10°) both end up at the site's 28°.
    const Case cases[] = {{5, 28, true},   {28, 28, true},   {51.6, 51.6, true},
                          {98, 82, false}, {152, 28, false}, {170, 28, false}};
    for (const auto& [inclination, highestLatitude, eastwards] : cases) {
        // Without a next segment the craft stays on its parking orbit after 0.02, so the loop sees
        // that orbit alone. The y of a unit vector is the sine of the latitude.
        LaunchBodyMath launch(earth.model, nullptr, 0, 0.02, Site, inclination);
        double highest = -1;
        for (double jd = 0.02; jd < 0.09; jd += Minute)
            highest = std::max(highest, launch.GetPosition(jd).normalized().y);
        EXPECT_NEAR(std::asin(highest) * 180 / std::numbers::pi, highestLatitude, 0.2)
            << inclination;
        // Eastwards is anticlockwise seen from the north.
        const Vector3D turn = Vector3D::Cross(launch.GetPosition(0.03), launch.GetPosition(0.031));
        // The scene's axes are mirrored against the textbook's, so the cross product of an
        // eastward flight points south, to negative y.
        EXPECT_EQ(turn.y < 0, eastwards) << inclination;
    }
}

TEST(LaunchBodyMath, HeightRisesAndArrivesWithItsSpeed) {
    const std::tuple<double, double> cases[] = {{0.01, 0}, {0.2, 0}, {0.2, 4}};
    for (const auto& [T, dh] : cases) {
        EXPECT_NEAR(LaunchBodyMath::Height(1, 1.5, dh, T, 0), 1, 1e-12);
        EXPECT_NEAR(LaunchBodyMath::Height(1, 1.5, dh, T, T), 1.5, 1e-12);
        // The speed is taken backwards from the finish, over the last 1e-6 of the rise, so nothing
        // beyond T is asked for.
        const double speed = (LaunchBodyMath::Height(1, 1.5, dh, T, T) -
                              LaunchBodyMath::Height(1, 1.5, dh, T, T - 1e-6)) /
                             1e-6;
        EXPECT_NEAR(speed, dh, 1e-3);
    }
    // No time is left to speed up after the shortest rise.
    EXPECT_DOUBLE_EQ(LaunchBodyMath::Height(1, 1.5, 0, LaunchBodyMath::LT, LaunchBodyMath::LT),
                     1.5);
}

TEST(LaunchBodyMath, AngleAddsTheWholeTurnsThatFitTheSpeed) {
    constexpr double Pi = std::numbers::pi;
    const Vector3D a = Vector3D::right, b = Vector3D::forward;
    // Whole turns are added to the angle between a and b until the sum is nearest to the way. With
    // a way of π/2 + 0.9π the rest is under half a turn and π/2 stays; with π/2 + 1.1π it is over
    // half a turn and 2.5π comes out.
    const std::tuple<Vector3D, double, double> cases[] = {
        {Vector3D::down, 0, Pi / 2},  // right × forward points down
        {Vector3D::up, 0, 1.5 * Pi},
        {Vector3D::down, Pi / 2 + 0.9 * Pi, Pi / 2},
        {Vector3D::down, Pi / 2 + 1.1 * Pi, 2.5 * Pi},
    };
    for (const auto& [axis, way, expected] : cases)
        EXPECT_NEAR(LaunchBodyMath::GetAngle(a, b, axis, way, 1), expected, 1e-12);
}

TEST_F(Flight, ALandingRunsFromItsSegmentToTheGround) {
    LandingBodyMath landing(earth.model, low.model, Site, 0, 0.05);
    EXPECT_LT(Vector3D::Distance(landing.GetPosition(0), low.At(0)), 1e-6);
    EXPECT_NEAR(landing.GetPosition(1).magnitude(), 1, 1e-12);
    // The place just before touchdown is compared with the one long after it, so the descent must
    // not end with a jump to the ground.
    EXPECT_LT(Vector3D::Distance(landing.GetPosition(0.05 - 1e-7), landing.GetPosition(1)), 1e-4);
    ExpectNoJumps(landing, 0, 0.06);
}

TEST_F(Flight, AMergeJoinsTwoOrbits) {
    MergeEllipseBodyMath merge(earth.model, low.model, high.model, 0, 1.5);
    // Dates 1e-7 days inside the ends ask the joining curve itself. The low orbit covers about
    // 1e-5 Earth radii in that time, a tenth of the limit.
    EXPECT_LT(Vector3D::Distance(merge.GetPosition(1e-7), low.At(0)), 1e-4);
    EXPECT_LT(Vector3D::Distance(merge.GetPosition(1.5 - 1e-7), high.At(1.5)), 1e-4);
    ExpectNoJumps(merge, -0.1, 1.6);
    // At its first and last dates the merge already tells the period of the orbit it touches
    // there.
    EXPECT_DOUBLE_EQ(merge.OrbitPeriod(0), 0.064);
    EXPECT_DOUBLE_EQ(merge.OrbitPeriod(1.5), 1);
}

TEST_F(Flight, AMergeEndsOnAnEccentricOrbitWhereverTheSatelliteIs) {
    const auto orbit = std::make_shared<SatelliteOrbit>(ElementSet::Parse(
        "", "1 25867U 99040B   18021.19963855  .00000724  00000-0  00000-0 0  9991",
        "2 25867  72.5414 285.7847 6810782 246.1240   0.2694  0.37807761 16877"));
    CachedModel<SatelliteBodyMath> satellite(orbit);
    // Near its nearest and farthest points the place doesn't quite fit the mean elements.
    for (int step = 0; step < 100; ++step) {
        // The hundred finishes are spread evenly over one revolution of about 2.6 days. The
        // earliest is 3 days after the epoch, so each merge, which takes 2 days, begins after the
        // epoch too.
        const double finish = orbit->EpochJD() + 3 + orbit->PeriodDays() * step / 100;
        MergeEllipseBodyMath merge(earth.model, low.model, satellite.model, finish - 2, finish);
        EXPECT_LT(Vector3D::Distance(merge.GetPosition(finish - 1e-7), satellite.At(finish)), 1e-3)
            << step;
    }
}

TEST_F(Flight, TransfersMeetBothEnds) {
    // A start other than 0 tells dates from times since the start: the low orbit has made 0.3 /
    // 0.064 ≈ 4.7 turns by then and isn't back at its place for 0.
    const double start = 0.3, finish = 3.3;
    const std::pair<const char*, std::shared_ptr<IBodyMath>> transfers[] = {
        {"spline", std::make_shared<TwoPointSplineBodyMath>(earth.model, low.model, high.model,
                                                            start, finish)},
        {"Apollo", std::make_shared<ApolloTwoPointBodyMath>(earth.model, low.model, high.model,
                                                            start, finish, 1)},
        {"Bézier", std::make_shared<BezierBodyMath>(earth.model, low.model, high.model, start,
                                                    finish, 0.3, 0.3)}};
    for (const auto& [name, transfer] : transfers) {
        EXPECT_LT(Vector3D::Distance(transfer->GetPosition(start), low.At(start)), 1e-9) << name;
        EXPECT_LT(Vector3D::Distance(transfer->GetPosition(finish), high.At(finish)), 1e-6) << name;
    }
}

TEST(ApolloTwoPointBodyMath, LeavesWithTheGivenSpeed) {
    const Vector3D x1{1, 0, 0}, s1{0, 0, 40}, x2{0, 0, 60}, s2{0, 0, 10};
    const CachedModel<PathBodyMath> parent{[](double) { return Vector3D::zero; }};
    ApolloTwoPointBodyMath transfer(parent.model, x1, s1, x2, s2, 0, 3, 1);
    // The mean speed over the first 1e-6 days stands for the speed at the start. Before the start
    // the craft waits exactly at x1.
    EXPECT_LT(Vector3D::Distance((transfer.GetPosition(1e-6) - x1) / 1e-6, s1), 1e-2);
    EXPECT_EQ(transfer.GetPosition(-5), x1);
}

TEST(TwoPointCircleBodyMath, MeetsBothStates) {
    const Vector3D x1{2, 1, 0}, x2{0, 1, 3};
    TwoPointCircleBodyMath arc(x1, x2, {0, 0, -1}, {1, 0, 0}, 10, 14);
    EXPECT_LT(Vector3D::Distance(arc.GetPosition(10), x1), 1e-9);
    EXPECT_LT(Vector3D::Distance(arc.GetPosition(14), x2), 1e-9);
    // Both points have y = 1 and both directions have y = 0, so the arc lies in that plane and its
    // middle must too.
    EXPECT_NEAR(arc.GetPosition(12).y, 1, 1e-12);
}

TEST(TwoPointEllipseBodyMath, PassesBothPoints) {
    // The second point is as far out as the apsis, then farther, then farther and a little more
    // than a quarter turn away in a tilted plane.
    const std::pair<Vector3D, Vector3D> cases[] = {
        {{2, 0, 0}, {0, 0, 2}}, {{2, 0, 0}, {0, 0, -3}}, {{1, 0.5, 0}, {-0.5, 0.5, -4}}};
    for (const auto& [apsis, point] : cases) {
        TwoPointEllipseBodyMath arc(apsis, point, 100, 104);
        EXPECT_LT(Vector3D::Distance(arc.GetPosition(100), apsis), 1e-9);
        EXPECT_LT(Vector3D::Distance(arc.GetPosition(104), point), 1e-9);
    }
}
