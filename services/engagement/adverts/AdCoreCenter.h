#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/culture/DateTime.h"
#include "services/engagement/adverts/AdLoader.h"
#include "services/engagement/adverts/IInterfaceProvider.h"

namespace Corvane::Service::AdCore {

/// The maker's own adverts: knows one for each place of the program, as the server says, shows it
/// there, and reports how that went. Main thread.
class AdCoreCenter {
public:
    AdCoreCenter(std::shared_ptr<IStatesProvider> statesProvider,
                 std::unique_ptr<IInterfaceProvider> interfaceProvider);
    AdCoreCenter(const AdCoreCenter&) = delete;

    /// False: nothing is shown.
    bool TryToShowAd(const std::string& adUnitIdentifier);
    /// Asks for adverts anew after a long pause.
    void OnApplicationPause(bool paused);

    /// Null when there is none for this place.
    std::shared_ptr<const BaseAd> Ad(const std::string& adUnitId) const;
    bool HasExpiredAds() const;

private:
    bool Offer(const std::shared_ptr<const BaseAd>& ad, AdActionCompletionHandler completion);
    void StartAd(const std::string& adUnitIdentifier, const BaseAd& ad);
    void FinishAd(const std::string& adUnitIdentifier, const BaseAd& ad, const AdAction* action);

    std::unique_ptr<IInterfaceProvider> interfaceProvider_;
    AdLoader loader_;
    AdUnits adUnits_;
    std::optional<Engine::DateTime> pausedAt_;
    std::shared_ptr<AdCoreCenter*> self_;  // An alert may outlive the centre.
    Engine::Subscription adUnitsUpdated_;
};

}  // namespace Corvane::Service::AdCore
