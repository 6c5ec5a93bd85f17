/*
 * Runs a countdown that ends in one of two ways: the time runs out and the panel closes itself, or
 * the button hands over to the interstitials controller and the panel closes after the advert
 * does. WillOpen sets the state anew for each opening, and OnFrame drives the clock. The
 * controller, adId and adUnit must be set before the button is pressed.
 */
#include "services/engagement/adverts/AdsPanel.h"

#include <cmath>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/texts/StringExtensions.h"
#include "services/engagement/Analytics.h"
#include "services/engagement/adverts/InterstitialsController.h"
#include "services/online/RemoteConfig.h"
#include "ui/texts/Localization.h"

namespace Corvane::Interface {

ENGINE_REGISTER(AdsPanel, "Corvane.Interface.AdsPanel")

void AdsPanel::Describe(Engine::ClassBuilder<AdsPanel>& c) {
    c.Field("caption", &AdsPanel::caption_).Field("showAdButton", &AdsPanel::showAdButton_);
}

namespace {

// Rounds to the nearest second: 29.6 gives "30", and 0.4 already gives "0".
std::string WholeSeconds(float time) {
    return std::to_string(std::lround(time));
}

void LogEvent(const char* action, const std::string& label) {
    Metrics::Analytics::LogEvent({"AdsPanel", action, label, {}, false});
}

}  // namespace

void AdsPanel::Init() {
    isInit_ = true;
    Engine::Log::Info("AdsPanel.Start");
    constexpr float Borders = 40;  // points
    showAdButton_->OnButtonClick.Set([this](Button&) { ShowAd(); });
    auto* label = showAdButton_->GetNode()->GetInChildren<SpriteText>(true);
    showAdButton_->DesignSize.x = label->GetTextWidth(label->Text()) + Borders;
    configFetched_ =
        Service::RemoteConfig::Instance()->OnFetchComplete.Add([this] { UpdateParameters(); });
    // Read at once too, so that the panel need not wait for a fetch to get its time.
    UpdateParameters();
}

void AdsPanel::UpdateParameters() {
    Engine::Log::Info("AdsPanel.UpdateParameters");
    const int time = Service::RemoteConfig::Instance()->GetValue<int>("ads_panel_show_time");
    // Zero or less keeps the time held so far, at first 30 seconds. A countdown that is running
    // doesn't change, since only WillOpen copies showTime_.
    if (time > 0)
        showTime_ = float(time);
}

void AdsPanel::WillOpen() {
    if (!isInit_)
        Init();
    Engine::Log::Info("AdsPanel.WillOpen");
    // An earlier opening may have left the button pressed and hidden.
    isPressed_ = false;
    timeRemaining_ = showTime_;
    showAdButton_->SetActive(true);
    Panel::WillOpen();
}

void AdsPanel::OnFrame() {
    Panel::OnFrame();
    if (timeRemaining_ > 0 && !isPressed_)
        CountDown();
    showAdButton_->BorderMin.y = caption_->DesignSize.y + showAdButton_->DesignSize.y;
}

void AdsPanel::CountDown() {
    // Never below zero: with 0.5 seconds left, a frame of 2 seconds would otherwise show "-2".
    timeRemaining_ = std::max(0.0f, timeRemaining_ - Engine::Time::Delta());
    std::string text = Localization::Localize("COMMON_SHOW_AD_TIMEOUT", "common");
    StringExtensions::ReplaceAll(text, "%S", WholeSeconds(timeRemaining_));
    caption_->SetText(text);
    if (timeRemaining_ > 0)
        return;
    Close();
    LogEvent("Close", "Auto");
}

void AdsPanel::ShowAd() {
    if (!interstitialsController)
        return;
    // Stops the countdown, which would otherwise close the panel while the advert is up.
    isPressed_ = true;
    // Subscribed before the advert is shown, so that its closing can't be missed.
    adClosed_ = interstitialsController->OnAdClosed.Add([this] {
        Close();
        adClosed_.Reset();
    });
    Engine::Log::Info("AdsPanel: ad unit " + adUnit + " passed");
    // The last argument makes the controller show it directly. Without it, the controller could
    // ask for a panel again.
    interstitialsController->ShowInterstitialForced(adId, adUnit, true);
    showAdButton_->SetActive(false);
    caption_->SetText(Localization::Localize("COMMON_AD_OPENING", "common"));
    LogEvent("ShowAd", WholeSeconds(timeRemaining_));
}

void AdsPanel::DidClose() {
    Panel::DidClose();
    // Called after an advert was watched as well as after the time ran out.
    if (DontShowAds)
        DontShowAds();
}

}  // namespace Corvane::Interface
