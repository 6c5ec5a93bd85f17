/*
 * Shows the splash and fades it out on request. Show's completion waits for the next Layout, while
 * Hide only sets a flag, after which OnFrame takes one fade step per frame until the alpha is used
 * up.
 */
#include "app/core/startup/LoadingControl.h"

#include <algorithm>

#include "app/core/startup/SplashFade.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2::LoadingScreen {

ENGINE_REGISTER(Corvane::Kelvara2::LoadingScreen::LoadingControl, "LoadingControl")

void LoadingControl::Describe(Engine::ClassBuilder<LoadingControl>& c) {
    c.Field("loadingCamera", &LoadingControl::loadingCamera_)
        .Field("message", &LoadingControl::message_);
}

void LoadingControl::Hide(Completion completion) {
    hideCompletion_ = std::move(completion);
    alphaLaunch_ = true;
}

void LoadingControl::OnFrame() {
    if (loadingCamera_)
        loadingCamera_->SetOrthographicSize(float(Engine::Screen::Height()) * 0.5f);
    if (alphaLaunch_)
        FadeOut();
    Layout(nullptr);
}

void LoadingControl::FadeOut() {
    // With only depth cleared, the picture drawn by other cameras shows through the fading splash.
    if (loadingCamera_)
        loadingCamera_->SetClear(Engine::ClearMode::DepthOnly);
    StepSplashFade(splashAlpha_);
    alpha = splashAlpha_;
    HidePicture();
    if (splashAlpha_ > 0)
        return;
    if (loadingCamera_)
        loadingCamera_->GetNode()->SetActive(false);
    // The field is emptied before the call, so the completion runs once even though alphaLaunch_
    // stays set and FadeOut can be reached again.
    if (const Completion completion = std::exchange(hideCompletion_, nullptr))
        completion();
}

/// Fifty frames are many seconds on a slow computer: there the picture and the message are gone
/// earlier than the control. At usual rates this changes nothing.
void LoadingControl::HidePicture() {
    constexpr float LongestStep = 0.1f;  // A single long frame must not swallow the fade.
    timeToFade_ = std::max(0.0f, timeToFade_ - std::min(Engine::Time::Delta(), LongestStep));
    // Also keeps the division below from dividing by zero.
    if (splashAlpha_ <= 0)
        return;
    // With 0.3 seconds left and splashAlpha_ at 0.6 a picture gets 0.5; with 0.9 seconds left the
    // quotient is 1.5 and is held at 1.
    for (int i = 0; i < GetNode()->ChildCount(); ++i)
        if (auto* picture = GetNode()->Child(i)->Get<Control>())
            picture->alpha = std::min(1.0f, timeToFade_ / FadeTime / splashAlpha_);
}

void LoadingControl::Layout(Control* parent) {
    Control::Layout(parent);
    if (message_) {
        // The shorter side keeps the text within the screen either way up: 1000 pixels at scale 2
        // with borders of 20 leave 460.
        const int side = std::min(Engine::Screen::Width(), Engine::Screen::Height());
        message_->SetExpectedWidth(float(side) / PixelScale() - message_->BorderMin.x -
                                   message_->BorderMax.x);
    }
    if (const Completion completion = std::exchange(showCompletion_, nullptr))
        completion();
}

}  // namespace Corvane::Kelvara2::LoadingScreen
