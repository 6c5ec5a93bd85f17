#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Corvane::Service {

class IConfigDataProvider;

/// Decides whether people are asked for a rating, and at which places: "launch", "infofact" or the
/// tag of a panel that closes. The rules come from a server; the latest are kept. Without a market
/// where one could rate nobody is asked.
///
/// Each instance counts as one start of the program. Main thread.
class RateNotificationCenter : public Interface::IRateCenter {
public:
    /// What is counted, and what rules ask for. Times are days since the year 1.
    enum class ConditionType : int32_t {
        TimeAfterUpdate,         // first start of this version
        TimeAfterLastShow,       // last answer
        LaunchAfterUpdateCount,  // starts of this version, this one included
        LaunchAfterLastShow,     // starts since the last answer
        OpenContentCount,        // since the last answer
        IsNewVersion             // 1: no answer since this version came
    };
    /// The rule that counts is named after what the person did last, from `Ignore` on as in
    /// `UserActionType`.
    enum class RuleType : int32_t { None, Update, Ignore, Like, Feedback, NoFeedback, Native };

    using Condition = std::map<ConditionType, int64_t>;
    struct Rule {
        std::vector<Condition> conditions;  // One of them is enough, but all of it must hold.
        std::vector<std::string> whereToShow;
    };

    explicit RateNotificationCenter(std::shared_ptr<IConfigDataProvider> provider);

    bool AvailableToShow(const std::string& place) override;
    bool TryShow(const std::string& place, const std::function<void()>& action) override;
    bool IsNativeRateSupported() override { return false; }
    bool TryShowNativeRate(const std::string& place, const std::function<void()>& action) override;
    /// After an answer nobody is asked again before the next start.
    void ChangeState(Interface::UserActionType action) override;
    std::optional<bool> FilteringEnabled() override { return filteringEnabled_; }

    /// Something was opened that rules may count. Nothing in this program says so.
    void ShowContent() { ++currentState_[ConditionType::OpenContentCount]; }
    void Save() const;

private:
    /// At any place. Found out at the first question.
    bool AvailableToShow();
    void LoadState();
    void UpdateState();
    void LoadRules();
    void ParseRules();
    void TakeRules(const Json& rules);
    bool CheckRule(const Rule& rule) const;
    bool CheckCondition(const Condition& condition) const;

    std::shared_ptr<IConfigDataProvider> configDataProvider_;
    RuleType activeRuleType_ = RuleType::Update;
    Condition currentState_;
    std::map<RuleType, Rule> rules_;
    std::optional<bool> filteringEnabled_;
    std::optional<bool> available_;
    Engine::Subscription fetched_;
};

}  // namespace Corvane::Service
