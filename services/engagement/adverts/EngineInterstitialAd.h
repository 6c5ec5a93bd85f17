#pragma once

#include <utility>

#include "services/engagement/adverts/IInterstitialAd.h"

namespace Corvane::Service {

/// An advert of the engine's own advert service. There is no such service here: none ever loads.
class EngineInterstitialAd : public IInterstitialAd {
public:
    explicit EngineInterstitialAd(std::string adUnit) : adUnit_(std::move(adUnit)) {}

    void Refresh() override {}
    void LoadAd() override {}
    bool IsLoaded() const override { return false; }
    bool IsRequested() const override { return true; }
    bool IsPerforming() const override { return false; }
    std::string AdUnit() const override { return adUnit_; }
    void Show() override {}
    void Destroy() override {}

private:
    std::string adUnit_;
};

}  // namespace Corvane::Service
