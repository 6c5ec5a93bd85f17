/*
 * Compares the positions and rotations of the body models with tables: stored scene positions,
 * published ephemerides, an almanac and the directions of the poles. Models give positions in
 * Earth radii in the axes of the scene, planets from the Sun and moons from their planet, at a
 * Julian date. The helpers turn such vectors into ecliptic, equatorial or body coordinates, and
 * each test then compares angles or distances within a tolerance suited to its source. The last
 * test looks at how shared models are kept and replaced.
 */
#include <gmock/gmock.h>

#include <array>
#include <cmath>
#include <map>

#include "astronomy/bodies/AllBodies.h"
#include "astronomy/bodies/MoonSystems.h"
#include "astronomy/bodies/PrimaryPlanets.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "engine/runtime/Application.h"
#include "foundation/numbers/MathEx.h"

using namespace Corvane::Astronomy;
using Corvane::MathLib::QuaternionD;
using Corvane::MathLib::Vector3D;
using Corvane::MathLib::MathEx::Deg2Rad;
using Corvane::MathLib::MathEx::Rad2Deg;

namespace {

using Body = std::shared_ptr<IBodyMath>;

// The keys are views, so the names they point to must outlive the map. The tests look names up
// with at(), which throws on a misspelt one.
std::map<std::string_view, Body> BodiesByName() {
    std::map<std::string_view, Body> bodies;
    for (const ListedBody& body : MakeAllBodies())
        bodies[body.name] = body.model;
    return bodies;
}

/// A scene vector as a textbook vector of the J2000 ecliptic.
Vector3D ToEcliptic(const Vector3D& scene) {
    // The scene has its y axis to the north of the ecliptic and the opposite handedness, hence the
    // swap and the signs. Earth at J2000, (4159.31, -0.06, -22711.87), becomes (-4159.31,
    // 22711.87, -0.06), a longitude of about 100.4 degrees.
    return {-scene.x, -scene.z, scene.y};
}

/// Hours and degrees of the J2000 equator.
std::array<double, 2> ToRaDec(const Vector3D& scene) {
    const Vector3D v = ToEcliptic(scene);
    // Turns the vector about the x axis, which points to the equinox, by the tilt of the Earth's
    // axis at J2000.
    const double c = std::cos(23.4392911 * Deg2Rad), s = std::sin(23.4392911 * Deg2Rad);
    const Vector3D e{v.x, c * v.y - s * v.z, s * v.y + c * v.z};
    const double ra = std::atan2(e.y, e.x) * Rad2Deg / 15;
    // The arc tangent gives -12 to 12 hours, and an almanac counts from 0 to 24. The Sun at J2000
    // comes out at -5.2475 and becomes 18.7525. Dividing by the length lets vectors of any length
    // but zero in.
    return {ra < 0 ? ra + 24 : ra, std::asin(e.z / e.magnitude()) * Rad2Deg};
}

/// The point of the body over which something stands, degrees.
std::array<double, 2> PointBelow(IBodyMath& body, const Vector3D& direction, double jd) {
    // The rotation leads from the body to the scene. Its conjugate leads back, so the direction is
    // expressed in the body's own axes before longitude and latitude are read from it.
    const QuaternionD toScene = LaunchBodyMath::LocalRotation(body, jd);
    double lon, lat;
    Corvane::MathLib::MathEx::DecartToLonLatDeg(QuaternionD::Conjugate(toScene) * direction, lon,
                                                lat);
    return {lon, lat};
}

}  // namespace

TEST(Bodies, StandInTheSceneWhereTheTheoriesPutThem) {
    struct Case {
        const char* name;
        Vector3D atJ2000, at2024;  // Earth radii
    };
    // Moons have their place relative to their planet, which is why their figures are so much
    // smaller. The pair of Pluto and Charon is measured from its common centre.
    const Case cases[] = {
        {"Mercury", {3054.75, -577.58, 10502.79}, {6448.62, 975.96, -4704.72}},
        {"Venus", {16866.50, 963.06, 766.80}, {16794.65, 944.38, 1798.13}},
        {"Earth", {4159.31, -0.06, -22711.87}, {3894.36, -1.27, -22758.57}},
        {"Mars", {-32655.50, -809.33, 314.97}, {6888.33, -545.06, 34073.93}},
        {"Jupiter", {-93951.68, -2390.00, -69001.23}, {-82023.20, -2181.86, -83476.33}},
        {"Saturn", {-150429.20, -8666.27, -154270.49}, {-211237.71, -6889.20, 87258.73}},
        {"Uranus", {-338876.10, -5591.14, 322496.53}, {-288138.60, -2401.91, -359266.05}},
        {"Neptune", {-394766.71, 2986.43, 586830.62}, {-700743.94, -15282.27, 42046.84}},
        {"Phobos", {0.2458, 0.0225, 1.4346}, {1.2894, 0.6637, 0.0925}},
        {"Deimos", {-1.5976, -1.1036, 3.1286}, {-2.3006, -0.8836, -2.7356}},
        {"Io", {-62.7124, 1.6788, -20.3183}, {11.0819, -2.4675, 65.4286}},
        {"Europa", {88.0379, -2.8250, 55.8916}, {-94.7767, 0.5327, 46.4882}},
        {"Ganymede", {128.8352, -5.4314, 107.5964}, {-25.7020, -5.9677, 165.7530}},
        {"Callisto", {-50.8728, 10.1797, -290.6757}, {280.8212, -0.7011, -97.6125}},
        {"Mimas", {-22.1554, 6.9408, 16.8570}, {5.0970, 14.5712, 25.1688}},
        {"Enceladus", {-25.3533, 10.6199, 24.9821}, {-36.4841, -5.6758, -4.0728}},
        {"Tethys", {-34.0604, 11.0496, 29.2255}, {-33.2008, -17.9972, -26.6484}},
        {"Dione", {-35.8570, 19.0194, 42.9274}, {56.4707, 12.3937, 13.1836}},
        {"Rhea", {82.2754, 8.5986, 0.2423}, {-48.3983, 27.6808, 60.8791}},
        {"Titan", {148.5616, -47.4164, -120.1044}, {-144.4158, -66.0891, -100.3754}},
        {"Hyperion", {-30.1338, -103.0171, -198.7370}, {-123.9026, -105.4704, -185.2453}},
        {"Iapetus", {446.9310, 164.5709, 316.8915}, {-422.6951, -155.3386, -304.1328}},
        {"Miranda", {16.4380, -11.9999, -0.7581}, {-2.1085, 19.9319, -3.6004}},
        {"Ariel", {-27.5632, -9.4771, 7.3210}, {-24.3409, 17.2965, 2.9294}},
        {"Umbriel", {-15.4606, -37.8354, 8.5380}, {18.6646, -37.4375, 1.1296}},
        {"Titania", {10.1900, -67.2264, 7.0780}, {-47.7959, -45.8488, 16.7837}},
        {"Oberon", {88.1245, -18.9324, -16.4890}, {86.8904, 20.0746, -21.7676}},
        {"Triton", {33.0743, 40.1283, -19.9155}, {-25.4878, -41.7705, 26.5756}},
        {"Larissa", {-9.9442, -2.0530, -5.5237}, {8.3236, 0.5073, 7.9598}},
        {"Proteus", {-7.1975, -8.4227, 14.7504}, {-17.1376, -5.6312, -3.8981}},
        {"Nereid", {-144.0141, 107.1507, -1462.0243}, {426.0799, -3.6194, -304.8554}},
        {"Pluto in the pair", {-0.1130, 0.1847, -0.2378}, {-0.0996, -0.2954, 0.0751}},
        {"Charon", {0.9698, -1.5848, 2.0398}, {0.8543, 2.5339, -0.6447}},
    };
    const auto bodies = BodiesByName();
    for (const Case& c : cases) {
        // Half a unit of the last digit; the planets' figures have two decimals.
        const double tolerance = c.atJ2000.magnitude() > 2500 ? 0.01 : 1e-4;
        IBodyMath& body = *bodies.at(c.name);
        EXPECT_LT(Vector3D::Distance(body.GetPosition(2451545), c.atJ2000), tolerance) << c.name;
        EXPECT_LT(Vector3D::Distance(body.GetPosition(2460310.5), c.at2024), tolerance) << c.name;
    }
}

TEST(Bodies, MoonsAgreeWithPublishedEphemerides) {
    struct Case {
        const char* name;
        Vector3D published;  // km, J2000 ecliptic, at JD 2451545
        double degrees;      // the largest error between 1990 and 2025
    };
    const Case cases[] = {
        {"Phobos", {-1989, -9287, 558}, 6.6},
        {"Deimos", {10365, -19996, -6531}, 3.4},
        {"Io", {399714, 129267, 10663}, 0.04},
        {"Europa", {-561244, -356013, -17954}, 0.09},
        {"Ganymede", {-821345, -685389, -34558}, 0.07},
        {"Callisto", {325080, 1852260, 64755}, 0.03},
        {"Mimas", {140996, -107641, 44395}, 0.57},
        {"Enceladus", {161710, -159325, 67787}, 0.15},
        {"Tethys", {217039, -186437, 70590}, 0.05},
        {"Dione", {228550, -273815, 121141}, 0.07},
        {"Rhea", {-524762, -1486, 54642}, 0.05},
        {"Titan", {-946803, 766868, -302960}, 0.14},
        {"Hyperion", {171057, 1274308, -659388}, 0.9},
        {"Iapetus", {-2853772, -2019929, 1050758}, 0.12},
        {"Miranda", {-104301, 4610, -77087}, 0.42},
        {"Ariel", {175692, -46789, -59178}, 0.45},
        {"Umbriel", {99974, -55077, -240248}, 0.53},
        {"Titania", {-63255, -46419, -428851}, 0.48},
        {"Oberon", {-560596, 104041, -124385}, 0.46},
        {"Triton", {-205681, 124110, 261050}, 6.98},
        {"Proteus", {46041, -94018, -53710}, 0.85},
        {"Nereid", {895438, 9317811, 679712}, 1.82},
    };
    const auto bodies = BodiesByName();
    for (const Case& c : cases) {
        const Vector3D position = ToEcliptic(bodies.at(c.name)->GetPosition(2451545));
        // The limits in the table are rounded to two decimals at the finest; 0.005 covers that
        // rounding.
        EXPECT_LT(Vector3D::Angle(position, c.published) * Rad2Deg, c.degrees + 0.005) << c.name;
        // Direction and distance are checked apart. Io is 65.943 radii away, times 6371 km about
        // 420124 km, against 420232 published: a ratio of 0.9997, well within the 3 percent.
        EXPECT_NEAR(position.magnitude() * 6371 / c.published.magnitude(), 1, 0.03) << c.name;
    }
}

TEST(Bodies, AreSeenFromTheEarthWhereAnAlmanacHasThem) {
    // The starts of 2000 (at noon), 2024, 1900 and 1800. The pairs in the table below follow this
    // order.
    const double dates[] = {2451545, 2460310.5, 2415020.5, 2378496.5};
    struct Case {
        const char* name;
        double raDec[4][2];  // hours and degrees at these dates
    };
    const Case cases[] = {
        {"Sun", {{18.7525, -23.034}, {18.7043, -23.081}, {18.8373, -22.950}, {18.9583, -22.807}}},
        {"Moon", {{14.8298, -10.900}, {10.5862, 12.755}, {18.2744, -22.289}, {23.5612, -6.810}}},
        {"Mercury",
         {{18.1394, -24.421}, {17.4287, -20.132}, {17.3093, -21.982}, {18.0806, -20.240}}},
        {"Venus", {{15.9935, -18.453}, {16.0409, -18.704}, {20.7101, -19.960}, {15.6604, -16.195}}},
        {"Mars", {{22.0353, -13.179}, {17.7800, -23.952}, {19.1125, -23.497}, {16.3559, -21.406}}},
        {"Jupiter", {{1.5915, 8.599}, {2.2242, 12.151}, {16.0423, -19.882}, {5.8056, 23.133}}},
        {"Saturn", {{2.5846, 12.617}, {22.3643, -11.959}, {17.9361, -22.440}, {8.9498, 17.964}}},
        {"Uranus", {{21.1655, -17.021}, {3.1121, 17.187}, {16.6675, -22.115}, {12.0155, 0.733}}},
        {"Neptune", {{20.3630, -19.210}, {23.7113, -3.220}, {5.7558, 22.109}, {15.1635, -15.922}}},
    };
    const auto bodies = BodiesByName();
    const auto expectAt = [&](const std::string& name, double jd, std::array<double, 2> expected,
                              double tolerance) {
        Vector3D position = bodies.at(name)->GetPosition(jd);
        // The Moon's position is already counted from the Earth. The others are counted from the
        // Sun, so the Earth's place has to be taken away to see them from here.
        if (name != "Moon")
            position -= bodies.at("Earth")->GetPosition(jd);
        const auto [ra, dec] = ToRaDec(position);
        // Circles of right ascension shrink towards the poles, so the same error on the sky is a
        // larger one in this angle: at a declination of -23.034 degrees, 0.02 becomes about
        // 0.0217. The difference isn't wrapped at 24 hours, so expected values must keep clear of
        // that seam.
        EXPECT_NEAR(ra * 15, expected[0] * 15, tolerance / std::cos(dec * Deg2Rad))
            << name << " at " << jd;
        EXPECT_NEAR(dec, expected[1], tolerance) << name << " at " << jd;
    };
    for (const Case& c : cases)
        for (size_t i = 0; i < std::size(dates); ++i)
            expectAt(c.name, dates[i], {c.raDec[i][0], c.raDec[i][1]},
                     c.name == std::string("Moon") ? 0.03 : 0.02);
    // Pluto is checked at the first two dates and with a wider tolerance than the planets.
    expectAt("Pluto", 2451545, {16.7619, -11.397}, 0.1);
    expectAt("Pluto", 2460310.5, {20.1192, -23.057}, 0.1);
}

TEST(Bodies, TurnTheRightSideTowardsSunAndMoon) {
    struct Case {
        double jd;
        std::array<double, 2> sunOverEarth, moonOverEarth, earthOverMoon, sunOverMars;  // degrees
    };
    const Case cases[] = {
        {2451545.0, {1.14, -23.03}, {-57.70, -10.90}, {5.02, -6.72}, {-38.55, -25.11}},
        {2460310.5, {-178.94, -23.06}, {59.25, 12.63}, {0.04, -4.68}, {-42.89, 2.73}},
        // A total eclipse over Mexico.
        {2460409.2639, {-94.30, 7.59}, {-94.46, 7.91}, {1.97, -0.46}, {-82.96, -19.71}},
    };
    const auto bodies = BodiesByName();
    IBodyMath &earth = *bodies.at("Earth"), &moon = *bodies.at("Moon"), &mars = *bodies.at("Mars");
    for (const auto& [jd, sunOverEarth, moonOverEarth, earthOverMoon, sunOverMars] : cases) {
        const auto expectNear = [jd = jd](std::array<double, 2> point,
                                          std::array<double, 2> expected, const char* what) {
            EXPECT_NEAR(point[0], expected[0], 0.05) << what << " at " << jd;
            EXPECT_NEAR(point[1], expected[1], 0.05) << what << " at " << jd;
        };
        // The Sun is the origin for the planets, so the negative position points to it. For the
        // Moon the origin is the Earth, so the same sign change points from the Moon to the Earth.
        expectNear(PointBelow(earth, -earth.GetPosition(jd), jd), sunOverEarth, "Sun over Earth");
        // In the eclipse row this point and the one below the Sun nearly coincide: they differ by
        // 0.16 degrees in longitude and 0.32 in latitude.
        expectNear(PointBelow(earth, moon.GetPosition(jd), jd), moonOverEarth, "Moon over Earth");
        expectNear(PointBelow(moon, -moon.GetPosition(jd), jd), earthOverMoon, "Earth over Moon");
        expectNear(PointBelow(mars, -mars.GetPosition(jd), jd), sunOverMars, "Sun over Mars");
    }
    // The Moon rocks a little as seen from the Earth. Steps of 1.7 days over 400 days meet about
    // 16 places in each month, so the extremes are not stepped over.
    for (double jd = 2460000; jd < 2460400; jd += 1.7) {
        const auto [lon, lat] = PointBelow(moon, -moon.GetPosition(jd), jd);
        // Tighter than the two limits below together, which would allow a corner at about 10.6
        // degrees.
        EXPECT_LT(std::hypot(lon, lat), 10.5) << jd;
        EXPECT_LT(std::abs(lon), 8) << jd;
        EXPECT_LT(std::abs(lat), 7) << jd;
    }
}

TEST(Bodies, MoonsAlwaysShowTheirPlanetTheSameFace) {
    const auto bodies = BodiesByName();
    // Hyperion is not among them: it is known to tumble instead of keeping one face to Saturn.
    for (const char* name : {"Phobos", "Deimos", "Io", "Europa", "Ganymede", "Callisto", "Mimas",
                             "Enceladus", "Tethys", "Dione", "Rhea", "Titan", "Iapetus", "Miranda",
                             "Ariel", "Umbriel", "Titania", "Oberon", "Triton"}) {
        IBodyMath& moon = *bodies.at(name);
        double farthest = 0;
        // More than a century in steps of 123.4 days, so a rotation that is slightly too fast or
        // slow drifts away from its orbit and shows up.
        for (double jd = 2430000; jd < 2470000; jd += 123.4) {
            const auto [lon, lat] = PointBelow(moon, -moon.GetPosition(jd), jd);
            // Longitudes are brought to -180 to 180 first: 359 degrees means 1 degree off the
            // middle and must not count as far away.
            farthest = std::max(farthest, std::hypot(std::remainder(lon, 360), lat));
        }
        EXPECT_LT(farthest, 10) << name;
    }
}

TEST(Bodies, PolesPointToThePublishedPlaces) {
    // Right ascension and declination in degrees: report of the IAU working group, 2009.
    const std::tuple<const char*, double, double> cases[] = {
        {"Mars", 317.68, 52.89},   {"Earth", 0, 90},           {"Jupiter", 268.06, 64.50},
        {"Saturn", 40.59, 83.54},  {"Titan", 39.48, 83.43},    {"Io", 268.05, 64.50},
        {"Phobos", 317.68, 52.90}, {"Mercury", 281.01, 61.45}, {"Venus", 272.76, 67.16}};
    const auto bodies = BodiesByName();
    for (const auto& [name, ra, dec] : cases) {
        IBodyMath& body = *bodies.at(name);
        const double jd = 2451545;
        const QuaternionD toScene = LaunchBodyMath::LocalRotation(body, jd);
        // The north pole is the body's own up axis, turned into the scene and read as a place on
        // the sky.
        const auto pole = ToRaDec(toScene * Vector3D::up);
        const auto unit = [](double lon, double lat) {
            return Corvane::MathLib::MathEx::LonLatDegToDecart(lon, lat);
        };
        // The angle is taken between unit vectors and not between the coordinates. At the Earth's
        // pole, declination 90, the right ascension may be anything without the direction
        // changing. The pole's hours are turned into degrees to match the table.
        EXPECT_LT(Vector3D::Angle(unit(pole[0] * 15, pole[1]), unit(ra, dec)) * Rad2Deg, 1.5)
            << name;
    }
}

TEST(Bodies, AreSharedUntilTheLayerEnds) {
    // Holding the pointers keeps the old models alive past the reset. A new model therefore can't
    // be placed at the same address, and unequal pointers below prove that it was made anew.
    const Body earth = PrimaryPlanets::earth();
    EXPECT_EQ(PrimaryPlanets::earth(), earth);
    const Body io = JupiterMoons::io();
    EXPECT_EQ(JupiterMoons::io(), io);
    // Makes the accessors let go of their shared models, so the next call builds new ones.
    Engine::Application::RunResetActions();
    EXPECT_NE(PrimaryPlanets::earth(), earth);
    EXPECT_NE(JupiterMoons::io(), io);
}
