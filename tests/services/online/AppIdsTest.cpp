/*
 * Checks how links, names and menu positions lead to catalogue entries, and which address is
 * opened for a program that is absent. The fixture writes a catalogue into the cache folder and
 * sets the market's address and hosts before a test body runs, so lookups work on known entries.
 * Links go through AppIds, the menu through OurApps and opening through Market, whose effect is
 * read back from the calls the test device recorded. The last test lets a server's answer compete
 * with the kept catalogue.
 */
#include "services/online/AppIds.h"

#include "engine/runtime/Files.h"
#include "services/online/Market.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Service::Apps;

namespace {

constexpr const char* Catalogue = R"({"apps": [
    {"bundle_id": "com.corvane.kelvara2", "name": "Kelvara2", "platform": "android",
     "scheme": "kelvara2", "market_id": "com.corvane.kelvara2", "icon_name": "k"},
    {"bundle_id": "com.corvane.kelvara2free", "name": "Kelvara2Free", "platform": "android",
     "scheme": "kelvara2free", "base_scheme": "kelvara2", "market_id": "com.corvane.kelvara2free",
     "icon_name": "k"},
    {"bundle_id": "x", "name": "Odd", "platform": "toaster"},
    {"bundle_id": "com.corvane.tessarin2", "name": "Tessarin2", "platform": "android",
     "scheme": "tessarin2", "market_id": "com.corvane.tessarin2", "icon_name": "t"}]})";

class Programs : public ServiceTest {
protected:
    Programs() {
        Engine::Files::WriteAtomically(folder_ / "cache/apps", Catalogue);
        Engine::Settings::Set("ServerURL", "");
        Engine::Settings::Set("MarketDetailsURL", "https://market.example/apps?id=");
        Engine::Settings::Set("MarketHosts", "market.example, store.example");
    }
};

}  // namespace

TEST_F(Programs, LinksLeadToWhatIsInstalledOrToItsPageInTheMarket) {
    struct Case {
        const char *url, *app, *updated;
        bool isMarketLink;
    };
    const Case cases[] = {
        {"self://select/self=1", "Kelvara2", "kelvara2://select/self=1", false},
        {"kelvara2://news/", "Kelvara2", "kelvara2://news/", false},
        {"tessarin2://a", "Tessarin2", "https://market.example/apps?id=com.corvane.tessarin2",
         true},
        {"https://market.example/?id=com.corvane.kelvara2free", "Kelvara2Free",
         "https://market.example/?id=com.corvane.kelvara2free", true},
        {"https://other.example/", "", "https://other.example/", false},
        {"nothing", "", "nothing", false},
        {"", "", "", false},
    };
    for (const Case& c : cases) {
        const AppIds::Analysis found = AppIds::AnalyzeURL(c.url);
        EXPECT_EQ(found.app ? found.app->Name : "", c.app) << c.url;
        EXPECT_EQ(found.updatedURL, c.updated) << c.url;
        EXPECT_EQ(found.isMarketLink, c.isMarketLink) << c.url;
    }
    Engine::Settings::Set("MarketHosts", "");
    EXPECT_FALSE(AppIds::IsMarketURL("https://market.example/"));
}

TEST_F(Programs, TheMenuOffersNoOtherEditionOfWhatIsThere) {
    // Of the four entries one is left to offer: Kelvara2 is the running program, Kelvara2Free
    // names kelvara2 as its base_scheme, and Odd is for an unknown platform.
    ASSERT_TRUE(OurApps::GetAppInfo(0));
    EXPECT_EQ(OurApps::GetAppInfo(0)->Name, "Tessarin2");
    EXPECT_FALSE(OurApps::GetAppInfo(1));
}

TEST_F(Programs, TheMarketIsAWebPage) {
    const auto open = [&](const char* path, const char* source, const char* campaign) {
        // Empties the record first, so that the calls returned below come from this one
        // OpenMarket.
        device_->TakeCalls();
        Market::OpenMarket(path, true, source, campaign, false);
        return device_->TakeCalls();
    };
    using Calls = std::vector<std::string>;
    EXPECT_EQ(open("%BUNDLE_ID%", "menu", ""),
              Calls{"Addresses.Open(https://market.example/apps?id=com.corvane.kelvara2)"});
    // The referrer is encoded twice. The source a&b first becomes a%26b, then the whole text
    // utm_source=a%26b&utm_campaign=c is encoded as one parameter, which turns %26 into %2526.
    EXPECT_EQ(open("Tessarin2", "a&b", "c"),
              Calls{"Addresses.Open(https://market.example/apps?id=com.corvane.tessarin2"
                    "&referrer=utm_source%3Da%2526b%26utm_campaign%3Dc)"});
    EXPECT_EQ(open("https://example.org", "", ""), Calls{"Addresses.Open(https://example.org)"});
    EXPECT_EQ(open("%CORVANE_APPS%", "", ""), Calls{}) << "a search has no page";
    Engine::Settings::Set("MarketDetailsURL", "");
    EXPECT_EQ(open("Tessarin2", "", ""), Calls{});
}

TEST_F(Programs, ANewerCatalogueReplacesTheKeptOneButALoginPageDoesnt) {
    // The login page comes first because the second round needs the kept catalogue intact: it
    // finds Tessarin2 at its start just because the login page did not overwrite the file.
    for (const char* trouble : {"/~login", ""}) {
        SetTrouble(trouble);
        Restart();
        bool isUpdated = false;
        const auto subscription = AppIds::AppListUpdated([&] { isUpdated = true; });
        EXPECT_TRUE(AppIds::AppByName("Tessarin2"));
        EXPECT_TRUE(StepUntil([&] { return Requests("/corvane-config/apps") > 0; }));
        // No update is announced in the login round, so there is nothing to wait for.
        EXPECT_TRUE(*trouble || StepUntil([&] { return isUpdated; }));
        EXPECT_EQ(AppIds::AppByName("Tessarin2").has_value(), bool(*trouble));
    }
}
