/*
 * Plays many starts of the program to see when it asks for a rating. Each `Start` builds a new
 * center on a chosen day and version, while the state and rules files stay in the temporary
 * folder, so counts and answers carry over from start to start. Rules come from the shared
 * `provider_` or, while it has none, from the file saved earlier. Tests write files or set the
 * provider before `Start`, and then ask whether a place may show the question.
 */
#include "services/engagement/RateNotificationCenter.h"

#include <filesystem>

#include "engine/core/Json.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/device/Versions.h"
#include "tests/services/FixedConfig.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Service;
using Corvane::Interface::UserActionType;

namespace {

class Ratings : public ServiceTest {
protected:
    /// The program starts, so many days after the first of March.
    RateNotificationCenter& Start(int day = 0, int version = 1) {
        // The old center has to go before `Restart` replaces the runtime that it was made in.
        center_.reset();
        // Day 33, for example, is the third of April.
        Restart("en_US", Engine::DateTime(2026, 3, 1, 12, 0, 0).AddDays(day));
        Versions::Current().version = VersionNumber(version, 0);
        // Set after `Restart`, which builds a new runtime, and before the center is made.
        Engine::Settings::Set("MarketDetailsURL", "https://market.example/");
        center_ = std::make_unique<RateNotificationCenter>(provider_);
        return *center_;
    }
    static std::string PathOf(const std::string& file) {
        return Engine::Application::PersistentDataPath() / file;
    }

    std::shared_ptr<FixedConfig> provider_ = std::make_shared<FixedConfig>();
    std::unique_ptr<RateNotificationCenter> center_;
};

// Tries the places in a fixed order and joins the names of those that showed the question, so
// "launch" alone means that the other two refused in the same start.
std::string PlacesOf(RateNotificationCenter& center) {
    std::string places;
    for (const char* place : {"launch", "infofact", "search"})
        if (center.TryShow(place, [] {}))
            places += place;
    return places;
}

}  // namespace

TEST_F(Ratings, AreAskedForAsTheServersRulesSay) {
    provider_->rateConfig = Json::parse(Engine::Files::Read("content/online/rate.json"));
    struct Days {
        int day, version, starts;
        const char* asked;  // at each of them
        std::optional<UserActionType> answer;
    };
    // The rows build on each other through the saved state, so none can be moved or removed alone.
    // An ignored question from day 3 stays silent on day 33 and returns on day 34. After feedback,
    // the first nine starts of version 2 are silent and the tenth, a day later, asks. After a
    // like, even a new version and nearly two years change nothing.
    const Days weeks[] = {{0, 1, 2, "", {}},
                          {1, 1, 1, "", {}},
                          {2, 1, 2, "launch", {}},  // It was closed without an answer.
                          {3, 1, 1, "launch", UserActionType::Ignore},
                          {10, 1, 9, "", {}},
                          {33, 1, 5, "", {}},
                          {34, 1, 1, "infofact", UserActionType::Feedback},
                          {200, 1, 12, "", {}},
                          {201, 2, 9, "", {}},
                          {202, 2, 1, "infofact", UserActionType::Like},
                          {900, 3, 12, "", {}}};
    for (const Days& d : weeks)
        for (int i = 0; i < d.starts; ++i) {
            RateNotificationCenter& center = Start(d.day, d.version);
            EXPECT_EQ(PlacesOf(center), d.asked) << "day " << d.day << ", start " << i;
            if (!d.answer)
                continue;
            center.ChangeState(*d.answer);
            EXPECT_EQ(PlacesOf(center), "") << "again on day " << d.day;
        }
}

TEST_F(Ratings, NeedOneWholeConditionAndAMarket) {
    Start(0);
    // A day has 86,400 seconds of 10,000,000 ticks, so the division gives a whole day number. The
    // clock stands on day 0 here, and `Start(10)` is exactly ten days later.
    const std::string today = std::to_string(Engine::Clock::UtcNow().Ticks() / 864'000'000'000);
    const std::string state = R"({"ruleType":"Ignore","state":{"TimeAfterUpdate":)" + today +
                              R"(,"TimeAfterLastShow":)" + today +
                              R"(,"LaunchAfterUpdateCount":7,"LaunchAfterLastShow":3,)"
                              R"("OpenContentCount":2,"IsNewVersion":0}})";
    // Limits must be exceeded: after 10 days 9 passes and 10 doesn't. One condition of the list is
    // enough, but all its fields must hold. A limit of 2.5 is left out, and a condition with
    // nothing else never holds. "LaunchAfterLastShow" 3 passes because this start is added to the
    // stored 3. The largest 64-bit number must not overflow into a limit that has passed.
    const std::pair<const char*, bool> cases[] = {
        {R"([{"TimeAfterUpdate": 9}])", true},
        {R"([{"TimeAfterUpdate": 10}])", false},
        {R"([{"OpenContentCount": 1}])", true},
        {R"([{"OpenContentCount": 2}])", false},
        {R"([{"LaunchAfterLastShow": 9}, {"IsNewVersion": 0}])", true},
        {R"([{"LaunchAfterUpdateCount": 7, "IsNewVersion": 1}])", false},
        {R"([{"LaunchAfterUpdateCount": 2.5}])", false},
        {R"([{"LaunchAfterUpdateCount": 2.5, "LaunchAfterLastShow": 3}])", true},
        {R"([{"TimeAfterUpdate": 9223372036854775807}])", false},
        {R"([])", false}};
    for (const auto& [conditions, isAsked] : cases) {
        // Written anew for each case, because a start changes the counts in it.
        Utils::WriteAllText(PathOf("RateState.json"), state);
        provider_->rateConfig["Ignore"] = {{"whereToShow", {"search"}},
                                           {"conditions", Json::parse(conditions)}};
        EXPECT_EQ(Start(10).AvailableToShow("search"), isAsked) << conditions;
        center_.reset();
        Engine::Settings::Set("MarketDetailsURL", "");
        EXPECT_FALSE(RateNotificationCenter(provider_).AvailableToShow("search")) << conditions;
    }
}

TEST_F(Ratings, KeepWhatIsGoodInBrokenFiles) {
    const char* always = R"({"whereToShow":["search"],"conditions":[{"IsNewVersion":1}]})";
    Start();
    struct Case {
        std::string file, content, reported;
        bool isAsked;
    };
    const std::string good = std::string(R"({"Update":)") + always + "}";
    // Rules in the file ask only while "IsNewVersion" is 1, which a fresh state fulfils. An
    // unreadable state or an unknown rule type therefore starts afresh and asks. With a bad
    // "OpenContentCount" only that field is dropped: the stored "IsNewVersion" 0 stays, and
    // nothing is asked. A broken "Like" rule likewise leaves "Update" in force.
    const Case cases[] = {
        {"RateState.json", "", "Can't load file", true},
        {"RateState.json", R"({"ruleType":"Lik)", "RateState.json", true},
        {"RateState.json", R"({"ruleType":"Love","state":{"IsNewVersion":0}})", "Love", true},
        {"RateState.json",
         R"({"ruleType":"Update","state":{"OpenContentCount":"x","IsNewVersion":0}})",
         "state.OpenContentCount", false},
        {"RateRules.json", "", "Can't load file", false},
        {"RateRules.json", "[1]", "expected an object", false},
        {"RateRules.json",
         R"({"Like":{"whereToShow":[7],"conditions":[]},"Update":)" + std::string(always) + "}",
         "Like", true}};
    for (const Case& c : cases) {
        Utils::DeleteFileSafe(PathOf("RateState.json"));
        // Good rules go in first, and the case then overwrites one of the two files, so each case
        // has a single fault.
        Utils::WriteAllText(PathOf("RateRules.json"), good);
        Utils::WriteAllText(PathOf(c.file), c.content);
        const Engine::Log::Capture log;
        EXPECT_EQ(Start().AvailableToShow("search"), c.isAsked) << c.file << ": " << c.content;
        EXPECT_TRUE(log.Contains(Engine::LogLevel::Warning, c.reported)) << c.content;
        EXPECT_TRUE(Json::accept(Engine::Files::Read(PathOf("RateState.json"))));
    }
}

TEST_F(Ratings, RulesThatComeLateCountFromTheNextStartOn) {
    // The reference holds only until the next `Start`, which destroys this center.
    RateNotificationCenter& first = Start();
    EXPECT_FALSE(first.AvailableToShow("search"));
    provider_->rateConfig = Json::parse(
        R"({"filtering":false,"Update":{"whereToShow":["search"],"conditions":[{"IsNewVersion":1}]}})");
    provider_->completed.Raise("rateConfig");
    // The filtering switch takes effect at once, unlike the rules for asking.
    EXPECT_EQ(first.FilteringEnabled(), false);
    EXPECT_FALSE(first.AvailableToShow("search"));
    // What a server says by mistake doesn't replace them.
    provider_->rateConfig = "soon";
    provider_->completed.Raise("rateConfig");
    // With no rules from the provider, the next start can only know those that were saved when
    // they arrived.
    provider_->rateConfig = nullptr;
    EXPECT_TRUE(Start().AvailableToShow("search"));
}

TEST_F(Ratings, RulesCountAlsoWhereTheyCannotBeSaved) {
    Start();
    // A folder in the file's place makes the saving fail, so the rules must be used straight from
    // the provider.
    std::filesystem::create_directory(PathOf("RateRules.json"));
    provider_->rateConfig =
        Json::parse(R"({"Update":{"whereToShow":["search"],"conditions":[{"IsNewVersion":1}]}})");
    const Engine::Log::Capture log;
    EXPECT_TRUE(Start().AvailableToShow("search"));
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Warning, "config file not saved"));
}
