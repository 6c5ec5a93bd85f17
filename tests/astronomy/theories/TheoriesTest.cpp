/*
 * Checks the planetary and lunar theories against printed control values, against shorter sums
 * worked out by hand and against known properties of the orbits. Positions come in the axes (X, Z,
 * -Y) and in kilometres, so the tests turn them into spherical or ecliptic coordinates and divide
 * by the astronomical unit where the reference needs it. Some orbits remember earlier samples;
 * tests that want the exact value therefore build a new object for each date.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/theories/ElementSeriesOrbits.h"
#include "astronomy/theories/JupiterMoonsOrbit.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/MarsMoonsOrbit.h"
#include "astronomy/theories/NeptuneMoonsOrbit.h"
#include "astronomy/theories/SaturnMoonsOrbit.h"
#include "astronomy/theories/UranMoonsOrbit.h"
#include "astronomy/theories/VSOP87Orbits.h"
#include "foundation/numbers/MathEx.h"

using namespace Corvane::Astronomy;
using namespace Corvane::Astronomy::Planets::Theories;
using Corvane::MathLib::Vector3D;
using Corvane::MathLib::MathEx::Deg2Rad;
using Corvane::MathLib::MathEx::Rad2Deg;

namespace {

struct Spherical {
    double longitude, latitude, distance;  // radians and the unit of the vector
};

// Undoes the axes (X, Z, -Y): longitude runs from +x towards -z and latitude towards +y. atan2
// gives -π to π while the tables count from 0 to 2π, so Mercury's -1.8538 becomes 4.4293. The
// vector must not be zero, as the latitude divides by its length.
Spherical ToSpherical(const Vector3D& position) {
    const double r = position.magnitude(), longitude = std::atan2(-position.z, position.x);
    return {longitude < 0 ? longitude + 2 * M_PI : longitude, std::asin(position.y / r), r};
}

}  // namespace

TEST(VSOP87, GivesThePlanetsPlaces) {
    struct Case {
        double jd;
        const char* name;
        // `kept` guards the tables and the summing against the slightest change, `full` shows how
        // much accuracy the shortened series give up.
        Spherical kept, full;  // of the rows in our tables and of the whole theory; AU
    };
    const Case cases[] = {
        {2451545.0,
         "vsop87-mercury",
         {4.42934673, -0.05275570, 0.46647165},
         {4.4293481043, -0.0527573411, 0.4664714751}},
        {2451545.0,
         "vsop87-venus",
         {3.18702404, 0.05697845, 0.72021277},
         {3.1870221910, 0.0569782849, 0.7202129248}},
        {2451545.0,
         "vsop87-earth",
         {1.75192296, -0.00000279, 0.98332781},
         {1.7519238637, -0.0000039656, 0.9833276823}},
        {2451545.0,
         "vsop87-mars",
         {6.27354037, -0.02477757, 1.39120791},
         {6.2735389872, -0.0247779824, 1.3912076937}},
        {2451545.0,
         "vsop87-jupiter",
         {0.63346366, -0.02050019, 4.96538155},
         {0.6334614217, -0.0205001039, 4.9653812803}},
        {2451545.0,
         "vsop87-saturn",
         {0.79800430, -0.04019823, 9.18384814},
         {0.7980038867, -0.0401984149, 9.1838482881}},
        {2451545.0,
         "vsop87-uranus",
         {5.52254810, -0.01195131, 19.92404790},
         {5.5225485297, -0.0119527878, 19.9240478952}},
        {2451545.0,
         "vsop87-neptune",
         {5.30456363, 0.00422253, 30.12053293},
         {5.3045629284, 0.0042236790, 30.1205329332}},
        {2122820.0,
         "vsop87-mercury",
         {5.23196978, -0.11606247, 0.43520619},
         {5.2319689070, -0.1160635432, 0.4352063235}},
        {2122820.0,
         "vsop87-venus",
         {3.53363348, 0.04961688, 0.72158203},
         {3.5336333775, 0.0496161272, 0.7215819773}},
        {2122820.0,
         "vsop87-earth",
         {1.85572029, 0.00194644, 0.98303314},
         {1.8557201152, 0.0019445314, 0.9830331809}},
        {2122820.0,
         "vsop87-mars",
         {2.95577188, 0.02982892, 1.65710026},
         {2.9557712523, 0.0298285524, 1.6571002362}},
        {2122820.0,
         "vsop87-jupiter",
         {1.48850657, -0.00547040, 5.11935831},
         {1.4885071580, -0.0054711800, 5.1193587263}},
        {2122820.0,
         "vsop87-saturn",
         {3.77607878, 0.04222924, 9.86699394},
         {3.7760794190, 0.0422300831, 9.8669939127}},
        {2122820.0,
         "vsop87-uranus",
         {0.91972966, -0.00485697, 19.56120802},
         {0.9197293285, -0.0048575382, 19.5612080219}},
        {2122820.0,
         "vsop87-neptune",
         {2.43150500, 0.00401281, 30.06536949},
         {2.4315044302, 0.0040125142, 30.0653694889}},
        {3100000.5,
         "vsop87-mercury",
         {0.19653668, -0.06897885, 0.34541596},
         {0.1965373994, -0.0689785604, 0.3454159351}},
        {3100000.5,
         "vsop87-venus",
         {2.30863047, 0.05123353, 0.71899901},
         {2.3086302654, 0.0512332317, 0.7189985703}},
        {3100000.5,
         "vsop87-earth",
         {3.94001483, 0.00329239, 1.00700167},
         {3.9400146397, 0.0032768279, 1.0070017373}},
        {3100000.5,
         "vsop87-mars",
         {5.65392655, -0.02919370, 1.38628346},
         {5.6539249658, -0.0291949032, 1.3862833984}},
        {3100000.5,
         "vsop87-jupiter",
         {4.70869194, 0.00543501, 5.27651449},
         {4.7086916399, 0.0054349474, 5.2765147732}},
        {3100000.5,
         "vsop87-saturn",
         {2.62925464, 0.02918692, 9.21906833},
         {2.6292550280, 0.0291863700, 9.2190681210}},
        {3100000.5,
         "vsop87-uranus",
         {0.02456852, -0.01246314, 20.05961888},
         {0.0245677358, -0.0124635974, 20.0596188838}},
        {3100000.5,
         "vsop87-neptune",
         {3.89009036, 0.03095378, 30.35375474},
         {3.8900897367, 0.0309542041, 30.3537547370}},
    };
    for (const Case& c : cases) {
        const auto orbit = VSOP87Orbits::CreateVSOP87Orbit(c.name);
        const Spherical p = ToSpherical(orbit->positionAtTime(c.jd) / AstroConstants::KmPerAu);
        const auto where = ::testing::Message() << c.name << " at " << c.jd;
        // The reference has eight decimals, so rounding alone accounts for up to 5e-9.
        EXPECT_NEAR(p.longitude, c.kept.longitude, 6e-9) << where;
        EXPECT_NEAR(p.latitude, c.kept.latitude, 6e-9) << where;
        EXPECT_NEAR(p.distance, c.kept.distance, 6e-9) << where;
        // 2″, but for the Earth's latitude, whose series is cut very short.
        EXPECT_NEAR(p.longitude, c.full.longitude, 1e-5) << where;
        EXPECT_NEAR(p.latitude, c.full.latitude, 1.7e-4) << where;
        // 3e-6 AU are about 450 km.
        EXPECT_NEAR(p.distance, c.full.distance, 3e-6) << where;
    }
}

TEST(VSOP87, KnowsEachPlanetByItsExactName) {
    // Unknown names give a null pointer instead of an exception, and upper case counts as a
    // different name. Callers have to check the result.
    for (const char* name : {"vsop87-sun", "VSOP87-Earth", "vsop87-pluto", ""})
        EXPECT_EQ(VSOP87Orbits::CreateVSOP87Orbit(name), nullptr) << name;
}

TEST(VSOP87, FollowsTheFittedEllipseBeyondTheTheory) {
    const auto orbit = VSOP87Orbits::CreateVSOP87Orbit("vsop87-mars");
    // From this date on the orbit leaves the series for its ellipse, so the two positions below
    // come from different formulas.
    const double end = AstroConstants::YearToJD(4000);
    const Vector3D before = orbit->positionAtTime(end - 0.01), after = orbit->positionAtTime(end);
    // 24 km/s for a hundredth of a day, and no jump.
    EXPECT_NEAR(Vector3D::Distance(before, after), 24 * 864, 3 * 864);
    const double distance = orbit->positionAtTime(end + 100000).magnitude();
    // The distance of Mars runs from about 1.38 to 1.67 AU. An ellipse fitted with a wrong size or
    // eccentricity would leave these bounds within the 274 years since the seam.
    EXPECT_GT(distance, 1.35 * AstroConstants::KmPerAu);
    EXPECT_LT(distance, 1.7 * AstroConstants::KmPerAu);
}

TEST(VSOP87, SumsWholeTermsOnly) {
    // Three numbers make a term: amplitude, phase and frequency. At time 1 the first gives 2 cos π
    // = -2 and the second cos(π/3) = 0.5; the two numbers left over must not be read as the start
    // of a third.
    const double terms[] = {2, 0, M_PI, 1, M_PI / 3, 0, 7, 7};
    EXPECT_NEAR(VSOP87Orbits::SumSeries({terms}, 1), -2 + 0.5, 1e-12);
    // Two numbers are less than one term and add nothing.
    EXPECT_EQ(VSOP87Orbits::SumSeries({std::span(terms, 2)}, 1), 0);
    EXPECT_EQ(VSOP87Orbits::SumSeries({}, 1), 0);
}

TEST(VSOP87, SumsRectangularCoordinatesInTheSameAxes) {
    const double one[] = {1, 0, 0}, two[] = {2, 0, 0}, three[] = {3, 0, 0};
    // The second series of x is multiplied by the time, counted in units of 365250 days. One unit
    // after 2451545 x is 1 + 2 * 1 = 3, while y and z stay 2 and 3.
    const VSOPSeries x[] = {{one}, {two}}, y[] = {{two}}, z[] = {{three}};
    VSOP87OrbitRect orbit(x, y, z, 0, 2e6);
    const Vector3D p = orbit.positionAtTime(2451545 + 365250) / AstroConstants::KmPerAu;
    EXPECT_LT(Vector3D::Distance(p, {1 + 2, 3, -2}), 1e-12);
    EXPECT_FALSE(orbit.isPeriodic());
}

TEST(LunarTheory, ReproducesTheAuthorsControlValues) {
    // J2000 ecliptic, km: M. Chapront-Touzé and J. Chapront, ELP 2000-82B.
    const std::pair<double, Vector3D> cases[] = {
        {2469000.5, {-361602.98536, 44996.99510, -30696.65316}},
        {2449000.5, {-363132.34248, 35863.65378, -33196.00409}},
        {2429000.5, {-371577.58161, 75271.14315, -32227.94618}},
        {2409000.5, {-373896.15893, 127406.79129, -30037.79225}},
        {2389000.5, {-346331.77361, 206365.40364, -28502.11732}}};
    LunarElp82Orbit orbit;
    for (const auto& [jd, expected] : cases) {
        const Vector3D p = orbit.positionAtTime(jd);
        // Turns the axes back to (X, Y, Z). The limit of 5e-5 km is 5 cm.
        EXPECT_LT(Vector3D::Distance({p.x, -p.z, p.y}, expected), 5e-5) << jd;
    }
}

TEST(LunarTheory, InterpolatesWithinTheHour) {
    LunarElp82Orbit moving;
    // Forwards, back and across the grid in steps of 17 minutes.
    for (const double start : {2460000.0, 2460001.0}) {
        for (int i = 0; i <= 200; ++i) {
            // A triangle wave: `steps` climbs from 0 to 40 at i = 40 and is back at 0 at i = 80.
            // Forty steps of 17 minutes cover 11 hours 20 minutes, and as 17 shares no factor with
            // 60 the dates fall at changing places within the hour.
            const int steps = std::abs((i + 40) % 80 - 40);  // to and fro
            const double jd = start + (start > 2460000 ? -steps : steps) * 17.0 / 1440;
            // Without earlier samples this one cannot interpolate, whereas `moving` keeps its
            // samples over both runs.
            LunarElp82Orbit exact;
            const double error =
                Vector3D::Distance(moving.positionAtTime(jd), exact.positionAtTime(jd));
            // ASSERT ends the test at the first miss; one fault would otherwise repeat over
            // hundreds of dates.
            ASSERT_LT(error, 5) << "km at " << jd;
        }
    }
}

TEST(MoonTheories, KeepTheirProperties) {
    // Tethys has no eccentricity.
    SaturnMoonsOrbit::TethysOrbit tethys;
    EXPECT_NEAR(tethys.positionAtTime(2451545.7).magnitude(), 294470.6, 0.1);
    // The Galilean moons stay in step with the equinox of J2000 however far the date is: l1 alone
    // moves Io, and its longitude a whole number of turns later is the same.
    JupiterMoonsOrbit::CallistoOrbit callisto;
    const auto elements = JupiterMoonsOrbit::ComputeGalileanElements(0);
    EXPECT_DOUBLE_EQ(elements.l[0], 1.8513962);
    // The date lies 1086462 days before the zero point of the elements, nearly 3000 years, so a
    // small error in the mean motion would grow to a visible angle.
    const double longitude = ToSpherical(callisto.positionAtTime(1356538.5)).longitude;
    const double mean = JupiterMoonsOrbit::ComputeGalileanElements(1356538.5 - 2443000.5).l[3] +
                        0.698411 * Deg2Rad + JupiterMoonsOrbit::JupAscendingNode;
    // The remainder removes whole turns, of which the mean longitude gathers very many. The 1.5°
    // leave room for the moon's swing about its mean place.
    EXPECT_LT(std::abs(std::remainder(longitude - mean, 2 * M_PI)) * Rad2Deg, 1.5);

    // 4 is the last valid number; this call passes by not throwing.
    UranMoonsOrbit::CreateUranianSatelliteOrbit(4);
    EXPECT_THROW(UranMoonsOrbit::CreateUranianSatelliteOrbit(5), std::exception);
}

TEST(MoonTheories, PhobosAndDeimosStayOnTheirEllipses) {
    // A quarter turn on a circle of radius 5 leads from +x to -z, the same sense as for the
    // planets.
    EXPECT_LT(Vector3D::Distance(MarsMoonsOrbit::ellipsePosition(5, 0, M_PI / 2), {0, 0, -5}),
              1e-9);
    MarsMoonsOrbit::PhobosOrbit phobos;
    MarsMoonsOrbit::DeimosOrbit deimos;
    // Two days hold about six revolutions of Phobos with some three samples in each, and more than
    // one revolution of Deimos.
    for (double jd = 2451545; jd < 2451547; jd += 0.1) {
        // The distance of Phobos swings by a times e, 9380 * 0.0151 = 142 km.
        EXPECT_NEAR(phobos.positionAtTime(jd).magnitude(), 9380, 142);
        EXPECT_NEAR(deimos.positionAtTime(jd).magnitude(), 23460, 5);
        // Their planes lean by 1° to 2° from the equator of Mars.
        EXPECT_LT(std::abs(ToSpherical(phobos.positionAtTime(jd)).latitude) * Rad2Deg, 2);
        EXPECT_LT(std::abs(ToSpherical(deimos.positionAtTime(jd)).latitude) * Rad2Deg, 3);
    }
}

TEST(MoonTheories, LagrangianMoonsSumTheirSeries) {
    using NeptuneMoonsOrbit::HTC20Orbit;
    const HTC20Orbit::Term terms[] = {{true, 1, 0, 0, 2, 1e-3, 2e-3, 3e-3}};
    // Four rates come first, then the four phases that belong to them.
    HTC20Orbit orbit(terms, {1, 0, 0, 0.5, 0.1, 0, 0, 0.2}, 2.7);
    const double t = 10;
    const Vector3D p = orbit.positionAtTime(2451545 + 0.048101851851851854 + t);
    // The term takes the first angle once and the fourth twice: at t = 10 that is 10.1 + 2 * 5.2 =
    // 20.5. The flag `true` selects the sine, and the factor turns AU into kilometres.
    const double f = std::sin(t + 0.1 + 2 * (0.5 * t + 0.2)) * 149597872;
    // The amplitudes 1e-3, 2e-3 and 3e-3 belong to X, Y and Z and appear here as (X, Z, -Y).
    EXPECT_LT(Vector3D::Distance(p, Vector3D(1e-3, 3e-3, -2e-3) * f), 1);
}
