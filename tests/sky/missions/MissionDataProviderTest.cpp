#include "sky/model/missions/MissionDataProvider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "sky/model/Meteor.h"
#include "sky/model/missions/LaunchSitesProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/missions/OrbitBuilder.h"
#include "tests/sky/missions/FlightsInTest.h"
#include "tests/support/TemporaryContent.h"

using namespace Corvane;
using namespace Corvane::Sky;
using Engine::LogLevel;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

/// A catalogue of these records, read on a day of December.
struct CatalogueInTest {
    explicit CatalogueInTest(const std::string& records, int day = 1)
        : content({{"data/MissionData.json", "{\"missions\": [" + records + "]}"}}),
          runtime(InDecember(day)) {}

    static Engine::Options InDecember(int day) {
        Engine::Options options = SkyInTest::InUtc();
        options.now = Engine::DateTime(2026, 12, day, 12, 0, 0, 0, Engine::DateTimeKind::Utc);
        return options;
    }

    TemporaryContent content;
    Engine::Runtime runtime;
};

std::vector<int32_t> Keys(const MissionDataProvider& provider) {
    std::vector<int32_t> keys;
    for (const MissionData& mission : provider.AllMissions())
        keys.push_back(mission.RealID());
    return keys;
}

}  // namespace

TEST(MissionDataProvider, ReadsWhatIsIncluded) {
    const CatalogueInTest catalogue(R"(
        {"Include": 0, "IDFromCosparID": 1, "Name": "Out"}, {"IDFromCosparID": 2, "Name": "Out, too"},
        {"Include": "1", "Type": "Satellite", "NORAD ID": "25544", "Name": "Station"},
        {"Include": 1, "IDFromCosparID": 3, "Name": "Far", "ModelTag": "Probe", "Launch JD": 2443376.5,
         "objects": [{"objectID": "2-6", "startJD": 1, "endJD": 10000000}],
         "orbit": {"Type": "Far", "ParentID": 6, "Period": 5, "Latitude": 7}})");
    const MissionDataProvider provider;
    ASSERT_THAT(Keys(provider), ElementsAre(25544, 3));
    const MissionData &station = provider.AllMissions()[0], &probe = provider.AllMissions()[1];
    EXPECT_EQ(station.model, "25544");
    EXPECT_EQ(station.Icon(), "Satellites/25544");
    EXPECT_FALSE(station.OrbitData);
    EXPECT_EQ(probe.Icon(), "Missions/Probe");
    EXPECT_EQ(probe.OrbitData->Kind, OrbitKind::Far);
    EXPECT_EQ(probe.OrbitData->Period, 0);  // Elements count only with an epoch.
    EXPECT_EQ(probe.OrbitData->Latitude, 7);
    EXPECT_EQ(probe.tagLinks.at(0).endJD, ObjectLink::NoEnd);
    EXPECT_TRUE(provider.SatelliteExists(25544));
    EXPECT_FALSE(provider.SatelliteExists(25545));
}

TEST(MissionDataProvider, TheSleighFliesAroundChristmas) {
    const std::pair<int, bool> days[] = {{15, false}, {16, true}, {26, true}, {27, false}};
    for (const auto& [day, flies] : days) {
        const CatalogueInTest catalogue(
            R"({"Include": 1, "IDFromCosparID": 0, "Name": "Santa", "ModelTag": "Santa"},
               {"Include": 1, "Type": "Satellite", "NORAD ID": 5, "Name": "Without designator"})",
            day);
        const MissionDataProvider provider;
        EXPECT_THAT(provider.AllMissions(), SizeIs(flies ? 2 : 1)) << day;
        EXPECT_TRUE(provider.SatelliteExists(5));
        if (flies) {
            EXPECT_EQ(provider.AllMissions()[0].Icon(), "Santa/Santa");
            EXPECT_EQ(provider.GetIcon(Meteor()), std::nullopt) << "has the same number";
        }
    }
}

TEST(MissionDataProvider, BrokenRecordsCostOnlyThemselves) {
    const CatalogueInTest catalogue(R"(7, {"Include": 1, "IDFromCosparID": 1},
        {"Include": 1, "IDFromCosparID": 1, "Name": "Again"},
        {"Include": 1, "IDFromCosparID": "three"}, {"Include": 1, "IDFromCosparID": 4, "objects": 4},
        {"Include": 1, "IDFromCosparID": 5, "objects": [5]},
        {"Include": 1, "IDFromCosparID": 6, "orbit": [6]},
        {"Include": 1, "IDFromCosparID": 7, "orbit": {"Type": "sputnik"}},
        {"Include": 1, "IDFromCosparID": 8})");
    const Engine::Log::Capture log;
    EXPECT_THAT(Keys(MissionDataProvider()), ElementsAre(1, 8));
    EXPECT_THAT(log.Texts(LogLevel::Error), SizeIs(7));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "mission 7: unknown orbit type \"sputnik\""));
}

TEST(MissionDataProvider, BrokenFilesGiveNothing) {
    const CatalogueInTest catalogue("{");
    const Engine::Log::Capture log;
    EXPECT_TRUE(MissionDataProvider().AllMissions().empty());
    EXPECT_THAT(log.Texts(LogLevel::Error), SizeIs(1));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "MissionDataProvider.JsonDeserialize: error: "));
    // Without the file of launch sites rockets start from a usual one.
    EXPECT_EQ(LaunchSitesProvider::LonLatAlt(1).x, -80.5);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "LaunchSites Error: can't load"));
}

TEST(MissionDataProvider, KnowsWhoWentWhere) {
    const FlightsInTest sky;
    const MissionDataProvider& provider = MissionDataProvider::Instance();
    const auto names = [&](const char* body) {
        std::vector<std::string> names;
        for (const MissionData* mission : provider.GetMissionsForObject(SkyInTest::Body(body)))
            names.push_back(mission->name);
        return names;
    };
    EXPECT_THAT(names("Saturn"),
                ElementsAre("Cassini", "Huygens", "Voyager 1", "Voyager 2", "Pioneer 11"));
    EXPECT_THAT(names("Neptune"), ElementsAre("Voyager 2"));
    EXPECT_THAT(names("Titan"), ElementsAre("Huygens"));
    EXPECT_THAT(names("67P_Churyumov-Gerasimenko"), ElementsAre("Rosetta", "Philae"));
    EXPECT_THAT(names("Earth"), testing::Contains("Hubble"));
    // Nothing else leads to them, nor does the search.
    for (const MissionData& mission : provider.AllMissions())
        EXPECT_TRUE(!mission.OrbitData || !mission.tagLinks.empty()) << mission.name;
    EXPECT_EQ(provider.GetModel(FlightsInTest::Flight("Voyager 2")), "Voyager");
    EXPECT_EQ(provider.GetIcon(FlightsInTest::Flight("Voyager 2")), "Missions/Voyager");
    EXPECT_EQ(provider.GetModel(*Objects::earth()), std::nullopt);
}

TEST(LaunchSitesProvider, BrokenSitesCostOnlyThemselves) {
    const TemporaryContent content({{"data/launchsites.json", R"({"LaunchSites": [
        {"id": "x"}, 7, {"id": 1e12}, {"id": 2, "lat": "north"}, {"id": 3, "lat": 5, "lon": 6}]})"}});
    const Engine::Runtime runtime(SkyInTest::InUtc());
    const Engine::Log::Capture log;
    const LaunchSitesProvider sites;
    EXPECT_EQ(sites.GetLaunchSiteById(2), nullptr);
    ASSERT_TRUE(sites.GetLaunchSiteById(3));
    EXPECT_EQ(sites.GetLaunchSiteById(3)->lon, 6);
    EXPECT_THAT(log.Texts(LogLevel::Error), SizeIs(4));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "launchsites.json: site 3: lat: expected a number"));
}

TEST(LaunchSitesProvider, KnowsItsSites) {
    const SkyInTest sky;
    const LaunchSitesProvider& sites = LaunchSitesProvider::Instance();
    ASSERT_TRUE(sites.GetLaunchSiteById(3));
    EXPECT_EQ(sites.GetLaunchSiteById(3)->name, "Kourou");
    EXPECT_EQ(LaunchSitesProvider::LonLatAlt(3).y, 5.24);
    EXPECT_EQ(sites.GetLaunchSiteById(99), nullptr);
    EXPECT_EQ(LaunchSitesProvider::LonLatAlt(99).y, 28.5);
    EXPECT_EQ(OrbitBuilder::LaunchInclination(1), 56.1);
    EXPECT_EQ(OrbitBuilder::LaunchInclination(3), 0);
}
