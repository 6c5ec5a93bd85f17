#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "services/engagement/adverts/IInterstitialAd.h"

namespace Corvane::Service {

/// The adverts for one place, best first: all are loaded, and the first that came is shown. Its
/// events are those of its members, but for failures, which only concern themselves.
class InterstitialWaterfall : public IInterstitialAd {
public:
    explicit InterstitialWaterfall(const std::vector<std::shared_ptr<IInterstitialAd>>& ads);

    /// Gets the unit of the advert that is shown.
    std::function<void(const std::string& unit)> OnShowAd;

    void Refresh() override;
    void LoadAd() override;
    bool IsLoaded() const override;
    bool IsRequested() const override { return true; }
    bool IsPerforming() const override;
    std::string AdUnit() const override;
    void Show() override { Show(""); }
    /// Only the advert of this unit; empty: any.
    void Show(const std::string& unit);
    void Destroy() override;

private:
    struct Member {
        std::shared_ptr<IInterstitialAd> ad;
        bool failed = false;  // or was shown
        std::vector<Engine::Subscription> subscriptions;
    };

    void Follow(Member& member);

    std::vector<Member> ads_;
};

}  // namespace Corvane::Service
