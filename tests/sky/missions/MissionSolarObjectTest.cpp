#include "sky/model/missions/MissionSolarObject.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/DateText.h"
#include "engine/core/Log.h"
#include "foundation/device/LaterServices.h"
#include "sky/missions/SimpleOrbitBuilders.h"
#include "sky/missions/builders/HayabusaOrbitBuilder.h"
#include "sky/missions/builders/OsirisOrbitBuilder.h"
#include "sky/missions/builders/RosettaOrbitBuilder.h"
#include "sky/model/SolarConstructor.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/database/Rows.h"
#include "tests/sky/missions/FlightsInTest.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;
using testing::ElementsAre;

namespace {

constexpr double Launch = 2451545, Km = Astronomy::AstroConstants::EarthRadiusKM;

/// A record that no shipped craft has.
MissionData Made(OrbitKind kind, int32_t parent) {
    MissionData mission;
    mission.id = 42;
    mission.name = "Made";
    mission.launchSiteID = 2;
    mission.launchJD = Launch;
    mission.stopJD = Launch + 1000;
    OrbitData& orbit = mission.OrbitData.emplace();
    orbit.Kind = kind;
    orbit.ParentID = parent;
    orbit.Epoch = Launch;
    orbit.Period = 0.5;
    orbit.SemiMajorAxis = 26560 / Astronomy::AstroConstants::KmPerAu;
    return mission;
}

}  // namespace

TEST(MissionSolarObject, FliesKindsThatNoShippedCraftHas) {
    const SkyInTest sky;
    {
        MissionData mission = Made(OrbitKind::Geocentric, 3);
        const auto round = MissionSolarObject::CreateFromMissionData(mission);
        EXPECT_EQ(round->baseObject->orbits()[2]->startJD, Launch + 1.007);
        mission.OrbitData->Eccentricity = 0.3;
        const auto flat = MissionSolarObject::CreateFromMissionData(mission);
        const SolarOrbit& orbit = *flat->baseObject->orbits()[2];
        EXPECT_GE(orbit.startJD, Launch + 0.007);
        EXPECT_LT(orbit.startJD, Launch + 0.507);
        // It begins at the nearest point: (1 − e) a.
        EXPECT_NEAR(orbit.bodyMath->GetPosition(orbit.startJD).magnitude() * Km, 0.7 * 26560, 20);
        EXPECT_EQ(flat->StopJD(), Launch + 1000);
    }
    {
        MissionData mission = Made(OrbitKind::Orbiting, 4);
        const auto craft = MissionSolarObject::CreateFromMissionData(mission);
        EXPECT_NEAR(craft->baseObject->GetEclipticPosition(Launch).magnitude() * Km, 26560, 1);
        EXPECT_EQ(craft->LaunchJD(), Launch);
    }
    for (const OrbitKind kind : {OrbitKind::Stationary, OrbitKind::Passing}) {
        MissionData mission = Made(kind, 31);
        mission.OrbitData->Orbit = 3;
        const auto craft = MissionSolarObject::CreateFromMissionData(mission);
        const bool stands = kind == OrbitKind::Stationary;
        EXPECT_EQ(craft->IsStationaryMission(), stands);
        EXPECT_NEAR(craft->baseObject->GetEclipticPosition(Launch).magnitude() * Km,
                    (stands ? 1.01 : 3) * 1737.4, 2);
    }
    {
        MissionData mission = Made(static_cast<OrbitKind>(99), 0);
        const Engine::Log::Capture log;
        const auto craft = MissionSolarObject::CreateFromMissionData(mission);
        EXPECT_THAT(log.Texts(Engine::LogLevel::Error), ElementsAre("No orbit builder for Made"));
        EXPECT_EQ(craft->baseObject->Parent(Launch), Objects::sun()->baseObject.get());
    }
}

TEST(MissionSolarObject, ComesOutOfDatabaseRows) {
    const SkyInTest sky;
    SolarObject& mars = SkyInTest::Body("Mars");
    LandingMissionObject landing;
    landing.name = "Lander";
    landing.latitude = 20;
    landing.launchTime = Launch;
    const auto lander = MissionSolarObject::Create(landing, mars);
    ASSERT_EQ(lander->baseObject->orbits().size(), 3u);
    EXPECT_NEAR(lander->baseObject->GetEclipticPosition(Launch + 10).magnitude() * Km,
                3389.5 * 1.01, 5);

    OrbitMissionObject orbiting;
    orbiting.name = "Orbiter";
    orbiting.semiMajorAxis = 1e-4;
    orbiting.period = 1;
    orbiting.launchTime = orbiting.epoch = Launch;
    const auto orbiter = MissionSolarObject::Create(orbiting, mars);
    EXPECT_NEAR(orbiter->baseObject->GetEclipticPosition(Launch + 10).magnitude() * Km, 14960, 1);
    EXPECT_EQ(orbiter->LaunchJD(), Launch);

    PassingMissionObject passing;
    passing.name = "Passer";
    passing.orbit = 5;
    passing.launchTime = Launch;
    EXPECT_NEAR(MissionSolarObject::Create(passing, mars)
                        ->baseObject->GetEclipticPosition(Launch + 10)
                        .magnitude() *
                    Km,
                3389.5 * 5, 10);
}

TEST(MissionSolarObject, TellsItsFigures) {
    const FlightsInTest sky;
    LaterServices::Current().Localize = [](const std::string& key, const std::string&) {
        return key == "MASS_TAG_VALUE_196905903" ? "15 t" : key;
    };
    SkyStandIn observer;
    MissionSolarObject& apollo = FlightsInTest::Flight("Apollo 11");
    const double landed = Astronomy::ParseDate("1969-07-21T12:00");
    const auto figure = [&](const char* key, double jd) {
        return apollo.GetValueForKey(key, jd, *Objects::sun(), observer);
    };
    EXPECT_EQ(figure("MASS", landed), "15 t");
    EXPECT_EQ(figure("LAT", landed), "0° 40' 26\"N");
    EXPECT_EQ(figure("LON", landed), "23° 28' 22\"E");
    EXPECT_EQ(figure("LAT", landed - 2), std::nullopt);
    EXPECT_EQ(figure("RA", landed), std::nullopt);
    const std::optional<std::string> onTheGround = figure("ELEV", landed);
    EXPECT_THAT(onTheGround.value_or(""), testing::StartsWith("0 "));
    for (const char* name : {"Apollo 11", "Vostok 1", "Columbia", "Genesis", "OSIRIS-REx"}) {
        MissionSolarObject& craft = FlightsInTest::Flight(name);
        EXPECT_EQ(craft.GetValueForKey("ELEV", craft.StopJD(), *Objects::sun(), observer),
                  onTheGround)
            << name;
    }
    EXPECT_EQ(apollo.GetFiguresKind(), "mission");
    EXPECT_EQ(FlightsInTest::Flight("Santa").Comment(), "MISSION_TYPE_TAG_VALUE_Santa");
    EXPECT_FALSE(FlightsInTest::Flight("NEAR Shoemaker").StationaryOrbit == nullptr);
}

TEST(MissionSolarObject, FollowsACometWhoseElementsChange) {
    const FlightsInTest sky;
    SolarObject& comet = SkyInTest::Body("67P_Churyumov-Gerasimenko");
    MissionSolarObject& philae = FlightsInTest::Flight("Philae");
    const std::weak_ptr<SolarOrbit> old = philae.baseObject->orbits().back();
    const double launch = philae.LaunchJD(), jd = Astronomy::ParseDate("2015-08-13");

    EllipticalObject row = *ObjectsDB::GetElliptical(comet.id);
    row.meanAnomaly += 20;
    comet.baseObject->ChangeBody(SolarConstructor::CreateBodyMathFromElliptical(row));

    EXPECT_TRUE(old.expired());
    EXPECT_EQ(philae.StationaryOrbit, philae.baseObject->orbits().back().get());
    EXPECT_EQ(philae.LaunchJD(), launch);
    // It moved with the comet.
    EXPECT_LT(Vector3D::Distance(philae.baseObject->GetHeliocentricEclipticPosition(jd, false),
                                 comet.baseObject->GetHeliocentricEclipticPosition(jd, false)) *
                  Km,
              3);
}

TEST(OrbitBuilders, TheUnusedWayToTheSunPointStillLeadsThere) {
    const FlightsInTest sky;
    MissionData mission = Made(OrbitKind::Lagrange, 0);
    mission.name = "SOHO";
    mission.launchJD = Astronomy::ParseDate("1995-12-02T08:08");
    const auto pieces =
        SohoOrbitBuilder().CreateOrbits(FlightsInTest::Flight("SOHO"), mission, nullptr);
    ASSERT_EQ(pieces.size(), 3u);
    const double joinJD = pieces[2]->startJD;
    EXPECT_LT(Vector3D::Distance(pieces[1]->bodyMath->GetPosition(joinJD),
                                 pieces[2]->bodyMath->GetPosition(joinJD)),
              1e-6);
}

TEST(OrbitBuilders, ReadHeightsOffTheirTables) {
    const std::vector<Vector3D> orbits{{10, 100, 0.9}, {20, 50, 0}, {30, 20, 0.5}};
    const std::vector<Flights::DatedHeight> heights{{10, 8}, {20, 4}};
    const std::vector<Flights::DatedHeight> touch{{10, 2.5}, {20, 0.3}, {30, 2.3}};
    EXPECT_EQ(RosettaOrbitBuilder::GetValue(5, orbits).y, 100);
    EXPECT_NEAR(RosettaOrbitBuilder::GetValue(15, orbits).y, 75, 1e-12);
    EXPECT_EQ(RosettaOrbitBuilder::GetValue(20, orbits).y, 50);
    EXPECT_EQ(RosettaOrbitBuilder::GetValue(30, orbits).z, 0.5);
    EXPECT_EQ(HayabusaOrbitBuilder::GetValue(9, heights), 8);
    EXPECT_NEAR(HayabusaOrbitBuilder::GetValue(15, heights), 6, 1e-12);
    EXPECT_NEAR(HayabusaOrbitBuilder::GetValue(12.5, heights), 8 - 4 * 0.146447, 1e-5);
    // Slower near the ground: sin 45° of the way
    EXPECT_NEAR(OsirisOrbitBuilder::GetValue(15, touch), 2.5 - 2.2 * 0.292893, 1e-5);
    EXPECT_NEAR(OsirisOrbitBuilder::GetValue(25, touch), 0.3 + 2 * 0.707107, 1e-5);
}

TEST(MissionSolarObject, IsLeftOutWithoutTheBodiesThatItFliesTo) {
    const SkyInTest sky;
    Objects& objects = Objects::Instance();
    const auto fill = [&] {
        const Engine::Log::Capture log;
        objects.FillMissionsFromProvider(MissionDataProvider::Instance());
        return log.Texts(Engine::LogLevel::Error).size();
    };
    SkyInTest::Body("Vesta").name = "4 Vesta";
    EXPECT_EQ(fill(), 0u);
    EXPECT_TRUE(objects.MissionByName("Dawn")) << "names may change";

    std::erase_if(objects.solarObjects, [](const SolarObject* body) {
        return body != Objects::sun() && body != Objects::earth() && body != Objects::moon();
    });
    EXPECT_GT(fill(), 30u);
    EXPECT_FALSE(objects.MissionByName("Dawn"));
    EXPECT_TRUE(objects.MissionByName("Sputnik 1"));
}
