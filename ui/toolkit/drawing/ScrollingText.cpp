/*
 * Runs a text that is too wide by drawing it twice in a row and moving a shift in its material.
 * SetText measures the single text, decides whether it has to run and prepares one round; OnFrame
 * then rests, advances the shift and starts over. OnFrame also calls SetText again when the width
 * has changed or what is drawn no longer fits the need to scroll.
 */
#include "ui/toolkit/drawing/ScrollingText.h"

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"

namespace Corvane::Interface {

using Engine::Material;

ENGINE_REGISTER(ScrollingText, "Corvane.Interface.ScrollingText")

void ScrollingText::Describe(Engine::ClassBuilder<ScrollingText>& c) {
    c.Field("_leftFadeBorder", &ScrollingText::leftFadeBorder)
        .Field("_rightFadeBorder", &ScrollingText::rightFadeBorder)
        .Field("_spaces", &ScrollingText::spaces)
        .Field("_scrollSpeed", &ScrollingText::scrollSpeed)
        .Field("_waitTime", &ScrollingText::waitTime);
}

void ScrollingText::OnCreate() {
    realAlignment_ = HorizontalAlignment();
    // What has no room scrolls; it is never cut.
    TruncateMode = Interface::TruncateMode::DoNothing;
    if (!realText_.empty())  // Set before it was first shown; by now it may be drawn twice.
        SpriteText::SetText(realText_);
    SpriteText::OnCreate();
    UpdateMesh();
    if (const auto shared = Engine::Resources::Load<Material>("Materials/ScrollingText")) {
        // A copy of its own, since shift and fade differ from text to text.
        scrollingMaterial_ = Engine::Make<Material>(*shared);
        SetTextMaterial(scrollingMaterial_);
    } else {
        Engine::Log::Error("ScrollingText: there is no material Materials/ScrollingText");
    }
    // Values set before the material existed were dropped by SetFloat, so the fade has to be set
    // again here.
    SetNeedFade(NeedScrolling());
}

void ScrollingText::SetFloat(const char* property, float value) {
    if (scrollingMaterial_)
        scrollingMaterial_->SetFloat(property, value);
}

void ScrollingText::SetShift(float shift) {
    shift_ = shift;
    SetFloat("_Shift", shift);
}

void ScrollingText::SetNeedFade(bool needFade) {
    SetFloat("_NeedFade", needFade ? 1 : 0);
}

void ScrollingText::SetText(const std::string& text) {
    const std::string value = text;  // It may be one of this text's own.
    realText_ = value;
    textWidth_ = GetTextSizeSimple(value, 0).x * PixelScale();
    SetShift(0);
    if (!NeedScrolling()) {
        SetHorizontalAlignment(realAlignment_);
        SpriteText::SetText(value);
        waitTimeLeft_ = 0;
        SetNeedFade(false);
        return;
    }
    const std::string doubled = value + std::string(std::max(0, spaces), ' ') + value;
    SetHorizontalAlignment(Interface::HorizontalAlignment::Left);
    SpriteText::SetText(doubled);
    // After this way the second copy stands where the first one began, so the jump back to 0 can't
    // be seen. A text of 200 pixels with a gap of 20 is 420 wide when doubled, and the round is
    // 420 - 200 = 220.
    scrollableWidth_ = GetTextSizeSimple(doubled, 0).x * PixelScale() - textWidth_;
    waitTimeLeft_ = waitTime;
    SetNeedFade(true);
}

void ScrollingText::OnFrame() {
    if (TotalWidth() != prevTotalWidth_ || NeedScrolling() != IsScrolling())
        SetText(realText_);
    prevTotalWidth_ = TotalWidth();
    if (!NeedScrolling())
        return;
    SetFloat("_LeftFadeBorder", leftFadeBorder);
    SetFloat("_RightFadeBorder", rightFadeBorder);
    SetFloat("_Width", ScrollingWidth());

    const float frame = Engine::Time::Delta();
    if (waitTimeLeft_ > 0) {
        waitTimeLeft_ -= frame;
        SetShift(0);
        // Once the rest drops below zero, the text moves on in this same frame.
        if (waitTimeLeft_ >= 0)
            return;
    }
    const float next = shift_ + frame * scrollSpeed;
    // The overshoot is dropped: each round begins at exactly 0, after a new rest.
    if (next > scrollableWidth_) {
        SetShift(0);
        waitTimeLeft_ = waitTime;
    } else {
        SetShift(next);
    }
}

}  // namespace Corvane::Interface
