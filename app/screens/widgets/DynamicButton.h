#pragma once

#include <string>

#include "engine/render/Material.h"
#include "ui/toolkit/drawing/Sprite9.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// A button that is as wide as its caption. A new caption fades the old one out, the width glides
/// to it, then it fades in; a second later the background blinks once. A gleam wanders over the
/// caption.
class DynamicButton : public Button {
    ENGINE_CLASS(DynamicButton)

public:
    Engine::Ref<SpriteText> Caption;
    Engine::Ref<Sprite9> BlinkBackground;  // May be missing.
    /// How fast alphas change, a second.
    float interfaceAnimationSpeed = 1;
    bool blinkEnabled = true;

    float TargetAlpha() const { return targetAlpha_; }
    void SetAlpha(float alpha, bool immediately);
    const std::string& CaptionText() const { return captionString_; }
    void SetCaptionText(const std::string& text);
    /// Points; a longer caption is shrunk or cut. Without a limit it gets no wider than the last
    /// one.
    float WidthLimit() const { return widthLimit_; }
    void SetWidthLimit(float width);
    void Blink();
    void UpdateColorTags(const std::string& textColorTag, const std::string& normalColorTag,
                         const std::string& pressedColorTag);

    void OnFrame() override;

private:
    void UpdateCaption();
    void UpdateWidth(float time);
    void UpdateBlink(bool captionWasReady, float time);
    void UpdateShine(float time);

    Engine::Ref<Engine::Material> captionMaterial_;
    float currentCenter_ = 0;  // Of the gleam, in pixels
    float targetAlpha_ = 0;
    float targetAlphaCaption_ = 1;
    float targetWidth_ = 0;    // Points
    float captionLength_ = 0;  // Pixels
    bool captionReady_ = false;
    float blinkTimer_ = 0;  // Seconds to the blink
    float blinkTime_ = 0;   // 1 at its begin, 0 at its end
    std::string captionString_;
    float widthLimit_ = 0;
    bool widthLimitUpdated_ = false;
};

}  // namespace Corvane::Interface
