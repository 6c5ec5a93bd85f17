#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"
#include "engine/scene/Component.h"
#include "services/engagement/adverts/IInterstitialAd.h"

namespace Corvane::Service {

class AdCenter;
class InterstitialWaterfall;

/// Adverts of outside networks that fill the screen: which are there for each place, and whether
/// one may be shown. No network is enabled in this program, so that there is never one to show; a
/// build with networks overrides `MakeAd`. Main thread.
class InterstitialsController {
public:
    /// What a network calls one of its adverts.
    struct AdUnit {
        enum class Types : int32_t { NETWORK = 0, ENGINE = 1 };

        Types Type = Types::NETWORK;
        std::string ID;
        std::string Name;
        bool UsePanel = false;  // announces itself on an `AdsPanel`

        bool operator==(const AdUnit& other) const { return Type == other.Type && ID == other.ID; }
    };

    /// The units for one place, best first.
    struct AdInfo {
        std::string adID;
        std::vector<AdUnit> adUnits;

        bool operator==(const AdInfo&) const = default;
    };

    struct Settings {
        std::function<void()> OnBeforeAdShow, OnAfterAdShow;
        float TimeoutBeforeAd = 1, TimeoutAfterAd = 0;  // seconds
        /// Runs the pauses before and after an advert; without it, there are none.
        Engine::Ref<Engine::Component> Caller;
        std::function<void(InterstitialsController&, const std::string& adID, const AdUnit&)>
            OpenAdPanel;
    };

    InterstitialsController();
    explicit InterstitialsController(Settings settings);
    /// Remembers how long this session was.
    virtual ~InterstitialsController();

    /// Somebody closed an advert.
    Engine::Event<> OnAdClosed;

    /// From here on the server's rules hold.
    void CreateAdCenter();
    const std::map<std::string, AdInfo>& AdInfos() const { return adInfos_; }
    /// Empty: none.
    std::string LoadedAdUnit(const std::string& adID) const;
    bool CanShowAd(const AdInfo& info);
    void TryToShowInterstitial(const AdInfo& info, const std::string& unitID, bool immediately);
    void ShowInterstitialForced(const std::string& adID, const std::string& unitID,
                                bool immediately);
    /// False while an advert is on the screen.
    bool CanBeDestroyed() const;

protected:
    /// Null: this kind isn't enabled.
    virtual std::shared_ptr<IInterstitialAd> MakeAd(AdUnit::Types type, const std::string& unitID);

private:
    void LoadInfos();
    void RequestInterstitials();
    void RequestInterstitial(const std::string& adID);
    std::shared_ptr<InterstitialWaterfall> CreateWaterfall(const AdInfo& info);
    std::shared_ptr<IInterstitialAd> GetOrCreateAd(AdUnit::Types type, const std::string& unitID);
    void DestroyInterstitials();

    Settings settings_;
    std::unique_ptr<AdCenter> adCenter_;
    std::map<std::string, AdInfo> adInfos_;
    std::map<std::string, std::shared_ptr<InterstitialWaterfall>> interstitials_;
    std::vector<Engine::Subscription> closed_;  // An advert on the screen may outlive this.
    std::map<std::string, std::shared_ptr<IInterstitialAd>> adUnitToAd_;
    std::optional<int> quitCheck_;
    Engine::Subscription rulesUpdated_;
};

}  // namespace Corvane::Service
