#pragma once

#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/widgets/CheckBox.h"

namespace Corvane::Interface {

/// A check box whose new face can be wiped in over the old one, from left to right. Its children
/// "on" and "off" are sprites. A tap switches at once.
class AnimatedCheckBox : public CheckBox {
    ENGINE_CLASS(AnimatedCheckBox)

public:
    /// The part of a texture that a sprite shows.
    struct UvRect {
        float UMin = 0;
        float VMin = 0;
        float Width = 0;
        float Height = 0;

        static UvRect Of(const Sprite& sprite);
        float UMax() const { return UMin + Width; }
        float VMax() const { return VMin + Height; }
        void UpdateSprite(Sprite& sprite) const;
        /// From one share of the width to another.
        void Crop(Sprite& sprite, float left, float right) const;
    };

    void SetOn(bool isOn) override { SetOn(isOn, false); }
    void SetOn(bool isOn, bool withAnimation);

    /// How much of the new face is shown, 0…1.
    float Progress() const { return progress_; }
    void SetProgress(float progress);

    Sprite* OnSprite();
    Sprite* OffSprite();
    const UvRect& OnRect();
    const UvRect& OffRect();
    void SetOnRect(const UvRect& rect);
    void SetOffRect(const UvRect& rect);
    MathLib::AnimatedFloat& ProgressAnimation() { return progressAnimation_; }

    void OnFrame() override;

private:
    struct Face {
        Engine::Ref<Sprite> sprite;
        UvRect rect;
    };

    // Taken at the first question: it may be switched before it is first shown.
    Face& FindFace(Face& face, const char* name);
    void Crop(const Face& face, float left, float right);

    Face onFace_;
    Face offFace_;
    bool isWipedTo_ = false;  // The face that comes in
    MathLib::AnimatedFloat progressAnimation_;
    float progress_ = -1;
    float animationTime_ = 0.25f;  // Seconds
};

}  // namespace Corvane::Interface
