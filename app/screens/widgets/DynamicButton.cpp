/*
 * Animates a button in steps, driven by OnFrame from targets that the setters leave behind. A
 * changed caption fades out, is replaced at zero alpha, lets the width glide and then fades in;
 * the blink waits until that is over. The caption's own material carries the gleam, and it must
 * exist before a caption is measured, since its length is written there.
 */
#include "app/screens/widgets/DynamicButton.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

using MathLib::MathEx::go_to;

ENGINE_REGISTER(DynamicButton, "Corvane.Interface.DynamicButton")

void DynamicButton::Describe(Engine::ClassBuilder<DynamicButton>& c) {
    c.Field("Caption", &DynamicButton::Caption)
        .Field("BlinkBackground", &DynamicButton::BlinkBackground)
        .Field("interfaceAnimationSpeed", &DynamicButton::interfaceAnimationSpeed)
        .Field("blinkEnabled", &DynamicButton::blinkEnabled);
}

namespace {

constexpr float BlinkPause = 1;      // Seconds between a caption and its blink
constexpr float BlinkSpeed = 2;      // A blink takes half a second.
constexpr float WidthSpeed = 10;     // Share of the way, a second
constexpr float LeastWidthStep = 5;  // Points, before the speed
constexpr float GleamWidth = 20;     // Points

void SetColorTag(Control* control, const std::string& tag) {
    // The cast yields null for a missing control as well as for one without a color tag, so both
    // are passed over.
    if (auto* colored = dynamic_cast<Colored*>(control))
        colored->colorTag = tag;
}

}  // namespace

void DynamicButton::SetAlpha(float newAlpha, bool immediately) {
    targetAlpha_ = newAlpha;
    // Otherwise OnFrame moves alpha towards the target.
    if (immediately)
        alpha = newAlpha;
}

void DynamicButton::SetCaptionText(const std::string& text) {
    // Setting the same text again must not start another fade.
    if (captionString_ == text)
        return;
    captionString_ = text;
    // Only starts the fade; the old text stays in Caption until UpdateWidth finds it invisible.
    targetAlphaCaption_ = 0;
}

void DynamicButton::SetWidthLimit(float width) {
    if (widthLimit_ == width)
        return;
    widthLimit_ = width;
    widthLimitUpdated_ = true;
}

void DynamicButton::Blink() {
    // Setting the full time again restarts a running blink. UpdateBlink counts it down.
    if (blinkEnabled)
        blinkTime_ = 1;
}

void DynamicButton::UpdateColorTags(const std::string& textColorTag,
                                    const std::string& normalColorTag,
                                    const std::string& pressedColorTag) {
    SetColorTag(Caption.Get(), textColorTag);
    SetColorTag(GetComponent(normal.Get()), normalColorTag);
    SetColorTag(GetComponent(pressed.Get()), pressedColorTag);
}

void DynamicButton::OnFrame() {
    if (!Caption)
        return;
    const float time = Engine::Time::Delta();
    if (!captionMaterial_) {
        const auto original = Engine::Resources::Load<Engine::Material>("Materials/TextExperiment");
        if (!original)
            throw Engine::IoError("DynamicButton: Materials/TextExperiment is missing");
        // A copy for this button alone: its gleam values would otherwise change the shared
        // material.
        captionMaterial_ = Engine::Make<Engine::Material>(*original);
        // From points to pixels: at a pixel scale of 2 the width is 40.
        captionMaterial_->SetFloat("_Width", GleamWidth * Caption->PixelScale());
        Caption->SetTextMaterial(captionMaterial_);
    }
    // While nobody sees it, nothing has to glide.
    const bool isHidden =
        alpha == 0 && (Caption->Text() != captionString_ || DesignSize.x != targetWidth_);
    // A new limit is applied even to a visible caption, and the width jumps. With an empty caption
    // the flag stays set until there is text.
    if ((isHidden || widthLimitUpdated_) && !captionString_.empty()) {
        UpdateCaption();
        widthLimitUpdated_ = false;
        DesignSize.x = targetWidth_;
    }
    // Runs before the caption's fade, so that a width that has just arrived starts the fade-in in
    // the same frame.
    UpdateWidth(time);
    const bool arrived = go_to(Caption->alpha, targetAlphaCaption_, time * interfaceAnimationSpeed);
    go_to(alpha, targetAlpha_, time * interfaceAnimationSpeed);
    UpdateBlink(arrived && targetAlphaCaption_ == 1, time);
    UpdateShine(time);
}

void DynamicButton::UpdateWidth(float time) {
    if (Caption->Text() != captionString_) {
        // The text is exchanged only at zero alpha. Until then the old width stays, and the glide
        // begins in the next frame.
        if (Caption->alpha == 0)
            UpdateCaption();
        return;
    }
    // The speed follows the distance: 200 points to go and a frame of 0.016 seconds move 32
    // points. The least step keeps 50 points a second near the end, so the width arrives instead
    // of creeping.
    const float step = std::max(std::abs(targetWidth_ - DesignSize.x), LeastWidthStep);
    if (go_to(DesignSize.x, targetWidth_, step * WidthSpeed * time))
        targetAlphaCaption_ = 1;
}

void DynamicButton::UpdateCaption() {
    // The limit is set before the text is measured; the button's target width then follows from
    // the caption's width.
    Caption->SetExpectedWidth(widthLimit_);
    Caption->SetText(captionString_);
    Caption->DesignSize.x = Caption->EvenSize(Caption->WholePixel(Caption->RealTextWidth()));
    targetWidth_ = sufficient_size(false, true).x;
    captionLength_ = Caption->DesignSize.x * Caption->PixelScale();
    captionMaterial_->SetFloat("_Length", captionLength_);
    UIUtils::ColorizeRecursively(
        GetNode(), [](const std::string& key) { return Styles::Instance().ColorByKey(key); });
}

void DynamicButton::UpdateBlink(bool captionWasReady, float time) {
    // Any interruption clears the ready state, so the whole pause runs again afterwards.
    if (!captionWasReady || alpha != 1 || !BlinkBackground) {
        captionReady_ = false;
        return;
    }
    if (!captionReady_) {
        captionReady_ = true;
        blinkTimer_ = BlinkPause;
    }
    // True only in the frame in which the timer runs out: 0.01 left and a frame of 0.016 blink
    // now, then the timer is negative and stays so until the caption is ready anew.
    if (blinkTimer_ > 0 && blinkTimer_ <= time)
        Blink();
    blinkTimer_ -= time;
    if (!go_to(blinkTime_, 0, time * BlinkSpeed))
        BlinkBackground->alpha = 2 * std::min(blinkTime_, 1 - blinkTime_);
}

void DynamicButton::UpdateShine(float time) {
    // Without a visible caption the gleam goes back to its start.
    if (captionLength_ == 0 || Caption->alpha == 0) {
        currentCenter_ = 0;
        return;
    }
    const int way = std::max(Engine::Screen::Width(), Engine::Screen::Height());
    // The way is the longer screen side, crossed in about four seconds: 1920 pixels at 480 a
    // second. The remainder starts it over.
    currentCenter_ = std::fmod(currentCenter_ + time * float(way / 4), float(way));
    // Shifts the way so that its middle meets the caption's: with 1920 and a caption of 200
    // pixels, 960 becomes 100.
    captionMaterial_->SetFloat("_Center", currentCenter_ - (float(way) - captionLength_) * 0.5f);
}

}  // namespace Corvane::Interface
