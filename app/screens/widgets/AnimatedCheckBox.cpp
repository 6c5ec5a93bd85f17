/*
 * Switches a check box by cutting its two face sprites at a common edge. SetOn picks the face that
 * comes in and either jumps to full progress or starts an animation, which OnFrame carries on.
 * Each step crops both the texture part and the layout of the sprites, always from the full
 * rectangles remembered in the faces.
 */
#include "app/screens/widgets/AnimatedCheckBox.h"

#include <cmath>

#include "engine/runtime/Time.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

ENGINE_REGISTER(AnimatedCheckBox, "Corvane.Interface.AnimatedCheckBox")

void AnimatedCheckBox::Describe(Engine::ClassBuilder<AnimatedCheckBox>& c) {
    c.Field("_animationTime", &AnimatedCheckBox::animationTime_);
}

AnimatedCheckBox::UvRect AnimatedCheckBox::UvRect::Of(const Sprite& sprite) {
    return {sprite.uv_left, sprite.uv_top, sprite.uv_width, sprite.uv_height};
}

void AnimatedCheckBox::UvRect::UpdateSprite(Sprite& sprite) const {
    sprite.uv_left = UMin;
    sprite.uv_top = VMin;
    sprite.uv_width = Width;
    sprite.uv_height = Height;
}

void AnimatedCheckBox::UvRect::Crop(Sprite& sprite, float left, float right) const {
    // Computed from this full rectangle, not from the sprite's present values, so repeated crops
    // don't add up. With UMin 100 and Width 40, the shares 0.25 to 1 give left 110 and width 30.
    sprite.uv_left = std::lerp(UMin, UMax(), left);
    sprite.uv_width = (right - left) * Width;
}

AnimatedCheckBox::Face& AnimatedCheckBox::FindFace(Face& face, const char* name) {
    if (!face.sprite) {
        face.sprite = ControlExtensions::GetChild<Sprite>(*this, name);
        // Read together with the sprite, before the first crop, while it still shows the whole
        // face. A child that was not found is looked for again next time.
        if (face.sprite)
            face.rect = UvRect::Of(*face.sprite);
    }
    return face;
}

Sprite* AnimatedCheckBox::OnSprite() {
    return FindFace(onFace_, "on").sprite.Get();
}

Sprite* AnimatedCheckBox::OffSprite() {
    return FindFace(offFace_, "off").sprite.Get();
}

const AnimatedCheckBox::UvRect& AnimatedCheckBox::OnRect() {
    return FindFace(onFace_, "on").rect;
}

const AnimatedCheckBox::UvRect& AnimatedCheckBox::OffRect() {
    return FindFace(offFace_, "off").rect;
}

void AnimatedCheckBox::SetOnRect(const UvRect& rect) {
    // The lookup comes first, so that finding the sprite later doesn't replace the given
    // rectangle. The sprite changes at the next SetProgress.
    FindFace(onFace_, "on").rect = rect;
}

void AnimatedCheckBox::SetOffRect(const UvRect& rect) {
    FindFace(offFace_, "off").rect = rect;
}

void AnimatedCheckBox::SetOn(bool isOn, bool withAnimation) {
    progressAnimation_.StopAnimation();
    CheckBox::SetOn(isOn);
    isWipedTo_ = isOn;
    // Both faces are needed during a wipe; the crop gives the unseen one no width. Asking for them
    // here also fills the faces that Crop reads.
    for (Sprite* sprite : {OnSprite(), OffSprite()}) {
        if (sprite)
            sprite->SetActive(true);
    }
    if (withAnimation) {
        progressAnimation_.StartAnimation(1, 0, MathLib::Curve::NonLinear, animationTime_);
        // Applied at once, so the start of the wipe doesn't wait for the next OnFrame.
        SetProgress(progressAnimation_.Current());
    } else {
        SetProgress(1);
    }
}

void AnimatedCheckBox::OnFrame() {
    if (progressAnimation_.Processing())
        SetProgress(progressAnimation_.Update(Engine::Time::Delta()));
}

void AnimatedCheckBox::SetProgress(float progress) {
    progress_ = progress;
    // The faces share the edge: at 0.25 of a box 40 points wide, the new one takes the left 10 and
    // the old one the right 30.
    Crop(isWipedTo_ ? onFace_ : offFace_, 0, progress);
    Crop(isWipedTo_ ? offFace_ : onFace_, progress, 1);
}

void AnimatedCheckBox::Crop(const Face& face, float left, float right) {
    if (!face.sprite)
        return;
    const float width = DesignSize.x;
    // Width and both borders always add up to the full width, so each part stays in its place.
    face.sprite->DesignSize.x = (right - left) * width;
    face.sprite->BorderMin.x = left * width;
    face.sprite->BorderMax.x = (1 - right) * width;
    face.rect.Crop(*face.sprite, left, right);
    face.sprite->UpdateMesh();
}

}  // namespace Corvane::Interface
