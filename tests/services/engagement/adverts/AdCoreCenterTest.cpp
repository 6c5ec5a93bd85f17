/*
 * Takes adverts from the test server through the center to an alert on the screen, and follows
 * what is reported about them to the analytics and back to the server. The fixture loads a small
 * scene for the alerts, and Start returns once the advert for "search" has arrived. The tests
 * without the fixture check the parser, the digests of the queries and the translations of the
 * served adverts.
 */
#include "services/engagement/adverts/AdCoreCenter.h"

#include <gmock/gmock.h>

#include "engine/assets/Scenes.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "foundation/texts/StringExtensions.h"
#include "services/engagement/OpenURLManager.h"
#include "services/engagement/adverts/AdParser.h"
#include "services/engagement/adverts/CorvaneInterfaceProvider.h"
#include "services/engagement/adverts/QueryDetails.h"
#include "services/online/StatesProvider.h"
#include "tests/services/ServiceTest.h"
#include "tests/support/ContentFolder.h"
#include "ui/toolkit/alerts/AlertManager.h"

using namespace Corvane::Service;
using namespace Corvane::Service::AdCore;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// The alert manager finds its parent by the path "/Interface", so that node can't be renamed
// alone.
constexpr const char* Scene = R"({ "nodes": [
    { "name": "Interface", "components": [
        { "class": "Corvane.Interface.Control", "Anchor": ["BOTH_SIDE", "BOTH_SIDE"] } ] },
    { "name": "Alerts", "components": [
        { "class": "Corvane.Interface.AlertManager", "_parentTransform": "/Interface",
          "_okTemplate": "Templates/Interface/Alerts/Ok",
          "_okCancelTemplate": "Templates/Interface/Alerts/OkCancel" } ] } ] })";

class Adverts : public ServiceTest {
protected:
    Adverts() {
        content_.Write("scenes/Test.json", Scene);
        // Content stays where it is; data, cache and config move below the test's own folder.
        Engine::Application::SetFolders({.content = Engine::Application::DataPath(),
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        // The settings are shared by the whole process, so the destructor empties the key again
        // for the tests that follow.
        Engine::Settings::Set("EventAnalyticsKey", "KEY");
        Engine::Scenes::Load("Test");
        runtime_->Step();
        alerts_ = Engine::Node::FindFirst<Corvane::Interface::AlertManager>();
        states_->GetAdUnitIds = [] { return std::vector<std::string>{"menu", "search"}; };
    }
    ~Adverts() override { Engine::Settings::Set("EventAnalyticsKey", ""); }

    std::unique_ptr<AdCoreCenter> Start() {
        auto center = std::make_unique<AdCoreCenter>(
            states_, std::make_unique<CorvaneInterfaceProvider>(*alerts_));
        // Waits for the advert to be read, not for one that can be shown: an advert without
        // buttons ends the wait too.
        EXPECT_TRUE(StepUntil([&] { return center->Ad("search") != nullptr; }));
        // Forgets the calls of the start, so that tests count only those made by showing.
        device_->TakeCalls();
        return center;
    }
    /// What the server was told, such as "open calendar-search".
    std::vector<std::string> Impressions() {
        std::vector<std::string> told;
        for (const auto& request : server_.Server().Requests()) {
            // Parsed without exceptions: a body that isn't JSON, such as an empty one, gives a
            // value that is no object and is passed over.
            const Json question = Json::parse(request.body, nullptr, false);
            // "channel" is the question for the adverts themselves and reports nothing.
            if (question.is_object() && question.at("operationName") != "channel")
                told.push_back(question.at("variables").value("actionId", "start") + " " +
                               question.at("variables").at("adId").get<std::string>());
        }
        return told;
    }

    ContentFolder content_{"scenes"};
    Engine::Ref<Corvane::Interface::AlertManager> alerts_;
    std::shared_ptr<StatesProvider> states_ = std::make_shared<StatesProvider>();
};

/// As the server sends it, with so many buttons.
Json TextAdvert(const std::string& expires, int actions) {
    Json advert = Json::parse(R"({"__typename": "TextAd", "id": "1", "campaignId": "c",
        "adId": "a", "title": "T", "text": "t", "actions": []})");
    advert["expiresAt"] = expires;
    // The ids count from "0", so two actions get "0" and "1".
    for (int i = 0; i < actions; ++i)
        advert["actions"].push_back({{"id", std::to_string(i)}, {"title", "Go"}});
    return advert;
}

constexpr const char *Later = "2099-01-01T00:00:00Z", *Past = "2020-01-01T00:00:00Z";

}  // namespace

TEST_F(Adverts, AreShownAndReported) {
    std::string opened;
    const auto links =
        Corvane::OpenURLManager::Instance()->OpenedByURL([&](const std::string& url) {
            // Appended rather than assigned, so a link opened twice would show.
            opened += url;
            return true;
        });
    const auto center = Start();
    EXPECT_FALSE(center->TryToShowAd("menu")) << "a place without an advert";
    // The button with the link has to be last, because opened is never emptied and the first two
    // rounds expect it to be empty.
    const std::pair<const char*, const char*> answers[] = {
        {"ButtonBack", ""}, {"ButtonCancel", ""}, {"ButtonOk", "kelvara2://openCalendar/"}};
    for (const auto& [button, link] : answers) {
        ASSERT_TRUE(center->TryToShowAd("search"));
        // The refused attempt must not be reported either: the list below has just one start for
        // each round.
        EXPECT_FALSE(center->TryToShowAd("search")) << "one is open";
        EXPECT_EQ(alerts_->OkCancel()->Title(), "When is the next eclipse?");
        alerts_->OkCancel()->CloseAction(button);
        runtime_->Step();
        EXPECT_EQ(opened, link) << button;
    }
    // The action is a piece of JSON with its own comma, such as "Action": "back", and is empty for
    // a start, which has none.
    const auto event = [](const std::string& name, const std::string& action) {
        return "AnalyticsSdk.Event(AdCore" + name + "Impression, {" + action +
               R"("Ad": "next-eclipse", "Campaign": "calendar", "UnitId": "search"}))";
    };
    const std::string start = event("Start", "");
    EXPECT_THAT(device_->TakeCalls(), ElementsAre(start, event("Finish", R"("Action": "back", )"),
                                                  start, event("Finish", R"("Action": "no", )"),
                                                  start, event("Finish", R"("Action": "open", )")));
    // Three adverts with a start and a finish each make six reports. They are compared without
    // their order, since separate requests may arrive in another one; the device's calls above
    // must keep theirs.
    EXPECT_TRUE(StepUntil([&] { return Impressions().size() == 6; }));
    const std::string ad = " calendar-search";
    EXPECT_THAT(Impressions(), UnorderedElementsAre("start" + ad, "start" + ad, "start" + ad,
                                                    "back" + ad, "no" + ad, "open" + ad));
}

TEST_F(Adverts, ThatCannotBeShownAreNotCounted) {
    // Differs from the advert that is shown only by its type and the picture's address, so its
    // button can't be the reason for refusing it.
    Json picture = TextAdvert(Later, 1);
    picture["__typename"] = "ImageAd";
    picture["imageUrl"] = "https://example.org/1.png";
    struct Case {
        const char* name;
        Json menu, search;
        bool isShown;
    };
    // An outdated advert in the menu holds back the good one for "search" as well. The case that
    // is shown stands last, because nobody closes its alert and the others expect none to be open.
    const Case cases[] = {{"no button", nullptr, TextAdvert(Later, 0), false},
                          {"three buttons", nullptr, TextAdvert(Later, 3), false},
                          {"a picture", nullptr, picture, false},
                          {"another one is old", TextAdvert(Past, 1), TextAdvert(Later, 1), false},
                          {"one button", nullptr, TextAdvert(Later, 1), true}};
    for (const Case& c : cases) {
        // The outer braces make an array of two objects, one for each place.
        const Json units = {{{"id", "menu"}, {"ad", c.menu}}, {{"id", "search"}, {"ad", c.search}}};
        // The units are copied, as the handler stays with the server after this round's list is
        // gone.
        server_.Server().Handle("", "/graphql", [units](const auto&) {
            return HttpTestServer::Response{
                .body = Json{{"data", {{"channel", {{"adUnits", units}}}}}}.dump()};
        });
        const auto center = Start();
        // Counted before the attempt, so that a higher number proves that the outdated advert made
        // the center ask again.
        const int asked = Requests("/graphql");
        EXPECT_EQ(center->TryToShowAd("search"), c.isShown) << c.name;
        EXPECT_EQ(alerts_->IsAlertOpened(), c.isShown) << c.name;
        // The one call is the report of the start; a refused advert leaves no trace.
        EXPECT_EQ(device_->TakeCalls().size(), c.isShown ? 1 : 0) << c.name;
        if (!c.menu.is_null()) {
            EXPECT_TRUE(StepUntil([&] { return Requests("/graphql") > asked; })) << "for new ones";
        }
    }
}

TEST_F(Adverts, AreNotAskedForWithoutAServer) {
    Engine::Settings::Set("ServerURL", "");
    AdCoreCenter center(states_, std::make_unique<CorvaneInterfaceProvider>(*alerts_));
    // There is no event to wait for when nothing should happen, so a few steps give a request the
    // chance to show up.
    for (int i = 0; i < 5; ++i)
        runtime_->Step();
    EXPECT_FALSE(center.TryToShowAd("search"));
    EXPECT_EQ(Requests("/"), 0);
}

TEST(AdParser, LeavesOutWhatItCannotRead) {
    struct Case {
        const char *member, *value, *problem;
    };
    // A megabyte of text, 1 << 20 = 1048576 letters. It needs a name of its own because the case
    // below keeps only a pointer to it.
    const std::string endless = '"' + std::string(1 << 20, 'x') + '"';
    // Each case spoils one member of a good advert with a value written as JSON. A missing text,
    // an empty one and a number in its place are all reported as null.
    const Case cases[] = {{"__typename", "\"SoundAd\"", "Unsupported type of ad"},
                          {"id", "7", "Id is null"},
                          {"campaignId", "\"\"", "CampaignId is null"},
                          {"adId", "null", "AdId is null"},
                          {"expiresAt", "\"soon\"", "ExpiresAt is no date: soon"},
                          {"actions", "{}", "Actions is null"},
                          {"actions", "[{\"id\": \"1\"}]", "Title is null"},
                          {"text", "null", "Text is null"},
                          {"title", endless.c_str(), "title is too long"}};
    for (const Case& c : cases) {
        Json broken = TextAdvert(Later, 1);
        broken[c.member] = Json::parse(c.value);
        // The broken advert stands between a good one and an empty place, so the parser has to go
        // on after the error.
        const Json channel = {{"adUnits",
                               {{{"id", "a"}, {"ad", TextAdvert(Later, 1)}},
                                {{"id", "b"}, {"ad", broken}},
                                {{"id", "c"}, {"ad", nullptr}}}}};
        const Engine::Log::Capture log;
        const auto units = AdParser::ParseAdUnits(channel);
        ASSERT_TRUE(units);
        // A place whose advert can't be read is left out altogether, while one with a null advert
        // stays without it: "a" and "c" make two.
        EXPECT_TRUE(units->size() == 2 && units->at("a").Ad && !units->at("c").Ad) << c.problem;
        EXPECT_TRUE(
            log.Has(Engine::LogLevel::Error, std::string("Can't parse FillAdUnits: ") + c.problem))
            << c.problem;
    }
    // No list at all gives no result, which differs from an empty one.
    EXPECT_FALSE(AdParser::ParseAdUnits({{"adUnits", nullptr}}));
}

// The server knows them by these.
TEST(AdQueries, HaveTheirDigests) {
    // The hash covers the text byte by byte, so even one more blank in a query changes its digest.
    const std::pair<const char*, const char*> queries[] = {
        {QueryDetails::ChannelDetails,
         "4846338743a9e07f87d01dfee7a6cc5c3b0d60ae855db688bc8b7c79560a00c1"},
        {QueryDetails::StartAdImpressionDetails,
         "16c5761a381e7d50ba29c3f79d0e58f9b4b57a4b444661796c54f1b6653848be"},
        {QueryDetails::FinishAdImpressionDetails,
         "ed44ffd861e3a51265688fb9de38923c7ed22f45a6693bf0470e5db7d475424e"}};
    for (const auto& [text, digest] : queries)
        EXPECT_EQ(StringExtensions::Sha256Hash(text), digest) << text;
}

TEST(ServedAdverts, SpeakEveryLanguage) {
    // Must be a copy: the parsed file is a temporary, and actions below refers into this value.
    const Json search =
        Json::parse(Engine::Files::Read("content/online/adverts.json")).at("search");
    const Json& actions = search.at("actions");
    // Each of these four texts is an object with one key per language, spelled the way
    // FormatLanguage spells it.
    for (const Json* texts : {&search.at("title"), &search.at("text"), &actions[0].at("title"),
                              &actions[1].at("title")})
        for (const std::string& language : Corvane::Localization::SupportedLanguages())
            EXPECT_TRUE(texts->contains(Corvane::Localization::FormatLanguage(language)))
                << language << " in " << *texts;
}
