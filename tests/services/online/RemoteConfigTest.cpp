/*
 * Checks how options with weighted variants are drawn, kept between runs and overruled by links.
 * The fixture stands in for the network with a FixedConfig: a test puts JSON into it and raises
 * completed, whereupon RemoteConfig parses it. What was accepted is also stored in a file that the
 * next run reads at its start. Setting the provider's config to null before that start shows that
 * values come from the file.
 */
#include "services/online/RemoteConfig.h"

#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "foundation/device/PlayerPrefsEx.h"
#include "tests/services/FixedConfig.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Service;
using Corvane::PlayerPrefsEx::GetInt;

namespace {

class RemoteConfigs : public ServiceTest {
protected:
    RemoteConfig& Start() {
        RemoteConfig& config = *RemoteConfig::Instance();
        config.Init(provider_);
        return config;
    }
    RemoteConfig& StartWith(const char* json) {
        // Init has to come before the event is raised, or nobody would be listening to it.
        RemoteConfig& config = Start();
        provider_->config = Json::parse(json);
        provider_->completed.Raise("config");
        return config;
    }

    std::shared_ptr<FixedConfig> provider_ = std::make_shared<FixedConfig>();
};

}  // namespace

TEST_F(RemoteConfigs, DrawsOnceForEachVersionOfAnOption) {
    RemoteConfig& config = StartWith(R"({
        "one":  {"version": "1", "variants": [
            {"variant_weight": 0, "variant_value": 1}, {"variant_weight": "-1", "variant_value": 2},
            {"variant_weight": 5, "variant_value": 3}]},
        "none": {"variants": [{"variant_weight": 0, "variant_value": "a"},
                              {"variant_weight": 0, "variant_value": "b"}]},
        "kept": {"version": "2", "variants": [{"variant_value": 1}, 7, {"variant_value": 2}]}})");
    // Weights of 0 and "-1" can't be drawn, so index 2 with the value 3 is certain.
    EXPECT_EQ(config.GetValue<int>("one"), 3);
    // The index is stored, not the value, under a key made of the option's name and its version. A
    // new version therefore uses another key and draws again.
    EXPECT_EQ(GetInt("config-one-1", -1), 2);
    // With no weight above 0 the first variant is taken.
    EXPECT_EQ(config.GetValue<std::string>("none"), "a");
    Corvane::PlayerPrefsEx::SetInt("config-kept-2", 7);
    // Index 7 is beyond the list, so the last variant answers. The stored number is left alone.
    EXPECT_EQ(config.GetValue<int>("kept"), 2) << "a variant that is gone";
    EXPECT_EQ(GetInt("config-kept-2", -1), 7);
    EXPECT_EQ(config.GetValue<int>("missing"), 0);
}

TEST_F(RemoteConfigs, AreThereWithoutANetworkNextTime) {
    StartWith(R"({"a": {"variants": [{"variant_value": [1, 2]}]}})");
    Restart();
    provider_->config = nullptr;
    EXPECT_EQ(Start().GetValue<Json>("a").dump(), "[1,2]");
}

TEST_F(RemoteConfigs, SayWhyTheirFileCantBeRead) {
    for (const auto& [text, reason] :
         {std::pair("{\"a\": 1,", "line 1"), std::pair("[]", "expected an object, got array")}) {
        // Written before Restart, so that the new run finds it, and the log is captured before
        // that too, since the file is read at the start.
        Engine::Files::WriteAtomically(folder_ / "data/remote_config.json", text);
        const Engine::Log::Capture log;
        Restart();
        provider_->config = nullptr;
        Start();
        EXPECT_TRUE(
            log.Contains(Engine::LogLevel::Error, std::string("Can't parse file: ") + reason));
    }
}

TEST_F(RemoteConfigs, StayWhenAServerSendsSomethingElse) {
    for (const char* nonsense : {"null", "[]", "\"soon\""}) {
        const Engine::Log::Capture log;
        RemoteConfig& config = StartWith(R"({"a": {"variants": [{"variant_value": 5}]}})");
        provider_->config = Json::parse(nonsense);
        provider_->completed.Raise("config");
        EXPECT_EQ(config.GetValue<int>("a"), 5) << nonsense;
        EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "ParseConfig")) << nonsense;
        Restart();
        // The provider still holds the nonsense here, so the 5 can come just from the file, which
        // the bad answer must not have overwritten.
        EXPECT_EQ(Start().GetValue<int>("a"), 5) << "the next run after " << nonsense;
        Restart();
    }
}

TEST_F(RemoteConfigs, LinksOverruleAllButTheServerOfContent) {
    const Engine::Log::Capture log;
    RemoteConfig& config = StartWith(R"({
        "time": {"variants": [{"variant_weight": 1, "variant_value": 1},
                              {"variant_weight": 0, "variant_value": 2}]},
        "storage_url": {"variants": [{"variant_value": "https://good.example"}]}})");
    struct Case {
        const char* link;
        bool isTaken;
        int time;
    };
    // The cases share one config and build on each other. abtest chooses a variant by index: 1
    // gives the value 2 despite its weight of 0, and 9 doesn't exist, so the value is 1 again.
    // config sets the value itself, so 30 is returned as it is, while "soon" can't be read as an
    // int and gives 0 with an error in the log.
    const Case cases[] = {{"kelvara2://select/typeID=2", false, 1},
                          {"kelvara2://abtest/time=1", true, 2},
                          {"kelvara2://abtest/time=9", true, 1},
                          {"kelvara2://config/time=30", true, 30},
                          {"kelvara2://config/time=soon", true, 0}};
    for (const Case& c : cases) {
        EXPECT_EQ(config.OpenURLManagerOpenedByURL(c.link), c.isTaken) << c.link;
        EXPECT_EQ(config.GetValue<int>("time"), c.time) << c.link;
    }
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "GetValue"));
    // The same kind of link that changed time has no effect on storage_url.
    config.OpenURLManagerOpenedByURL("kelvara2://config/storage_url=https://bad.example");
    EXPECT_EQ(config.GetValue<std::string>("storage_url"), "https://good.example");
}
