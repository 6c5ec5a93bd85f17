/*
 * Shows adverts by place and reports how each one went. The loader fetches the units and hands
 * them over through `AdUnitsUpdated`, which replaces `adUnits_` as a whole. `TryToShowAd` picks
 * from that map, offers the advert to the interface and reports the start; the completion later
 * reports the end and opens the link, if there is one.
 */
#include "services/engagement/adverts/AdCoreCenter.h"

#include <algorithm>

#include "engine/runtime/Clock.h"
#include "services/engagement/OpenURLManager.h"
#include "services/engagement/adverts/AnalyticsFilter.h"
#include "services/online/AppIds.h"

namespace Corvane::Service::AdCore {

using Metrics::Analytics;

AdCoreCenter::AdCoreCenter(std::shared_ptr<IStatesProvider> statesProvider,
                           std::unique_ptr<IInterfaceProvider> interfaceProvider)
    : interfaceProvider_(std::move(interfaceProvider)),
      loader_(std::move(statesProvider)),
      self_(std::make_shared<AdCoreCenter*>(this)) {
    // The subscription comes before the first `FillAdUnits`, so that its answer isn't missed. An
    // answer without units empties the map.
    adUnitsUpdated_ = loader_.AdUnitsUpdated.Add(
        [this](const std::optional<AdUnits>& units) { adUnits_ = units.value_or(AdUnits()); });
    Analytics::Instance()->AddFilter(std::make_shared<AnalyticsFilter>());
    loader_.FillAdUnits();
}

std::shared_ptr<const BaseAd> AdCoreCenter::Ad(const std::string& adUnitId) const {
    const auto unit = adUnits_.find(adUnitId);
    return unit == adUnits_.end() ? nullptr : unit->second.Ad;
}

bool AdCoreCenter::HasExpiredAds() const {
    return std::ranges::any_of(adUnits_, [](const auto& entry) {
        const AdUnit& unit = entry.second;
        return unit.Ad && unit.Ad->IsExpired();
    });
}

bool AdCoreCenter::TryToShowAd(const std::string& adUnitIdentifier) {
    // One expired advert, even at another place, is enough to fetch them anew and show nothing
    // this time.
    if (HasExpiredAds()) {
        loader_.FillAdUnits();
        return false;
    }
    const std::shared_ptr<const BaseAd> ad = Ad(adUnitIdentifier);
    // Holds copies of the identifier and of the shared pointer, so the advert lives on when a new
    // answer replaces `adUnits_` meanwhile. The weak pointer makes a late call do nothing once the
    // centre is gone.
    const auto finish = [=, self = std::weak_ptr(self_)](const AdAction* action) {
        if (const auto center = self.lock())
            (*center)->FinishAd(adUnitIdentifier, *ad, action);
    };
    // The completion built above may hold a null advert, but then it is never handed out.
    if (!ad || !Offer(ad, finish))
        return false;
    StartAd(adUnitIdentifier, *ad);
    return true;
}

bool AdCoreCenter::Offer(const std::shared_ptr<const BaseAd>& ad,
                         AdActionCompletionHandler completion) {
    if (auto text = std::dynamic_pointer_cast<const TextAd>(ad))
        return interfaceProvider_->ShowTextAd(std::move(text), std::move(completion));
    if (auto image = std::dynamic_pointer_cast<const ImageAd>(ad))
        return interfaceProvider_->ShowImageAd(std::move(image), std::move(completion));
    // An advert of none of the three kinds counts as not shown.
    auto video = std::dynamic_pointer_cast<const VideoAd>(ad);
    return video && interfaceProvider_->ShowVideoAd(std::move(video), std::move(completion));
}

void AdCoreCenter::StartAd(const std::string& adUnitIdentifier, const BaseAd& ad) {
    loader_.StartAdImpression(ad);
    Analytics::LogEvent(
        {"AdCoreStartImpression", ad.CampaignId + ":" + ad.AdId, adUnitIdentifier, {}, true});
}

// A null action means that no choice was made, and is reported as "back". The loader gets the
// action's id alone, the analytics "place:back".
void AdCoreCenter::FinishAd(const std::string& adUnitIdentifier, const BaseAd& ad,
                            const AdAction* action) {
    const std::string actionId = action ? action->Id : "back";
    loader_.FinishAdImpression(ad, actionId);
    Analytics::LogEvent({"AdCoreFinishImpression",
                         ad.CampaignId + ":" + ad.AdId,
                         adUnitIdentifier + ":" + actionId,
                         {},
                         true});
    // Opened last, after both reports have been handed over.
    if (action && !action->TargetURL.empty())
        OpenURLManager::Open(Apps::AppIds::ReplaceSelfScheme(action->TargetURL));
}

// Paused at 12:00 and back at 12:11, the adverts are fetched anew; after exactly ten minutes they
// aren't. Without an earlier pause there is no time to compare with, and nothing happens.
void AdCoreCenter::OnApplicationPause(bool paused) {
    constexpr std::chrono::minutes LongPause(10);
    if (paused)
        pausedAt_ = Engine::Clock::UtcNow();
    else if (pausedAt_ && Engine::Clock::UtcNow() - *pausedAt_ > LongPause)
        loader_.FillAdUnits();
}

}  // namespace Corvane::Service::AdCore
