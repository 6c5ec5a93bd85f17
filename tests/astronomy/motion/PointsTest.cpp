/*
 * Checks models that derive a place from another body or from orbital elements: Lagrange points,
 * halo orbits and satellites. The first two read the second body's place through its attached
 * cache and scale it. The satellite tests compare places, orbital planes and geographic
 * coordinates, mainly at dates far from the epoch, where the elements can't be used as they stand.
 * They get the epoch as MinValidDate() + 365, so they rely on a valid range that opens 365 days
 * before it.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/HaloBodyMath.h"
#include "astronomy/motion/LagrangeBodyMath.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "tests/astronomy/motion/CachedModel.h"

using namespace Corvane::Astronomy;
using Corvane::MathLib::QuaternionD;
using Corvane::MathLib::Vector3D;

TEST(LagrangeBodyMath, StandsOnTheLineThroughBothBodies) {
    CachedModel<PathBodyMath> earth{[](double) { return Vector3D{0, 0, 1000}; }, 365};
    // Points 1 and 2 lie about the cube root of a third of the mass ratio from the smaller body.
    // Earth's ratio of about 3e-6 gives 0.01, or 10 of the 1000 here. Point 3 is on the far side
    // of the larger body.
    const std::pair<int, double> cases[] = {{1, 990}, {2, 1010}, {3, -1000}, {4, 1000}};
    for (const auto& [number, distance] : cases) {
        LagrangeBodyMath point(nullptr, earth.model, LagrangeBodyMath::EarthToSunMassRatio, 1,
                               number);
        EXPECT_NEAR(point.GetPosition(0).z, distance, 0.1) << number;
    }
}

TEST(HaloBodyMath, CirclesUprightToTheLine) {
    CachedModel<PathBodyMath> earth{[](double) { return Vector3D{0, 0, 1000}; }, 365};
    HaloBodyMath halo(earth.model, 0, 1.01, 50, -180, 0);
    // The place is relative to the second body: 1.01 of its distance of 1000 is 10 beyond it. The
    // circle of radius 50 stands across the line, and 45 days are a quarter of its 180.
    EXPECT_LT(Vector3D::Distance(halo.GetPosition(0), {0, 50, 10}), 1e-9);
    EXPECT_LT(Vector3D::Distance(halo.GetPosition(45), {50, 0, 10}), 1e-9);
    // The sign of −180 only sets the direction; the period is told without it.
    EXPECT_EQ(halo.OrbitPeriod(0), 180);
}

TEST(SatelliteBodyMath, FliesByItsElements) {
    const std::tuple<const char*, const char*, double, Vector3D> cases[] = {
        {"1 25544U 98067A   18020.89808844  .00002078  00000-0  38550-4 0  9992",
         "2 25544  51.6424  32.9776 0003646  28.7227  39.5332 15.54190080 95614",
         1440,
         {-0.261335, -0.523017, 0.890827}},
        {"1 25867U 99040B   18021.19963855  .00000724  00000-0  00000-0 0  9991",
         "2 25867  72.5414 285.7847 6810782 246.1240   0.2694  0.37807761 16877",
         1440,
         {-8.013253, 18.528528, 2.980605}}};
    for (const auto& [line1, line2, minutes, expected] : cases) {
        SatelliteBodyMath satellite(
            std::make_shared<SatelliteOrbit>(ElementSet::Parse("", line1, line2)));
        const double epoch = satellite.MinValidDate() + 365;
        EXPECT_LT(Vector3D::Distance(satellite.GetPosition(epoch + minutes / 1440), expected),
                  1e-5);
        // Seven whole revolutions after day 365 is where a revolution repeated from that day would
        // start anew. The places on both sides of this seam must fit together.
        const double period = satellite.OrbitPeriod(0), late = epoch + 365 + 7 * period;
        EXPECT_LT(Vector3D::Distance(satellite.GetPosition(late - 1e-7),
                                     satellite.GetPosition(late + 1e-7)),
                  1e-4);
        // Before the valid range the satellite stays at the place where the range begins.
        EXPECT_LT(Vector3D::Distance(satellite.GetPosition(epoch - 400),
                                     satellite.GetPosition(epoch - 365)),
                  1e-9);
    }
}

TEST(SatelliteBodyMath, TurnsItsPlaneOnAfterItsElementsAreOld) {
    SatelliteBodyMath station(std::make_shared<SatelliteOrbit>(ElementSet::Parse(
        "", "1 25544U 98067A   25325.00000000  .00000000  00000-0  00000-0 0  9997",
        "2 25544  51.6424 167.3949 0003646 226.6425  25.8849 15.54190080    08")));
    const double epoch = station.MinValidDate() + 365, quarter = station.OrbitPeriod(0) / 4;
    const auto normal = [&](auto position, double jd) {
        // Two places a quarter of a revolution apart span the orbit's plane, and their cross
        // product is its normal.
        return Vector3D::Cross(position(jd), position(jd + quarter)).normalized();
    };
    for (const double days : {400., 800., 2000.}) {
        const double jd = epoch + days;
        const Vector3D shown = normal([&](double t) { return station.GetPosition(t); }, jd);
        const Vector3D byElements = normal([&](double t) { return station.Position(t); }, jd);
        // Earth's flattening turns this plane by about 5° a day, so a plane frozen at day 365
        // would be far off by day 400. The limit of 0.03 is under 2°.
        EXPECT_LT(Vector3D::Distance(shown, byElements), 0.03) << days;
        // It is told to be where it is drawn.
        const Vector3D place = QuaternionD::AngleAxis(0.4090928, Vector3D::right) *
                               station.GetPosition(jd) * AstroConstants::EarthRadiusKM;
        // The place is first tilted from the ecliptic to the equator and scaled to kilometres;
        // then the scene's axes are changed to the textbook's.
        const auto below =
            SatelliteOrbit::ToGeodetic({{-place.x, -place.z, place.y}, {}}, jd).longitude;
        // The remainder keeps longitudes on both sides of ±π close: 3.14 and −3.14 differ by 6.28,
        // which becomes about −0.003.
        EXPECT_NEAR(std::remainder(station.GetCoordGeo(jd).longitude - below, 2 * std::numbers::pi),
                    0, 0.02)
            << days;
    }
}

TEST(SatelliteBodyMath, TellsTheHeightAtWhichItIsShown) {
    // An eccentric orbit that the Moon would change within centuries
    SatelliteBodyMath satellite(std::make_shared<SatelliteOrbit>(ElementSet::Parse(
        "", "1 25867U 99040B   18021.19963855  .00000724  00000-0  00000-0 0  9991",
        "2 25867  72.5414 285.7847 6810782 246.1240   0.2694  0.37807761 16877")));
    // The dates run from the epoch itself to almost 4000 years later. The heights are compared as
    // a ratio because they vary several times over on this orbit, and 2% also covers the
    // difference between a sphere and the flattened Earth.
    for (const double jd : {2458139.7, 2458500.3, 2470000.1, 3912514.5}) {
        const double height = satellite.GetPosition(jd).magnitude() * 6371 - 6371;
        EXPECT_NEAR(satellite.GetCoordGeo(jd).altitude / height, 1, 0.02) << jd;
    }
}

TEST(SatelliteBodyMath, RepeatsAGoodRevolutionWhereItsElementsFail) {
    SatelliteBodyMath station(std::make_shared<SatelliteOrbit>(ElementSet::Parse(
        "", "1 37820U 11053A   18021.15481237  .00079790  10962-4  15137-3 0  9997",
        "2 37820  42.7520 288.0393 0018693 214.2663 294.8356 15.99974224362613")));
    const double epoch = station.MinValidDate() + 365;
    // The days reach beyond the valid range on both sides. The radius must stay between 0.99 and
    // 1.06, so a failed place at the centre or far out would show, and the altitude must come from
    // an equally good revolution.
    for (const double days : {-400., -364.3, -250., 0., 150., 170., 364., 3000.}) {
        EXPECT_NEAR(station.GetPosition(epoch + days).magnitude(), 1.025, 0.035) << days;
        EXPECT_LT(station.GetCoordGeo(epoch + days).altitude, 400) << days;
    }
}
