#pragma once

#include <functional>
#include <string>

#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Service {
class InterstitialsController;
}

namespace Corvane::Interface {

/// Announces an advert that fills the screen: counts the seconds down and offers to see it at once.
/// When they are over, it closes without one. Nothing in this program opens it.
class AdsPanel : public Panel {
    ENGINE_CLASS(AdsPanel)

public:
    // What the button shows; without a controller it does nothing.
    Service::InterstitialsController* interstitialsController = nullptr;
    std::string adId, adUnit;
    /// The panel has closed.
    std::function<void()> DontShowAds;

    void OnFrame() override;
    void OnBackButtonPressed() override {}

protected:
    void WillOpen() override;
    void DidClose() override;

private:
    void Init();
    void UpdateParameters();
    void CountDown();
    void ShowAd();

    Engine::Ref<SpriteText> caption_;
    Engine::Ref<Button> showAdButton_;
    float showTime_ = 30;  // seconds
    float timeRemaining_ = 0;
    bool isPressed_ = false;
    bool isInit_ = false;
    Engine::Subscription configFetched_, adClosed_;
};

}  // namespace Corvane::Interface
