/*
 * Weighs what is known about starts, days and the last answer against rules, to decide whether to
 * ask for a rating. The state and the latest rules are kept as JSON in the data folder. The
 * constructor loads the state, counts this start, takes the kept rules and then the fetched ones,
 * and saves. AvailableToShow works out its result once and keeps it; ChangeState records an
 * answer, which picks the rule for later starts.
 */
#include "services/engagement/RateNotificationCenter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/core/EnumNames.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/Settings.h"
#include "foundation/Utils.h"
#include "foundation/device/Versions.h"
#include "foundation/texts/JsonMembers.h"
#include "services/online/ConfigDataProvider.h"

namespace Corvane::Service {

namespace {

using ConditionType = RateNotificationCenter::ConditionType;
using RuleType = RateNotificationCenter::RuleType;

std::string RulesFile() {
    return Engine::Application::PersistentDataPath() / "RateRules.json";
}

std::string StateFile() {
    return Engine::Application::PersistentDataPath() / "RateState.json";
}

void Info(const std::string& text) {
    Engine::Log::Info("RateNotificationCenter." + text);
}

/// What can't be used is left out.
void Report(const char* operation, const std::string& message) {
    Engine::Log::Warning(fmt::format("RateNotificationCenter.{}: {}", operation, message));
}

// A tick is 100 nanoseconds, so a second has 10,000,000. The division leaves whole days, which
// change at midnight UTC.
int64_t Today() {
    constexpr int64_t TicksOfADay = int64_t(24) * 60 * 60 * 10'000'000;
    return Engine::Clock::UtcNow().Ticks() / TicksOfADay;
}

// The state of a first start: both times are today and the counts are 0, until UpdateState raises
// the two launch counts to 1. Every condition type has an entry here, which CheckCondition relies
// on.
RateNotificationCenter::Condition CreateNowCondition() {
    using enum ConditionType;
    return {{TimeAfterUpdate, Today()}, {TimeAfterLastShow, Today()}, {LaunchAfterUpdateCount, 0},
            {LaunchAfterLastShow, 0},   {OpenContentCount, 0},        {IsNewVersion, 1}};
}

/// Throws when the file holds no object.
Json ReadObject(const std::string& path) {
    const std::string text = Utils::ReadAllTextSafe(path).value_or("");
    // A file that is missing, unreadable or empty ends the same way; the callers catch this and go
    // on with what they have.
    if (text.empty())
        throw std::runtime_error("Can't load file " + path);
    Json json;
    try {
        json = Engine::ParseJson(text);
    } catch (const std::exception& error) {
        throw std::runtime_error(fmt::format("Can't parce file {}: {}", path, error.what()));
    }
    if (!json.is_object())
        throw std::runtime_error(
            fmt::format("Can't parce file {}: expected an object, got {}", path, json.type_name()));
    return json;
}

/// None, with a log line, unless it is a whole number that one can count with.
std::optional<int64_t> WholeNumber(const Json& value, const std::string& entry) {
    constexpr double MostCount = 1e12;
    // The limit keeps sums such as state + value in CheckCondition far from overflow. Comparing as
    // double also avoids taking the absolute value of the smallest int64_t, which doesn't exist. A
    // value written as 1.0 is not an integer for the JSON library and is refused.
    if (value.is_number_integer() && std::abs(value.get<double>()) <= MostCount)
        return value.get<int64_t>();
    Engine::Log::Warning(fmt::format("{}: expected a whole number, got {}", entry, value.dump()));
    return std::nullopt;
}

/// Adds the members that are named after conditions, in place of those that were there.
void ReadCondition(const Json& values, const std::string& entry,
                   RateNotificationCenter::Condition& condition) {
    if (!values.is_object())
        return Engine::Log::Warning(
            fmt::format("{}: expected an object, got {}", entry, values.type_name()));
    // Unknown names are skipped silently, unusable numbers with a warning. When the state is read,
    // a skipped entry keeps its value from CreateNowCondition.
    for (const auto& [name, value] : values.items())
        if (const auto type = Engine::EnumValue<ConditionType>(name))
            if (const auto number = WholeNumber(value, entry + "." + name))
                condition[*type] = *number;
}

/// Throws when a part is missing or of another kind.
RateNotificationCenter::Rule ParseRule(const Json& json, const std::string& name) {
    const Json* places = MemberOf(json, "whereToShow");
    if (!places || !places->is_array())
        throw std::runtime_error("Can't find whereToShow tag");
    const Json* conditions = MemberOf(json, "conditions");
    if (!conditions || !conditions->is_array())
        throw std::runtime_error("Can't find conditions");
    // An entry that isn't a string makes get throw, which refuses the whole rule.
    RateNotificationCenter::Rule rule{.conditions = {},
                                      .whereToShow = places->get<std::vector<std::string>>()};
    for (const Json& values : *conditions) {
        RateNotificationCenter::Condition condition;
        ReadCondition(values, fmt::format("{}: {}", RulesFile(), name), condition);
        // A condition without entries would hold at all times, since all_of is true for an empty
        // range. So it must not get into the rule.
        if (!condition.empty())
            rule.conditions.push_back(std::move(condition));
    }
    return rule;
}

}  // namespace

RateNotificationCenter::RateNotificationCenter(std::shared_ptr<IConfigDataProvider> provider)
    : configDataProvider_(std::move(provider)), currentState_(CreateNowCondition()) {
    if (configDataProvider_)
        fetched_ = configDataProvider_->DataFetchCompleted([this](const std::string& tag) {
            // Rules that arrive later replace those in use, but a result already kept in
            // available_ stands until ChangeState.
            if (tag == ConfigQueryDetails::RateTag)
                ParseRules();
        });
    // The order matters: UpdateState counts on top of the loaded numbers, and ParseRules comes
    // after LoadRules so that fetched rules win over kept ones. Calling ParseRules here also picks
    // up data that the provider had before the subscription.
    LoadState();
    UpdateState();
    LoadRules();
    ParseRules();
    Save();
}

// --- What happened so far ---

void RateNotificationCenter::LoadState() {
    if (!Utils::IsFileExists(StateFile()))
        return Info("LoadState error: File doesn't exist");
    try {
        const Json json = ReadObject(StateFile());
        const std::string name = TextOrEmpty(json, "ruleType");
        const auto type = Engine::EnumValue<RuleType>(name);
        // An unknown name and "None" are refused alike. This happens before anything is assigned,
        // so the rule stays Update and the state stays that of a first start.
        if (type.value_or(RuleType::None) == RuleType::None)
            throw std::runtime_error(
                fmt::format("{}: ruleType: there is no rule \"{}\"", StateFile(), name));
        activeRuleType_ = *type;
        // The kept values are laid over the initial ones, so a state that lacks some entries still
        // ends up complete.
        if (const Json* state = MemberOf(json, "state"))
            ReadCondition(*state, StateFile() + ": state", currentState_);
    } catch (const std::exception& error) {
        Report("LoadState", error.what());
    }
}

void RateNotificationCenter::UpdateState() {
    using enum ConditionType;
    ++currentState_[LaunchAfterUpdateCount];
    ++currentState_[LaunchAfterLastShow];
    if (!Versions::IsNewVersionLaunch())
        return;
    // 1 and not 0, because this start already belongs to the new version. LaunchAfterLastShow
    // isn't reset: it goes on counting across versions until an answer comes.
    currentState_[LaunchAfterUpdateCount] = 1;
    currentState_[TimeAfterUpdate] = Today();
    currentState_[IsNewVersion] = 1;
}

void RateNotificationCenter::Save() const {
    Json state = Json::object();
    // Entries are written under the names of the enum, which ReadCondition looks up again;
    // renaming a type would lose its kept value.
    for (const auto& [type, value] : currentState_)
        state[std::string(Engine::EnumName(type))] = value;
    const Json json = {{"ruleType", Engine::EnumName(activeRuleType_)}, {"state", state}};
    if (!Utils::WriteAllTextSafe(StateFile(), json.dump()))
        Report("SateState", "Can't save state in " + StateFile());
}

void RateNotificationCenter::ChangeState(Interface::UserActionType action) {
    using enum ConditionType;
    // The cast needs both enums to have the same numbers for the actions that come here. If one of
    // them is reordered, an answer picks another answer's rule.
    const auto type = static_cast<RuleType>(action);
    Info(fmt::format("ChangeState: from: {} to: {}", Engine::EnumName(activeRuleType_),
                     Engine::EnumName(type)));
    activeRuleType_ = type;
    // The counts since the last answer begin anew, while LaunchAfterUpdateCount and
    // TimeAfterUpdate belong to the version and stay.
    currentState_[OpenContentCount] = 0;
    currentState_[LaunchAfterLastShow] = 0;
    currentState_[TimeAfterLastShow] = Today();
    currentState_[IsNewVersion] = 0;
    Save();
    // Set to false, not emptied: an empty value would let the next question be worked out with the
    // new rule in this same run.
    available_ = false;
}

// --- Rules ---

void RateNotificationCenter::LoadRules() {
    if (!Utils::IsFileExists(RulesFile()))
        return Info("LoadRules error: File doesn't exist");
    try {
        TakeRules(ReadObject(RulesFile()));
    } catch (const std::exception& error) {
        Report("LoadRules", error.what());
    }
}

void RateNotificationCenter::ParseRules() {
    if (!configDataProvider_)
        return Engine::Log::Error(
            "RateNotificationCenter.ParseRules(): _configDataProvider is NULL");
    const Json* json = configDataProvider_->Data(ConfigQueryDetails::RateTag);
    if (!json || json->is_null())
        return Info("ParseRules(): json is NULL");
    // What can't be used must not take the place of the kept rules.
    if (!json->is_object())
        return Report("ParseRules()", fmt::format("{}: expected an object, got {}",
                                                  ConfigQueryDetails::RateTag, json->type_name()));
    try {
        // The text is kept as it came, so the next start reads it through the same TakeRules. If
        // writing fails, the rules still count for this run.
        Utils::WriteAllText(RulesFile(), json->dump());
    } catch (const std::exception& error) {
        Report("ParseRules()", std::string("config file not saved: ") + error.what());
    }
    TakeRules(*json);
}

/// Rules that aren't named stay as they are.
void RateNotificationCenter::TakeRules(const Json& rules) {
    for (const auto& [name, value] : rules.items()) {
        const auto type = Engine::EnumValue<RuleType>(name);
        // The object also holds members that aren't rules, such as "filtering"; they are passed
        // over without a log line.
        if (type.value_or(RuleType::None) == RuleType::None || !value.is_object())
            continue;
        try {
            // ParseRule runs before the entry is looked up, so a broken rule leaves the earlier
            // one in place and creates no empty one.
            rules_[*type] = ParseRule(value, name);
        } catch (const std::exception& error) {
            Report("ParseRule", fmt::format("{}: {}: {}", RulesFile(), name, error.what()));
        }
    }
    const Json* filtering = MemberOf(rules, "filtering");
    // Unlike the rules, this setting doesn't outlive its absence: without a boolean in the newest
    // data it goes back to none.
    filteringEnabled_ =
        filtering && filtering->is_boolean() ? std::optional(filtering->get<bool>()) : std::nullopt;
}

bool RateNotificationCenter::CheckRule(const Rule& rule) const {
    // A rule without conditions never holds, since any_of is false for an empty range.
    return std::ranges::any_of(rule.conditions, [&](const auto& c) { return CheckCondition(c); });
}

bool RateNotificationCenter::CheckCondition(const Condition& condition) const {
    return std::ranges::all_of(condition, [&](const auto& entry) {
        const auto& [type, value] = entry;
        const int64_t state = currentState_.at(type);
        switch (type) {
            case ConditionType::TimeAfterUpdate:
            // The days must have passed in full: from day 100 with a value of 3, the condition
            // first holds on day 104, as 103 < 103 is false.
            case ConditionType::TimeAfterLastShow:
                return state + value < Today();
            case ConditionType::IsNewVersion:
                return state == value;
            // Counts must exceed the value: 5 asks for the sixth start.
            default:
                return state > value;
        }
    });
}

// --- Questions ---

bool RateNotificationCenter::AvailableToShow() {
    if (!available_) {
        const auto rule = rules_.find(activeRuleType_);
        // No rule for the last answer means no question.
        available_ = rule != rules_.end() && CheckRule(rule->second) &&
                     !Engine::Settings::Text("MarketDetailsURL").empty();
    }
    return *available_;
}

bool RateNotificationCenter::AvailableToShow(const std::string& place) {
    // The lookup adds no entry: a true result means that the active rule was found, rules are
    // never removed, and ChangeState sets the result to false when it changes the type.
    return AvailableToShow() && std::ranges::count(rules_[activeRuleType_].whereToShow, place) > 0;
}

bool RateNotificationCenter::TryShow(const std::string& place,
                                     const std::function<void()>& action) {
    if (!action || !AvailableToShow(place))
        return false;
    // Showing alone changes no count; that is left to ChangeState when the answer comes.
    action();
    return true;
}

bool RateNotificationCenter::TryShowNativeRate(const std::string& place,
                                               const std::function<void()>& action) {
    // Looks at the Native rule whatever the last answer was, and checks it anew at each call
    // instead of using available_.
    const auto rule = rules_.find(RuleType::Native);
    if (!IsNativeRateSupported() || !action || rule == rules_.end() || !CheckRule(rule->second) ||
        std::ranges::count(rule->second.whereToShow, place) == 0)
        return false;
    action();
    // Counts as answered as soon as the action has run, so AvailableToShow is false for the rest
    // of this run.
    ChangeState(Interface::UserActionType::Native);
    return true;
}

}  // namespace Corvane::Service
