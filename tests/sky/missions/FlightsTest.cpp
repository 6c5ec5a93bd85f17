// All flights of the shipped catalogue, built as the program does.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/time/DateText.h"
#include "foundation/numbers/MathEx.h"
#include "tests/sky/missions/FlightsInTest.h"

using namespace Corvane;
using namespace Corvane::Sky;
using Astronomy::ParseDate;
using MathLib::Vector3D;

namespace {

constexpr double Km = Astronomy::AstroConstants::EarthRadiusKM;

Vector3D RealPosition(BaseSolarObject& body, double jd) {
    return body.GetHeliocentricEclipticPosition(jd, false);
}

double DistanceKm(std::string_view flight, std::string_view body, double jd) {
    return Vector3D::Distance(RealPosition(*FlightsInTest::Flight(flight).baseObject, jd),
                              RealPosition(*SkyInTest::Body(body).baseObject, jd)) *
           Km;
}

}  // namespace

TEST(Flights, AllOfTheCatalogueAreBuiltWithoutGaps) {
    // Where the shaped clock of a way to a halo runs out a little early
    const std::set<std::string> loose{"ICE", "LISA Pathfinder"};
    const FlightsInTest sky;  // An error line of a flight that can't be built fails the test.
    std::set<std::string> names;
    size_t expected = 0;
    for (const MissionData& mission : MissionDataProvider::Instance().AllMissions()) {
        expected += mission.OrbitData.has_value();
        EXPECT_TRUE(names.insert(mission.name).second) << mission.name;
    }
    const auto& flights = Objects::Instance().missionObjects;
    EXPECT_EQ(flights.size(), expected);
    EXPECT_GE(flights.size(), 100u);

    for (MissionSolarObject* flight : flights) {
        const auto& pieces = flight->baseObject->orbits();
        for (size_t i = 0; i + 1 < pieces.size(); ++i) {
            SolarOrbit &before = *pieces[i], &after = *pieces[i + 1];
            EXPECT_LE(after.startJD, before.finishJD) << after.name;
            const double jd = std::isfinite(before.finishJD) ? before.finishJD : after.startJD;
            const Vector3D end = before.bodyMath->GetPosition(jd);
            const double minute = 1.0 / 1440;
            const double way = Vector3D::Distance(end, before.bodyMath->GetPosition(jd - minute));
            const double gap = Vector3D::Distance(before.orbit->GetRealPositionFromCache(jd),
                                                  after.orbit->GetRealPositionFromCache(jd));
            EXPECT_LT(gap, loose.contains(flight->name) ? 0.1 : std::max(way, 1e-3)) << after.name;
        }
        const double launch = flight->LaunchJD(), days = flight->StopJD() - launch;
        EXPECT_TRUE(std::isfinite(days) && days > 0) << flight->name;
        for (int i = 0; i <= 100; ++i) {
            const double distance =
                RealPosition(*flight->baseObject, launch + days * i / 100).magnitude();
            EXPECT_TRUE(distance > 1000 && distance < 1e7) << flight->name << " " << i << " %";
        }
    }
}

TEST(Flights, AreWhereHistoryHadThem) {
    const FlightsInTest sky;
    const struct {
        const char *flight, *date, *body;
        double fromKm, toKm;  // between the centres
    } cases[] = {
        {"Voyager 2", "1979-07-09T22:29", "Jupiter", 715000, 730000},
        {"Voyager 2", "1989-08-25T03:56", "Neptune", 29000, 31000},
        {"Voyager 2", "1989-08-25T09:10", "Triton", 38000, 41000},
        {"Voyager 1", "1980-11-12T23:46", "Saturn", 180000, 190000},
        {"New Horizons", "2015-07-14T11:50", "Pluto", 13000, 14500},
        {"Apollo 11", "1969-07-21T12:00", "Moon", 1737, 1760},
        {"Cassini", "2004-07-01T02:48", "Saturn", 58232, 1.4 * 60268},
        {"Cassini", "2010-01-01", "Saturn", 60268, 4e6},
        {"Huygens", "2005-01-14T11:39", "Titan", 2570, 2610},
        {"Galileo", "1998-06-15", "Jupiter", 71492, 2e7},
        {"Galileo", "1996-06-27T06:29", "Ganymede", 2631, 4500},
        {"MESSENGER", "2012-01-01", "Mercury", 2440, 18000},
        {"Rosetta", "2015-08-13", "67P_Churyumov-Gerasimenko", 10, 400},
        {"ICE", "1985-09-11T11:02", "21P_Giacobini-Zinner", 0, 20000},
        {"Deep Impact impactor", "2005-07-04T05:44", "9P_Tempel", 0, 1000},
        {"Hayabusa2", "2019-02-21T22:30", "Ryugu", 0, 25},
        {"STEREO A", "2015-03-15", "Earth", 2.8e8, 3.1e8},  // behind the Sun
    };
    for (const auto& [flight, date, body, from, to] : cases) {
        const double km = DistanceKm(flight, body, ParseDate(date));
        EXPECT_TRUE(km >= from && km <= to) << flight << " " << date << ": " << km << " km";
    }
}

TEST(Flights, ObservatoriesStandOnTheRightSideOfTheEarth) {
    const FlightsInTest sky;
    const double jd = ParseDate("2020-06-01");
    const Vector3D earth = RealPosition(*Objects::earth()->baseObject, jd);
    const std::pair<const char*, bool> cases[] = {
        {"Gaia", true}, {"Spektr-RG", true}, {"SOHO", false}, {"DSCOVR", false}, {"ACE", false}};
    for (const auto& [name, isOnNightSide] : cases) {
        const Vector3D offset = RealPosition(*FlightsInTest::Flight(name).baseObject, jd) - earth;
        EXPECT_NEAR(offset.magnitude() * Km, 1.5e6, 3e5) << name;
        EXPECT_EQ(Vector3D::Dot(offset, earth) > 0, isOnNightSide) << name;
    }
}

TEST(Flights, LandersStandWhereTheyCameDown) {
    const FlightsInTest sky;
    const struct {
        const char *flight, *date, *body;
        double longitude, latitude;  // published
    } cases[] = {{"Apollo 17", "1972-12-13", "Moon", 30.77, 20.19},
                 {"Chang'e 4", "2020-01-01", "Moon", 177.6, -45.44},
                 {"Curiosity", "2013-01-01", "Mars", 137.44, -4.59},
                 {"Viking 2 lander", "1978-01-01", "Mars", 134.29, 47.64},
                 {"Venera 13 lander", "1982-03-01T05:00", "Venus", -57, -7.5}};
    for (const auto& [name, date, bodyName, longitude, latitude] : cases) {
        const double jd = ParseDate(date);
        MissionSolarObject& flight = FlightsInTest::Flight(name);
        EXPECT_TRUE(flight.IsStationaryMission()) << name;
        BaseSolarObject& body = *SkyInTest::Body(bodyName).baseObject;
        const SolarOrbit& ground = flight.baseObject->OrbitByJD(jd);
        EXPECT_EQ(ground.parent, &body) << name;
        const Vector3D offset = ground.bodyMath->GetPosition(jd);
        const Vector3D place =
            Astronomy::LaunchBodyMath::LocalRotation(*body.orbits()[0]->bodyMath, jd) *
            MathLib::MathEx::LonLatDegToDecart(longitude, latitude);
        // On the ground, a few hundred metres off at most
        EXPECT_LT(Vector3D::Angle(offset, place) * 57.3, 0.01) << name;
        EXPECT_NEAR(offset.magnitude() / body.Radius, 1, 0.012) << name;
    }
}

TEST(Flights, HaveThePiecesOfTheirKind) {
    const FlightsInTest sky;
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"Sputnik 1", {" launch", " geo"}},
        {"Tiangong-1", {" launch", " geo", " merge", " finish"}},
        {"Columbia", {" launch", " geo", " airplane"}},
        {"Apollo 11",
         {" launch1", " spline1", " seleno1", " landing1", "", " launch2", " seleno2", " spline2",
          " landing2"}},
        {"Luna 16", {" launch1", " spline1", " seleno1", " landing1", "", " launch2", " spline2"}},
        {"Luna 2", {" launch", " spline"}},
        {"ARTEMIS P1", {" launch", " start", " geo", " spline", " lunar"}},
        {"Venera 7 lander", {" landing", ""}},
        {"Venera 13 lander", {" drop", " landing", ""}},
        {"IKAROS", {" launch", " transvenus", " after1", " after2"}},
        {"Vega 2", {" launch", " transvenus", " correction", " transhalley"}},
        {"Viking 1 lander", {" landing", ""}},
        {"Spirit", {" launch", " spline", " drop", ""}},
        {"Pioneer Venus Multiprobe", {" launch", " transPlanet", " landing"}},
        {"Schiaparelli", {" landing", ""}},
        {"Huygens", {" spline", " landing", ""}},
        {"Deep Impact impactor", {" spline"}},
        {"Mariner 10", {" launch", " transvenus", " merc", " ellipses"}},
        {"Cassini", {" launch", " splineSun", " splineSaturn", " ellipses"}},
        {"BepiColombo", {" launch", " spline", " ellipses"}},
        {"Philae", {" landing", " spline 1", " spline 2", " spline 3", ""}},
        {"OSIRIS-REx", {" launch", " spline1", " around Bennu", " spline2", " landing"}},
        {"Genesis", {" launch", " pass1", " halo1", " pass2", " spline"}},
        {"ICE", {" launch", " pass", " halo", " spline1", " ellipses", " spline2", " ellipses2"}}};
    for (const auto& [name, suffixes] : cases) {
        std::vector<std::string> pieces, expected;
        for (const auto& piece : FlightsInTest::Flight(name).baseObject->orbits())
            pieces.push_back(piece->name);
        for (const std::string& suffix : suffixes)
            expected.push_back(name + suffix);
        EXPECT_EQ(pieces, expected);
    }
}

TEST(Flights, ChangeTheirPiecesOnTheRightDates) {
    const FlightsInTest sky;
    const auto piece = [](const char* name, size_t i) {
        return FlightsInTest::Flight(name).baseObject->orbits().at(i);
    };
    const double apollo = ParseDate("1969-07-16T13:32");
    EXPECT_NEAR(piece("Apollo 11", 2)->startJD, apollo + 3.189610763888889, 1e-7);
    EXPECT_NEAR(piece("Apollo 11", 2)->finishJD, apollo + 4.031711805555556, 1e-7);
    EXPECT_NEAR(piece("Apollo 11", 5)->finishJD, apollo + 5.431953587962963, 1e-7);
    EXPECT_EQ(piece("Tiangong-1", 1)->finishJD, 2457704);
    EXPECT_EQ(piece("Vostok 1", 1)->startJD, 2437401.761805556);
    EXPECT_EQ(piece("Viking 1 lander", 0)->startJD, 2442979.86875);
    EXPECT_NEAR(piece("Luna 2", 1)->finishJD, ParseDate("1959-09-13T21:02"), 1e-9);
    EXPECT_NEAR(piece("Huygens", 2)->finishJD - piece("Huygens", 2)->startJD, 0.05, 1e-8);
    // An end that the builder didn't set is that of the record.
    EXPECT_EQ(FlightsInTest::Flight("Chang'e 3").StopJD(), ParseDate("2016-08-04"));
    // The one that brings a sample home ends with its table, whatever the catalogue says.
    EXPECT_NEAR(FlightsInTest::Flight("OSIRIS-REx").StopJD(), ParseDate("2023-09-24T14:52"), 0.01);
}
