/*
 * Checks the orbit classes against geometry, Kepler's laws and one another. Simple ellipses with
 * round numbers fix the axes and the signs first; later tests compare approximate orbits with
 * fuller theories, within tolerances that state how far the two may part. Positions use the axes
 * (X, Z, -Y), so a longitude is atan2(-z, x). The caching test depends on the order of its calls,
 * because it counts how many positions were really computed.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <limits>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/orbits/CachingOrbit.h"
#include "astronomy/orbits/CometOrbit.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "astronomy/orbits/MixedOrbit.h"
#include "astronomy/theories/ElementSeriesOrbits.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/LunarOrbit.h"
#include "astronomy/theories/VSOP87Orbits.h"

using namespace Corvane::Astronomy;
using namespace Corvane::Astronomy::Planets::Theories;
using Corvane::MathLib::Vector3D;

namespace {

constexpr double Infinity = std::numeric_limits<double>::infinity();
constexpr double Degree = M_PI / 180;

// Moves along a straight line, so the velocity is exactly (1, 2, 0) at whatever date and a
// difference of two positions has no error beyond rounding. `count` rises only when the cache has
// to ask for a position.
class CountingOrbit : public CachingOrbit {
public:
    double getPeriod() const override { return 1; }
    double getBoundingRadius() const override { return 1; }
    int count = 0;

protected:
    Vector3D computePosition(double jd) override {
        ++count;
        return {jd, 2 * jd, 0};
    }
};

}  // namespace

TEST(EllipticalOrbit, RunsInThePlaneOfItsElements) {
    struct Case {
        double inclination, node, periapsis, days;
        Vector3D expected;
    };
    // Radius 10, period 8; +y is the pole and a body runs from +x towards −z.
    const Case cases[] = {{0, 0, 0, 0, {10, 0, 0}},   {0, 0, 0, 2, {0, 0, -10}},
                          {90, 0, 0, 2, {0, 10, 0}},  {0, 90, 0, 0, {0, 0, -10}},
                          {0, 0, 90, 2, {-10, 0, 0}}, {90, 90, 0, 2, {0, 10, 0}},
                          {90, 0, 90, 0, {0, 10, 0}}};
    for (const Case& c : cases) {
        // The epoch is 100 with a mean anomaly of 0, so `days` counts from the pericenter. With
        // eccentricity 0 the distance stays 10.
        EllipticalOrbit orbit(10, 0, c.inclination, c.node, c.periapsis, 0, 8, 100);
        EXPECT_LT(Vector3D::Distance(orbit.positionAtTime(100 + c.days), c.expected), 1e-9)
            << c.inclination << " " << c.node << " " << c.periapsis << " after " << c.days;
    }
}

TEST(EllipticalOrbit, SolvesKeplersEquationForEachRangeOfEccentricity) {
    // Eccentricity and the error that its fixed number of steps leaves.
    const std::pair<double, double> cases[] = {{0, 1e-15},   {0.02, 1e-9},     {0.19, 2e-4},
                                               {0.2, 1e-12}, {0.5, 1e-12},     {0.89, 1e-6},
                                               {0.9, 1e-12}, {0.99999, 1e-10}, {1.5, 1e-9}};
    for (const auto& [e, tolerance] : cases) {
        const EllipticalOrbit orbit(1, e, 0, 0, 0, 0, 1, 0);
        for (const double M : {0.05, 1.0, 2.0, -1.0}) {
            const double E = orbit.eccentricAnomaly(M);
            // Puts the solution back into Kepler's equation, M = E - e sin E for an ellipse and M
            // = e sinh E - E for a hyperbola. That tests the solver without a second one to
            // compare with.
            const double back = e < 1 ? E - e * std::sin(E) : e * std::sinh(E) - E;
            EXPECT_NEAR(back, M, tolerance) << "e " << e << ", M " << M;
        }
    }
}

TEST(EllipticalOrbit, MovesAsFastAsItsPositionsSay) {
    for (const double e : {0.0, 0.4, 0.95, 1.6}) {
        EllipticalOrbit orbit(10, e, 20, 30, 40, 10, 100, 0);
        // The error of a central difference shrinks with h², but a much smaller step would lose
        // digits in subtracting two nearly equal positions.
        const double h = 1e-4;
        const Vector3D difference =
            (orbit.positionAtTime(7 + h) - orbit.positionAtTime(7 - h)) / (2 * h);
        EXPECT_LT(Vector3D::Distance(orbit.velocityAtTime(7), difference), 1e-5) << e;
    }
}

TEST(EllipticalOrbit, LiesAlongAnApsisOfTheScene) {
    const Vector3D axis = Vector3D(1, 2, -2).normalized();
    // The cross product is perpendicular to `axis`, as the normal of a plane that contains the
    // axis must be.
    const Vector3D up = Vector3D::Cross(axis, {0, 1, 0}).normalized();
    EllipticalOrbit orbit(10, 0.3, 0, 0, 0, 0, 8, 0);
    // The scene mirrors x.
    const auto scene = [&](double days) {
        const Vector3D p = orbit.positionAtTime(days);
        return Vector3D(-p.x, p.y, p.z);
    };
    orbit.SetPlaneRotation(axis, up);
    EXPECT_LT(Vector3D::Distance(scene(0), axis * 10), 1e-9);
    for (const double days : {1.0, 3.0, 6.0})
        EXPECT_NEAR(Vector3D::Dot(scene(days), up), 0, 1e-9);
    // This overload takes an angle about the axis instead of a normal. The angle may turn the
    // plane, but the pericenter has to stay on the axis at distance 10.
    orbit.SetPlaneRotation(axis, 0.7);
    EXPECT_LT(Vector3D::Distance(scene(0), axis * 10), 1e-9);
}

TEST(EllipticalOrbit, AnswersForOpenOrbitsToo) {
    EllipticalOrbit hyperbola(10, 1.5, 0, 0, 0, 0, 8, 0);
    // Three days before and after the pericenter a body is equally far along the axis and on
    // opposite sides of it.
    const Vector3D before = hyperbola.positionAtTime(-3), after = hyperbola.positionAtTime(3);
    EXPECT_NEAR(before.x, after.x, 1e-9);
    EXPECT_NEAR(before.z, -after.z, 1e-9);
    // The apocenter formula q(1 + e)/(1 - e) gives 10 * 2.5 / -0.5 = -50 for a hyperbola. Callers
    // have to expect a negative radius for open orbits, and an infinite one at e = 1, where the
    // divisor is 0.
    EXPECT_EQ(hyperbola.getBoundingRadius(), -50);
    EllipticalOrbit parabola(10, 1, 0, 0, 0, 0, 8, 0);
    // This class has no solution for e = 1 and answers with the origin.
    EXPECT_EQ(parabola.positionAtTime(3).magnitude(), 0);
    EXPECT_EQ(parabola.getBoundingRadius(), Infinity);
}

TEST(CometOrbit, PassesThePerihelionWhereItShould) {
    // Gauss's constant: a circular orbit of 1 AU takes 365.2569 days.
    const double n = 0.9856076686;
    struct Case {
        double e, meanMotion, period;
    };
    // With q = 1 AU the semi-major axis is 1 / |1 - e|, so the daily motion is n * |1 - e|^1.5.
    // For e = 0.9 that is 0.03117° and 360 / 0.03117 gives about 11550 days. The second case is an
    // ellipse so long that 1 - e keeps few digits.
    const Case cases[] = {{0.9, n * std::pow(0.1, 1.5), 11550.4},
                          {0.9999999, n * std::pow(1e-7, 1.5), 1.155e13},
                          {1, n * 3 / (2 * std::sqrt(2)), Infinity},
                          {1.2, n * std::pow(0.2, 1.5), Infinity}};
    for (const Case& c : cases) {
        CometOrbit comet(1, c.e, 0, 0, 0, 2451545, c.meanMotion);
        EXPECT_LT(
            Vector3D::Distance(comet.positionAtTime(2451545) / AstroConstants::KmPerAu, {1, 0, 0}),
            1e-6)
            << c.e;
        EXPECT_EQ(comet.isPeriodic(), c.e < 1);
        if (c.e < 1)
            EXPECT_NEAR(comet.getPeriod() / c.period, 1, 1e-3) << c.e;
        else
            EXPECT_EQ(comet.getPeriod(), Infinity) << c.e;
        // Near the perihelion all of them run alike: v² = k²(1 + e)/q.
        const double speed =
            Vector3D::Distance(comet.positionAtTime(2451545.5), comet.positionAtTime(2451544.5)) /
            AstroConstants::KmPerAu;
        // The way covered in the day around the perihelion stands for the speed there. For e = 1
        // the expected value is 0.0172 * 1.414 = 0.0243 AU a day.
        EXPECT_NEAR(speed, 0.01720209895 * std::sqrt(1 + c.e), 2e-5) << c.e;
    }
}

TEST(CometOrbit, ReturnsWhateverItsElementsAre) {
    const double odd[] = {Infinity, -Infinity, NAN, 0, 1e308};
    // There is nothing to compare: the test passes if the calls return, so an iteration that fails
    // to end on NaN or infinity would hang here. `a` serves as both perihelion distance and mean
    // motion, `b` as the date of the perihelion.
    for (const double e : {0.5, 1.0, 1.5, 1e300, static_cast<double>(NAN), Infinity})
        for (const double a : odd)
            for (const double b : odd)
                CometOrbit(a, e, 0, 0, 0, b, a).positionAtTime(2451545);
    // Far before the perihelion the parabola stays finite.
    EXPECT_TRUE(std::isfinite(CometOrbit(1, 1, 0, 0, 0, 1e9, 1).positionAtTime(0).x));
}

TEST(MixedOrbit, JoinsTheFittedEllipsesWithoutAJump) {
    auto inner = std::make_unique<EllipticalOrbit>(1e8, 0.2, 12, 34, 56, 78, 250, 2451545);
    // The copy has to come before the move below, which leaves `inner` empty.
    EllipticalOrbit alone = *inner;
    // The mass that gives this ellipse its period.
    const double a = 1e8 / 0.8,
                 mass = 4 * M_PI * M_PI * a * a * a / std::pow(250 * 86400.0, 2) / 6.672e-20;
    MixedOrbit orbit(std::move(inner), 2451000, 2452000, mass);
    // Both limits of the inner orbit's span, one date between them and one beyond either end. A
    // fitted ellipse that joins well continues the same path, here to 0.03 percent of the
    // distance.
    for (const double jd : {2450900.0, 2451000.0, 2451500.0, 2452000.0, 2452100.0})
        EXPECT_LT(Vector3D::Distance(orbit.positionAtTime(jd), alone.positionAtTime(jd)), 3e4)
            << jd;
}

// Tropical years of 365.2422 days: the Sun must stand where the calendar has it.
TEST(MixedOrbit, KeepsTheSeasonsBeyondTheTheory) {
    const auto earth = VSOP87Orbits::CreateVSOP87Orbit("vsop87-earth");
    const auto longitude = [&](double jd) {
        const Vector3D p = earth->positionAtTime(jd);
        return std::atan2(-p.z, p.x) / Degree;
    };
    const double now = 2451545;
    for (const double years : {1000, 2500, 4000}) {
        // The equinox moves by 50.3 arc seconds a year, ever faster.
        const double precession = (5028.8 * years / 100 + 1.1 * years * years / 1e4) / 3600;
        const double difference = longitude(now + years * 365.2422) + precession - longitude(now);
        // The remainder brings the difference to between -180° and 180°, so 359° counts as -1°.
        EXPECT_LT(std::abs(std::remainder(difference, 360)), 3) << years;
    }
}

TEST(CachingOrbit, ComputesEachDateOnce) {
    CountingOrbit orbit;
    orbit.positionAtTime(5);
    orbit.positionAtTime(5);
    EXPECT_EQ(orbit.count, 1);
    EXPECT_LT(Vector3D::Distance(orbit.velocityAtTime(5), {1, 2, 0}), 1e-9);
    // A velocity needs two positions, and the one at day 5 is already stored.
    EXPECT_EQ(orbit.count, 2);  // only the later one of the two
    orbit.velocityAtTime(5);
    EXPECT_EQ(orbit.count, 2);
    orbit.velocityAtTime(6);
    const int after = orbit.count;
    EXPECT_LT(Vector3D::Distance(orbit.positionAtTime(6), {6, 12, 0}), 1e-9);
    // One more computation is allowed, since the stored sample need not be the one at day 6.
    EXPECT_LE(orbit.count, after + 1);
}

TEST(ElementSeriesOrbits, StayNearTheFullTheories) {
    struct Case {
        std::shared_ptr<Orbit> orbit;
        const char* theory;
        double degrees, distance;  // errors; distance as a share
    };
    const Case cases[] = {{std::make_shared<MercuryOrbit>(), "vsop87-mercury", 0.01, 1e-4},
                          {std::make_shared<VenusOrbit>(), "vsop87-venus", 0.01, 1e-4},
                          {std::make_shared<EarthOrbit>(), "vsop87-earth", 0.01, 1e-4},
                          {std::make_shared<MarsOrbit>(), "vsop87-mars", 0.01, 1e-4},
                          {std::make_shared<JupiterOrbit>(), "vsop87-jupiter", 1.2, 0.005},
                          {std::make_shared<SaturnOrbit>(), "vsop87-saturn", 1.2, 0.005},
                          {std::make_shared<UranusOrbit>(), "vsop87-uranus", 1.2, 0.005},
                          {std::make_shared<NeptuneOrbit>(), "vsop87-neptune", 1.2, 0.005}};
    for (const Case& c : cases) {
        const auto theory = VSOP87Orbits::CreateVSOP87Orbit(c.theory);
        double worst = 0, worstDistance = 0;
        // Around 2000 the equinox of date is the theory's own.
        for (double jd = 2451545 - 700; jd < 2451545 + 700; jd += 37) {
            const Vector3D a = c.orbit->positionAtTime(jd), b = theory->positionAtTime(jd);
            worst = std::max(worst, Vector3D::Angle(a, b) / Degree);
            worstDistance = std::max(worstDistance, std::abs(a.magnitude() / b.magnitude() - 1));
        }
        EXPECT_LT(worst, c.degrees + 0.03) << c.theory;
        EXPECT_LT(worstDistance, c.distance) << c.theory;
    }
}

TEST(ElementSeriesOrbits, CloseTheirWayInTheirPeriod) {
    const std::pair<const char*, std::shared_ptr<Orbit>> cases[] = {
        {"Mercury", std::make_shared<MercuryOrbit>()}, {"Venus", std::make_shared<VenusOrbit>()},
        {"Earth", std::make_shared<EarthOrbit>()},     {"Mars", std::make_shared<MarsOrbit>()},
        {"Jupiter", std::make_shared<JupiterOrbit>()}, {"Saturn", std::make_shared<SaturnOrbit>()},
        {"Uranus", std::make_shared<UranusOrbit>()}};
    for (const auto& [name, orbit] : cases) {
        const Vector3D start = orbit->positionAtTime(2451545);
        // One period later the direction must be nearly the same. A period that does not belong to
        // the series' mean motion would open a gap.
        const Vector3D end = orbit->positionAtTime(2451545 + orbit->getPeriod());
        EXPECT_LT(Vector3D::Angle(start, end) / Degree, 1.3) << name;
    }
}

TEST(ElementSeriesOrbits, MoonStaysNearTheFullTheory) {
    LunarOrbit moon;
    double worst = 0, worstDistance = 0;
    const double c = std::cos(23.4392911 * Degree), s = std::sin(23.4392911 * Degree);
    for (double jd = 2451545; jd < 2451945; jd += 3.3) {
        // A new object for each date has no earlier samples to interpolate between, so it gives
        // the theory's own value.
        LunarElp82Orbit theory;
        const Vector3D p = moon.positionAtTime(jd), e = theory.positionAtTime(jd);
        // From the equator to the ecliptic, in the orbits' axes (X, Z, −Y).
        const Vector3D ecliptic{p.x, c * p.y + s * p.z, c * p.z - s * p.y};
        worst = std::max(worst, Vector3D::Angle(ecliptic, e) / Degree);
        // The rotation keeps lengths, so `p` can be used as it is.
        worstDistance = std::max(worstDistance, std::abs(p.magnitude() - e.magnitude()));
    }
    EXPECT_LT(worst, 0.35);
    EXPECT_LT(worstDistance, 1100);
}

TEST(Orbit, ClassicalHelpersAgreeWithTheBooks) {
    // The result can be the divisor itself: a negative multiple gives 360, a positive one 0.
    // Callers must not count on a value below the divisor.
    EXPECT_EQ(Orbit::Pfmod(-360, 360), 360);
    EXPECT_EQ(Orbit::Pfmod(720, 360), 0);
    // J. Meeus, Astronomical Algorithms: 1987 April 10, Δψ = −3.788″, Δε = +9.443″.
    double deps, dpsi;
    // Time is in Julian centuries from 2415020, here 31875.5 / 36525 = 0.873. The obliquity's part
    // comes first in the argument list.
    Orbit::Nutation((2446895.5 - 2415020) / 36525, deps, dpsi);
    EXPECT_NEAR(dpsi / Degree * 3600, -3.788, 0.05);
    EXPECT_NEAR(deps / Degree * 3600, 9.443, 0.05);
    // The same: θ Persei from J2000 to 2028 November 13.19, with its own motion added before.
    double a, d;
    Orbit::EpochConvert(2451545, 2462088.69, 41.054063 * Degree, 49.227750 * Degree, a, d);
    EXPECT_NEAR(a / Degree, 41.547214, 1e-5);
    EXPECT_NEAR(d / Degree, 49.348483, 1e-5);
}
