#include "sky/model/satellites/SatellitesCollection.h"

#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesLoader.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane;
using namespace Corvane::Sky;

namespace {

constexpr const char* Station1 =
    "1 25544U 98067A   18020.89808844  .00002078  00000-0  38550-4 0  9992";
constexpr const char* Station2 =
    "2 25544  51.6424  32.9776 0003646  28.7227  39.5332 15.54190080 95614";

Json Row(const std::string& name, const std::string& tle1, const std::string& tle2) {
    return {{"doc", {{"name", name}, {"tle1", tle1}, {"tle2", tle2}}}};
}

}  // namespace

TEST(SatellitesCollection, BadRowsCostOnlyThemselves) {
    SkyInTest sky;
    SatellitesCollection::LoadCategoryForced("Test", false, false);
    const Json answer{{"rows",
                       {7, Row("Nonsense", "1 ", "2 x"), Row("No lines", "", ""),
                        Row("ISS", Station1, Station2), Row("ISS again", Station1, Station2)}}};
    const Engine::Log::Capture log;
    EXPECT_TRUE(SatellitesCollection::LoadCategoryFromJSON("Test", answer));
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    const auto& satellites = SatellitesCollection::FindCategory("Test")->satellites;
    ASSERT_EQ(satellites.size(), 1u);
    EXPECT_EQ(satellites[0]->id, 25544);
    EXPECT_EQ(satellites[0]->name, "ISS again");
    EXPECT_EQ(satellites[0]->LaunchDate, "1998");
    EXPECT_EQ(satellites[0]->objString, "6-25544");
    // 400 km above the ground.
    EXPECT_NEAR(satellites[0]->GetPosition(2458139.5, {}).magnitude() * 6371, 6371 + 405, 25);
    EXPECT_FALSE(SatellitesCollection::LoadCategoryFromJSON("Test", Json::object()));
}

TEST(SatellitesCollection, ComesWithSatellites) {
    SkyInTest sky;
    SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
    const auto& satellites = SatellitesCollection::FindCategory("KLV2_v8")->satellites;
    EXPECT_EQ(satellites.size(), 34u);
    for (SatelliteSolarObject* satellite : satellites) {
        const double distance = satellite->GetPosition(2461010.5, {}).magnitude();
        EXPECT_TRUE(distance > 1.05 && distance < 40) << satellite->name << " " << distance;
    }
}

TEST(SatellitesLoader, AsksForAllNamesThatBeginWithTheText) {
    const Engine::Runtime runtime;
    const std::string url = Sky::Network::SatellitesLoader::SearchUrl("a\"b&c", 25, 50);
    EXPECT_NE(url.find("start_key=%22A%5C%22B%26C%22&end_key=%22A%5C%22B%26D%22&"),
              std::string::npos)
        << url;
    EXPECT_TRUE(url.ends_with("&limit=25&skip=50"));
}
