/*
 * Decides by remote rules whether an advert has to wait or is left out. The rules are read at
 * construction and again after each fetch of `RemoteConfig`, and each becomes a block in `ads_`
 * under its "adID". `ShouldDelayAd` only reads a block, while `ShouldIgnoreAd` may move its
 * counters on.
 */
#include "services/engagement/adverts/AdCenter.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/runtime/Time.h"
#include "foundation/texts/JsonMembers.h"
#include "services/online/RemoteConfig.h"

namespace Corvane::Service {

AdCenter::AdCenter(float sessionLength) : mediumSessionLength_(sessionLength) {
    Engine::Log::Info("Create AdCenter");
    LoadRules();
    // `fetched_` is the last member and so is destroyed first, before the rules and blocks that
    // `LoadRules` writes to.
    fetched_ = RemoteConfig::Instance()->OnFetchComplete.Add([this] { LoadRules(); });
}

AdCenter::~AdCenter() {
    Engine::Log::Info("ads : Destroy adcenter");
}

void AdCenter::LoadRules() {
    Engine::Log::Info("Getting rules");
    rules_ = RemoteConfig::Instance()->GetValue<Json>("ads_config_json");
    if (!rules_.is_array()) {
        rules_ = nullptr;
        Engine::Log::Info("AdCenter.LoadAds: No ad rules found");
        return;
    }
    OnRulesUpdated.Raise();
    // The counters go with the blocks: after a reload each place begins a new series of ten.
    ads_.clear();
    // The first bad rule ends the loop. Blocks read before it stay, and of two rules with the same
    // id the first one counts; places whose rules come later are free.
    try {
        for (const Json& rule : rules_) {
            const std::string id = rule.at("adID").get<std::string>();
            if (!ads_.emplace(id, ParseBlock(rule)).second)
                throw std::invalid_argument("there are two rules for " + id);
        }
        Engine::Log::Info(fmt::format("AdCenter: Rules loaded. {} adBlocks found.", ads_.size()));
    } catch (const std::exception& exception) {
        Engine::Log::Error(fmt::format("AdCenter.LoadAds: {}", exception.what()));
    }
}

AdCenter::AdBlock AdCenter::ParseBlock(const Json& rule) {
    AdBlock block;
    // Leaves the default in place when the member is missing, and tells whether it was there.
    const auto read = [&](const char* name, float& value) {
        const Json* number = MemberOf(rule, name);
        if (number)
            value = number->get<float>();
        return number != nullptr;
    };
    read("adProbability", block.adProbability);
    block.adProbability = std::clamp(block.adProbability, 0.0f, 1.0f);
    read("adDelayInSeconds", block.adDelayInSeconds);
    read("adDelayInPercents", block.adDelayInPercents);
    // The mere presence of "coef" chooses the series of ten, even with the value 1.
    block.simpleIgnore = !read("coef", block.coef);
    return block;
}

bool AdCenter::ShouldDelayAd(const std::string& id) const {
    const auto found = ads_.find(id);
    if (found == ads_.end())
        return false;
    const AdBlock& block = found->second;
    const double time = Engine::Time::RealSinceStart();
    // Either limit is enough to delay. A share of 0.5 with an average session of 600 seconds holds
    // the advert back for the first 300.
    return (block.adDelayInSeconds != AdBlock::None && time < block.adDelayInSeconds) ||
           (block.adDelayInPercents != AdBlock::None &&
            time < block.adDelayInPercents * mediumSessionLength_);
}

bool AdCenter::ShouldIgnoreAd(const std::string& id) {
    const auto found = ads_.find(id);
    if (found == ads_.end())
        return false;
    AdBlock& block = found->second;
    return block.simpleIgnore ? Engine::Random::Value() > block.adProbability : IsLeftOut(block);
}

// Draws without replacement from a series of ten. With adProbability 0.7 the target is 3 gaps, so
// the first chance is 3/10; after seven attempts without a gap it is 3/3, and the rest are left
// out.
bool AdCenter::IsLeftOut(AdBlock& block) {
    constexpr int Length = 10;
    const int target = int((1 - block.adProbability) * Length + 0.5f);
    const int remaining = target - block.blocks;
    float chance = float(remaining) / float(Length - block.tries);
    // A chance of 1 stays as it is, since the remaining gaps need every attempt that is left.
    // Otherwise a coef of 0.5 with 3 gaps to go turns 0.3 into 0.3 * 0.125 = 0.0375.
    if (chance < 1)
        chance *= std::pow(block.coef, float(remaining));
    const bool isLeftOut = std::clamp(chance, 0.0f, 1.0f) > Engine::Random::Value();
    block.blocks += isLeftOut;
    // Starting over at ten also keeps the divisor above from reaching 0.
    if (++block.tries == Length)
        block.tries = block.blocks = 0;
    return isLeftOut;
}

}  // namespace Corvane::Service
