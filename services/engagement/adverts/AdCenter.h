#pragma once

#include <map>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Json.h"

namespace Corvane::Service {

/// Rules for adverts that fill the screen: when in a session they may begin, and how many are left
/// out. They are the value "ads_config_json" of `RemoteConfig`; a place without a rule is free.
/// Main thread.
class AdCenter {
public:
    /// Seconds that a session lasts on average.
    explicit AdCenter(float sessionLength);
    ~AdCenter();

    /// There is a list of rules, perhaps a new one.
    Engine::Event<> OnRulesUpdated;
    /// As the server sent them; null when there are none.
    const Json& Rules() const { return rules_; }

    bool ShouldDelayAd(const std::string& id) const;
    /// Counts as an attempt.
    bool ShouldIgnoreAd(const std::string& id);

private:
    struct AdBlock {
        static constexpr float None = -1;

        float adDelayInSeconds = None;
        float adDelayInPercents = None;  // in truth a share of the average session
        float adProbability = 1;
        /// Each attempt stands for itself; else ten in a row have just as many gaps as they should.
        bool simpleIgnore = true;
        float coef = 1;             // Below 1 the gaps come late.
        int tries = 0, blocks = 0;  // of the present ten
    };

    void LoadRules();
    static AdBlock ParseBlock(const Json& rule);
    static bool IsLeftOut(AdBlock& block);

    const float mediumSessionLength_;
    Json rules_;
    std::map<std::string, AdBlock> ads_;
    Engine::Subscription fetched_;
};

}  // namespace Corvane::Service
