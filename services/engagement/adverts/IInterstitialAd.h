#pragma once

#include <string>

#include "engine/core/Event.h"

namespace Corvane::Service {

/// An advert that fills the screen, from one unit of an advert network. Each event names the advert
/// that it is about. Main thread.
class IInterstitialAd {
public:
    virtual ~IInterstitialAd() = default;

    Engine::Event<IInterstitialAd&> OnAdLoaded;
    Engine::Event<IInterstitialAd&, const std::string& /*message*/> OnAdFailedToLoad;
    Engine::Event<IInterstitialAd&> OnAdOpening;
    Engine::Event<IInterstitialAd&> OnAdClosed;
    Engine::Event<IInterstitialAd&> OnAdLeavingApplication;

    /// After it was shown or failed: it can be loaded again.
    virtual void Refresh() = 0;
    virtual void LoadAd() = 0;
    virtual bool IsLoaded() const = 0;
    virtual bool IsRequested() const = 0;
    virtual bool IsPerforming() const = 0;
    /// Its name at the network; empty: none.
    virtual std::string AdUnit() const = 0;
    virtual void Show() = 0;
    virtual void Destroy() = 0;
};

}  // namespace Corvane::Service
