/*
 * Checks how satellite categories are filled from JSON rows that hold two-line elements, and where
 * these rows come from: the packaged file, a file kept from the server, or a fresh answer.
 * LoadCategoryForced has to run first, as it makes the category that FindCategory then returns.
 * Requests and searches run over later frames against a local HTTP server, so the tests step the
 * runtime until they have ended. Throughout, bad data must never push out satellites that are
 * already there.
 */
#include "sky/model/satellites/SatellitesCollection.h"

#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Settings.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/DownloadFile.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesLoader.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"

using namespace Corvane;
using namespace Corvane::Sky;

namespace {

// The elements of the station: number 25544, launched in 1998 (98067A), valid for day 20.898 of
// 2018.
constexpr const char* Station1 =
    "1 25544U 98067A   18020.89808844  .00002078  00000-0  38550-4 0  9992";
constexpr const char* Station2 =
    "2 25544  51.6424  32.9776 0003646  28.7227  39.5332 15.54190080 95614";

// One row in the shape of the server's answer, with the fields wrapped in "doc".
Json Row(const std::string& name, const std::string& tle1, const std::string& tle2) {
    return {{"doc", {{"name", name}, {"tle1", tle1}, {"tle2", tle2}}}};
}

}  // namespace

TEST(SatellitesCollection, BadRowsCostOnlyThemselves) {
    SkyInTest sky;
    SatellitesCollection::LoadCategoryForced("Test", false, false);
    // Three rows that cannot be used, then two with the same number.
    const Json answer{{"rows",
                       {7, Row("Nonsense", "1 ", "2 x"), Row("No lines", "", ""),
                        Row("ISS", Station1, Station2), Row("ISS again", Station1, Station2)}}};
    const Engine::Log::Capture log;
    // One usable row is enough for success.
    EXPECT_TRUE(SatellitesCollection::LoadCategoryFromJSON("Test", answer));
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    const auto& satellites = SatellitesCollection::FindCategory("Test")->satellites;
    ASSERT_EQ(satellites.size(), 1u);
    EXPECT_EQ(satellites[0]->id, 25544);
    // The same number makes no second satellite; the later row gives the name.
    EXPECT_EQ(satellites[0]->name, "ISS again");
    EXPECT_EQ(satellites[0]->LaunchDate, "1998");
    EXPECT_EQ(satellites[0]->objString, "6-25544");
    // 400 km above the ground.
    EXPECT_NEAR(satellites[0]->GetPosition(2458139.5, {}).magnitude() * 6371, 6371 + 405, 25);
    // No rows, an empty list and a list without a usable row are all refused, and the satellites
    // loaded before stay.
    for (const Json& bad : {Json::object(), Json{{"rows", Json::array()}}, Json{{"rows", {7}}}})
        EXPECT_FALSE(SatellitesCollection::LoadCategoryFromJSON("Test", bad)) << bad;
    EXPECT_EQ(satellites.size(), 1u);
}

TEST(SatellitesCollection, ComesWithSatellites) {
    SkyInTest sky;
    SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
    const auto& satellites = SatellitesCollection::FindCategory("KLV2_v8")->satellites;
    EXPECT_EQ(satellites.size(), 34u);
    for (SatelliteSolarObject* satellite : satellites) {
        const double distance = satellite->GetPosition(2461010.5, {}).magnitude();
        // The range runs from about 320 km above the ground to 40 Earth radii. A position in
        // kilometres or from broken elements would fall outside.
        EXPECT_TRUE(distance > 1.05 && distance < 40) << satellite->name << " " << distance;
    }
    const auto himawari = std::find_if(satellites.begin(), satellites.end(),
                                       [](const auto* s) { return s->id == 40267; });
    // Stops the test here, as the iterator is dereferenced below.
    ASSERT_NE(himawari, satellites.end());
    SkyStandIn observer;
    // A geostationary satellite keeps its longitude, so two dates more than four years apart and
    // at different hours must agree.
    for (const double jd : {2461400.2, 2463000.9}) {
        const auto longitude = (*himawari)->GetValueForKey("LON", jd, *Objects::sun(), observer);
        EXPECT_TRUE(longitude->starts_with("140°")) << *longitude;
    }
}

TEST(SatellitesCollection, ADamagedFileGivesWayToThePackagedOne) {
    // A login page in place of the data, an empty file, and valid JSON without a single row.
    for (const char* damaged : {"<html>Log in</html>", "", R"({"rows":[]})"}) {
        SkyInTest sky;
        // The damaged file has to be in place before the category is loaded.
        Engine::Files::WriteAtomically(SatellitesCollection::GetCategoryPath("KLV2_v8"), damaged);
        SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
        EXPECT_EQ(SatellitesCollection::FindCategory("KLV2_v8")->satellites.size(), 34u) << damaged;
    }
}

TEST(SatellitesCollection, OnlyAServersFileIsPreferredToThePackagedOne) {
    const std::string kept = Json{{"rows", {Row("ISS", Station1, Station2)}}}.dump();
    // The kept file has one satellite and the packaged one 34, so the count tells which was read.
    // A saved etag marks the file as the server's; with an empty one the packaged file wins.
    for (const bool isServers : {false, true}) {
        SkyInTest sky;
        const std::string path = SatellitesCollection::GetCategoryPath("KLV2_v8");
        Engine::Files::WriteAtomically(path, kept);
        Corvane::Network::DownloadFile::SaveEtagToFile(path, isServers ? "\"1\"" : "");
        SatellitesCollection::LoadCategoryForced("KLV2_v8", false, false);
        EXPECT_EQ(SatellitesCollection::FindCategory("KLV2_v8")->satellites.size(),
                  isServers ? 1u : 34u);
    }
}

TEST(SatellitesCollection, TakesNewerSetsFromTheServer) {
    SkyInTest sky;
    HttpTestServer server;
    Engine::Settings::Set("SatellitesCouchServerURL", server.Url(""));
    // The slash in the category's name is deliberate: it must not break the request or the reload.
    server.Serve("/-/categories/Near/By/satellites",
                 Json{{"rows", {Row("ISS", Station1, Station2)}}}.dump());
    int refreshes = 0;
    const auto heard = SatellitesCollection::RefreshNeeded().Add([&](std::string) { ++refreshes; });
    // The second answer is "not modified".
    for (int request = 0; request < 2; ++request) {
        SatellitesCollection::LoadCategoryForced("Near/By", false, false);
        // Cleared after the load, so that only refreshes caused by the request are counted.
        refreshes = 0;
        SatellitesCollection::SendCategoryRequest("Near/By");
        EXPECT_TRUE(StepUntil([] { return !SatellitesCollection::IsRequestRunning("Near/By"); }));
        // Unchanged data must not make listeners refresh.
        EXPECT_EQ(refreshes, request == 0 ? 1 : 0);
        EXPECT_EQ(SatellitesCollection::FindCategory("Near/By")->satellites.size(), 1u);
    }
    // An empty list and a page that is not JSON must replace neither the satellites in memory nor,
    // as the reload shows, the data kept for the next start.
    for (const char* answer : {R"({"total_rows":0,"rows":[]})", "<html>Log in</html>"}) {
        server.Serve("/-/categories/Near/By/satellites", answer);
        SatellitesCollection::SendCategoryRequest("Near/By");
        EXPECT_TRUE(StepUntil([] { return !SatellitesCollection::IsRequestRunning("Near/By"); }));
        EXPECT_EQ(SatellitesCollection::FindCategory("Near/By")->satellites.size(), 1u) << answer;
        SatellitesCollection::LoadCategoryForced("Near/By", false, false);
        EXPECT_EQ(SatellitesCollection::FindCategory("Near/By")->satellites.size(), 1u) << answer;
    }
}

TEST(SatellitesCollection, SearchEndsWithAShortPage) {
    SkyInTest sky;
    HttpTestServer server;
    Engine::Settings::Set("SatellitesSearchServerURL", server.Url(""));
    Corvane::Dispatcher::Instance()->Ensure();
    const auto find = [&](const std::string& answer) {
        server.Serve("/-/search", answer);
        // Empty until the callback has run, which tells "no answer yet" from "nothing found".
        std::optional<size_t> found;
        Corvane::Dispatcher::Add(SatellitesCollection::FindMore(
            "iss", [&](const auto& satellites) { found = satellites.size(); }));
        EXPECT_TRUE(StepUntil([&] { return found.has_value(); }));
        EXPECT_FALSE(SatellitesCollection::IsSearching());
        // 99 is a count that no search here expects, so a missing answer fails the comparison as
        // well.
        return found.value_or(99);
    };
    // A full page has 25 rows. Only one of these is usable, so the end of the search must be
    // judged by the rows received and not by the satellites made from them.
    Json rows = Json::array({Row("ISS", Station1, Station2)});
    while (rows.size() < 25)
        rows.push_back(7);
    EXPECT_EQ(find(Json{{"rows", rows}}.dump()), 1u);
    EXPECT_FALSE(SatellitesCollection::IsSearchEnded());
    // 24 rows are a short page, so nothing can follow.
    rows.erase(24);
    EXPECT_EQ(find(Json{{"rows", rows}}.dump()), 1u);
    EXPECT_TRUE(SatellitesCollection::IsSearchEnded());
    // The second request skips all 25 rows of the first page, including the unusable ones.
    EXPECT_NE(server.Requests().back().query.find("skip=25"), std::string::npos);

    const Engine::Log::Capture log;
    // The callback is called even for a broken answer, with an empty list, so the caller is not
    // left waiting.
    EXPECT_EQ(find("no JSON"), 0u);
}

TEST(SatellitesLoader, AsksForAllNamesThatBeginWithTheText) {
    const Engine::Runtime runtime;
    const std::string url = Sky::Network::SatellitesLoader::SearchUrl("a\"b&c", 25, 50);
    // The text is put in capitals, quoted as JSON and percent-encoded. The end key is the same
    // text with its last letter raised by one, C to D, so the range covers the names that start
    // with the text.
    EXPECT_NE(url.find("start_key=%22A%5C%22B%26C%22&end_key=%22A%5C%22B%26D%22&"),
              std::string::npos)
        << url;
    EXPECT_TRUE(url.ends_with("&limit=25&skip=50"));
}
