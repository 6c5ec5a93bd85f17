/*
 * Checks when interstitials are held back, how they are made from the server's list, and how they
 * are shown, closed and loaded again. Configure puts a value into a fixed configuration and
 * announces it, which also reaches controllers that already exist. TestController swaps network
 * adverts for TestAd, which loads without a network and can be closed by hand. The last test
 * follows the panel that announces an advert.
 */
#include "services/engagement/adverts/InterstitialsController.h"

#include <gmock/gmock.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/math/Random.h"
#include "engine/runtime/Time.h"
#include "services/engagement/adverts/AdCenter.h"
#include "services/engagement/adverts/AdsPanel.h"
#include "services/engagement/adverts/InterstitialWaterfall.h"
#include "services/online/RemoteConfig.h"
#include "tests/services/FixedConfig.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Service;
using testing::ElementsAre;

namespace {

class Interstitials : public ServiceTest {
protected:
    Interstitials() { RemoteConfig::Instance()->Init(config_); }

    void Configure(const char* key, const char* value) {
        // The value must be in place before the signal is raised, as listeners may read it right
        // then.
        config_->config[key] = {{"variants", {{{"variant_value", Json::parse(value)}}}}};
        config_->completed.Raise("config");
    }

    std::shared_ptr<FixedConfig> config_ = std::make_shared<FixedConfig>();
};

/// Loads at once, unless its name says something else.
class TestAd : public IInterstitialAd {
public:
    explicit TestAd(std::string unit) : unit_(std::move(unit)) {}

    void Refresh() override { isRequested_ = false; }
    void LoadAd() override {
        isRequested_ = true;
        // The unit named "broken" fails each time, which makes the controller turn to another one.
        isLoaded_ = unit_ != "broken";
        if (!isLoaded_)
            OnAdFailedToLoad.Raise(*this, "no network");
    }
    bool IsLoaded() const override { return isLoaded_; }
    bool IsRequested() const override { return isRequested_; }
    bool IsPerforming() const override { return isPerforming_; }
    std::string AdUnit() const override { return unit_; }
    // Sets both flags: the advert is on the screen and thereby used up, so it has to be loaded
    // again.
    void Show() override { isLoaded_ = !(isPerforming_ = true); }
    void Close() {
        // Cleared before the signal, so that listeners already find the advert gone from the
        // screen.
        isPerforming_ = false;
        OnAdClosed.Raise(*this);
    }
    void Destroy() override {}

private:
    std::string unit_;
    bool isLoaded_ = false, isRequested_ = false, isPerforming_ = false;
};

class TestController : public InterstitialsController {
public:
    using InterstitialsController::InterstitialsController;
    std::map<std::string, std::shared_ptr<TestAd>> ads;

protected:
    std::shared_ptr<IInterstitialAd> MakeAd(AdUnit::Types type, const std::string& unit) override {
        // Other types go to the real controller, which keeps its handling of them under test.
        if (type != AdUnit::Types::NETWORK)
            return InterstitialsController::MakeAd(type, unit);
        return ads[unit] = std::make_shared<TestAd>(unit);
    }
};

}  // namespace

TEST_F(Interstitials, FollowTheRulesOfTheirPlace) {
    // The delays are far longer than the test runs. Probabilities outside 0 to 1 are there on
    // purpose, and "late" comes twice: its first rule has to win, or the delay of 0 would let it
    // through.
    Configure("ads_config_json", R"([
        {"adID": "late", "adDelayInSeconds": 1e6},
        {"adID": "half", "adDelayInPercents": 1e6},
        {"adID": "never", "adProbability": -1},
        {"adID": "always", "adProbability": 7, "coef": 1},
        {"adID": "often", "adProbability": 0.7, "coef": 0.5},
        {"adID": "late", "adDelayInSeconds": 0},
        {"adID": "lost", "adProbability": 0}])");
    const Engine::Log::Capture log;
    Engine::Random::Seed(5);
    AdCenter center(60);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "there are two rules for late"));
    struct Case {
        const char* id;
        bool isDelayed;
        int ignored;  // of ten
    };
    // With a probability of 0.7, 10 * (1 - 0.7) = 3 of ten are ignored. Below 0 all ten are, above
    // 1 none, and a plain 0 works as if there were no rule.
    const Case cases[] = {{"late", true, 0},    {"half", true, 0},   {"never", false, 10},
                          {"always", false, 0}, {"often", false, 3}, {"lost", false, 0},
                          {"unknown", false, 0}};
    for (const Case& c : cases) {
        EXPECT_EQ(center.ShouldDelayAd(c.id), c.isDelayed) << c.id;
        // The share has to be exact in each run of ten, not just on average over the fifty.
        for (int window = 0; window < 5; ++window) {
            int ignored = 0;
            for (int i = 0; i < 10; ++i)
                ignored += center.ShouldIgnoreAd(c.id);
            EXPECT_EQ(ignored, c.ignored) << c.id;
        }
    }
}

TEST_F(Interstitials, AreMadeFromTheServersList) {
    const Engine::Log::Capture log;
    TestController controller;
    controller.CreateAdCenter();
    // Only the last unit can be loaded: the first fails, and those with an unknown type, no type
    // or no value must not keep the list from being read to its end. The type's case doesn't
    // matter.
    const char* good = R"([{"adID": "start", "adUnits": [
        {"type": "network", "value": "broken"}, {"type": "engine", "value": "own"},
        {"type": "sound", "value": "1"}, {"value": "2"}, {"type": "network"},
        {"type": "NETWORK", "value": "good", "unitID": "Good", "usePanel": true}]}])";
    struct Case {
        const char *rules, *problem, *loaded;
    };
    // The cases build on each other, as the controller lives through all of them. An empty list or
    // an entry without adUnits leaves the old adverts in place; only an empty adUnits takes them
    // away.
    const Case cases[] = {{good, "Unknown ad type: SOUND", "good"},
                          {good, nullptr, "good"},
                          {"[]", nullptr, "good"},
                          {R"([{}, {"adID": "start"}])", "Ad start has no adUnits tag", "good"},
                          {R"([{"adID": "start", "adUnits": []}])", nullptr, ""}};
    for (const Case& c : cases) {
        Configure("ads_config_json", c.rules);
        EXPECT_EQ(controller.LoadedAdUnit("start"), c.loaded) << c.rules;
        if (c.problem) {
            EXPECT_TRUE(log.Has(Engine::LogLevel::Error, c.problem)) << c.problem;
        }
    }
    EXPECT_EQ(controller.ads.size(), 2u) << "those of the first list stayed";
}

TEST_F(Interstitials, AreShownAndLoadedAgain) {
    Configure("ads_config_json", R"([{"adID": "start", "adUnits": [
        {"type": "network", "value": "a", "usePanel": true}, {"type": "network", "value": "b"}]}])");
    std::string panel;
    InterstitialsController::Settings settings;
    // Notes the request instead of opening a panel, so nothing is shown until the test forces it.
    settings.OpenAdPanel = [&](auto&, const std::string& id, const auto& unit) {
        panel = id + " " + unit.ID;
    };
    TestController controller(settings);
    controller.CreateAdCenter();
    const auto info = controller.AdInfos().at("start");
    ASSERT_TRUE(controller.CanShowAd(info));
    controller.TryToShowInterstitial(info, "a", false);
    EXPECT_EQ(panel, "start a");
    // The panel was asked for, but no advert is performing yet.
    EXPECT_TRUE(controller.CanBeDestroyed());
    controller.ShowInterstitialForced("start", "a", true);
    EXPECT_FALSE(controller.CanBeDestroyed()) << "one is on the screen";
    // "a" was used up by being shown, so the next unit of the list takes its place.
    EXPECT_EQ(controller.LoadedAdUnit("start"), "b");
    controller.ads["a"]->Close();
    // Closing made "a" load again, and it comes before "b" in the list.
    EXPECT_EQ(controller.LoadedAdUnit("start"), "a");
}

TEST_F(Interstitials, AreAnnouncedOnAPanelThatClosesByItself) {
    Configure("ads_panel_show_time", "100");
    auto* panel = Engine::Instantiate(
                      Engine::Resources::Load<Engine::Template>("Templates/Interface/Ads/AdsPanel"))
                      ->Get<Corvane::Interface::AdsPanel>();
    ASSERT_TRUE(panel);
    bool isOver = false;
    panel->DontShowAds = [&] { isOver = true; };
    panel->Open();
    // With time standing still the text below is exactly the configured 100 s.
    Engine::Time::SetScale(0);  // However long frames take.
    runtime_->Step();
    const auto texts = panel->GetNode()->GetAllInChildren<Corvane::Interface::SpriteText>(true);
    // The countdown has to stay the first text among the panel's children.
    EXPECT_EQ(texts.front()->Text(), "An advert follows in 100 s");
    panel->OnBackButtonPressed();
    // The back button can't cut the countdown short.
    EXPECT_FALSE(panel->IsClosing());
    // At this speed the 100 s pass in about 0.1 s.
    Engine::Time::SetScale(1000);
    EXPECT_TRUE(StepUntil([&] { return isOver; }));
}
