#pragma once

#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Interface {

/// One line of text. When it is wider than its control it runs round and round, with a rest before
/// each round, and fades at both ends. Lengths are pixels.
class ScrollingText : public SpriteText {
    ENGINE_CLASS(ScrollingText)

public:
    float leftFadeBorder = 0;
    float rightFadeBorder = 0;
    int spaces = 0;         // Between the two copies
    float scrollSpeed = 0;  // A second
    float waitTime = 0;     // Seconds

    /// While it runs, `Text` answers what is drawn: the text twice, with the gap between.
    void SetText(const std::string& text) override;

    bool NeedScrolling() const { return textWidth_ > TotalWidth(); }
    bool IsScrolling() const { return Text() != realText_; }

    float Shift() const { return shift_; }
    void SetShift(float shift);
    float MinShift() const { return 0; }
    float MaxShift() const { return scrollableWidth_; }
    float TotalWidth() const { return size.x; }
    /// Without the fades.
    float ScrollingWidth() const { return size.x - leftFadeBorder - rightFadeBorder; }

    void OnCreate() override;
    void OnFrame() override;

private:
    void SetNeedFade(bool needFade);
    void SetFloat(const char* property, float value);

    float shift_ = 0;
    float scrollableWidth_ = 0;  // The gap and one copy
    float textWidth_ = 0;
    float waitTimeLeft_ = 0;
    float prevTotalWidth_ = 0;
    std::string realText_;
    Interface::HorizontalAlignment realAlignment_ = Interface::HorizontalAlignment::Left;
    Engine::Ref<Engine::Material> scrollingMaterial_;
};

}  // namespace Corvane::Interface
