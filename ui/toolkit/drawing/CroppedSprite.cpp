/*
 * Cuts the middle out of a picture and has a child sprite draw it at a size that suits this
 * control. Setting a texture merely marks the cut as due; OnLayout makes it, and also renews it
 * when the control's size or CropMode has changed. While there is no texture the cut stays due and
 * is tried again at the next layout.
 */
#include "ui/toolkit/drawing/CroppedSprite.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(CroppedSprite, "Corvane.Interface.CroppedSprite")

void CroppedSprite::Describe(Engine::ClassBuilder<CroppedSprite>& c) {
    c.Field("textureAspect", &CroppedSprite::textureAspect_)
        .Field("CropMode", &CroppedSprite::CropMode);
}

void CroppedSprite::OnCreate() {
    Control::OnCreate();
    sprite_ = ControlExtensions::GetChild<SpriteBase>(*this, "Sprite");
    // With a texture size of 1 by 1 the uv fields are shares of the picture, which is what Crop
    // writes.
    if (sprite_)
        sprite_->uv_size = {1, 1};
    else
        ControlExtensions::ReportMissing(*this, "Sprite");
}

bool CroppedSprite::SetTexture(const std::string& folder, const std::string& name) {
    cropRequired_ = true;
    return sprite_ && sprite_->SetTexture(folder, name);
}

bool CroppedSprite::SetTexture(const Engine::Ref<Engine::Texture>& texture) {
    cropRequired_ = true;
    return sprite_ && sprite_->SetTexture(texture);
}

Vector2 CroppedSprite::ImageSize() const {
    return sprite_ ? sprite_->DesignSize : Vector2{};
}

bool CroppedSprite::PrepareTextureSize() {
    const Engine::Ref<Engine::Texture> texture = sprite_ ? sprite_->RealTex() : nullptr;
    if (!texture)
        return false;
    textureSize_ = {float(texture->Width()) / textureAspect_, float(texture->Height())};
    return true;
}

void CroppedSprite::OnLayout() {
    Control::OnLayout();
    const Vector2 points = Size(true);
    if (points != prevSize_ || CropMode != lastCropMode_) {
        cropRequired_ = true;
        prevSize_ = points;
    }
    // A true result also proves that sprite_ exists, so Crop uses it unchecked.
    if (!cropRequired_ || !PrepareTextureSize())
        return;
    Crop();
    cropRequired_ = false;
    lastCropMode_ = CropMode;
}

void CroppedSprite::Crop() {
    const Vector2 picture = textureSize_;
    const Vector2 points = Size(true);
    const Vector2 pixels = points * PixelScale();
    const float aspect = picture.x / picture.y;
    Vector2 cut;             // Pixels of the picture
    Vector2 shown = points;  // Points
    switch (CropMode) {
        case CropMode::CropAll: {
            cut = {std::min(picture.x, pixels.x), std::min(picture.y, pixels.y)};
            const float byWidth = picture.x / pixels.x;
            const float byHeight = picture.y / pixels.y;
            // A picture that is too small is enlarged by its scarcer side: 100 x 50 for 200 x 200
            // pixels has the ratios 0.5 and 0.25, so 0.25 * 200 = 50 by 50 is cut.
            if (std::min(byWidth, byHeight) < 1)
                cut = byWidth > byHeight ? Vector2{byHeight * pixels.x, picture.y}
                                         : Vector2{picture.x, byWidth * pixels.y};
            break;
        }
        case CropMode::CropX:
            // A picture of 200 x 100 in 300 x 100 points is shown whole, 200 wide; in 100 x 100
            // points its middle 100 x 100 is left.
            shown.x = std::min(points.x, points.y * aspect);
            cut = {shown.x / shown.y * picture.y, picture.y};
            break;
        case CropMode::CropY:
            shown.y = std::min(points.y, points.x / aspect);
            cut = {picture.x, shown.y / shown.x * picture.x};
            break;
        case CropMode::HorizontalBanner:
            // The larger ratio keeps the cut inside the picture: 400 x 100 points and a picture of
            // 200 x 100 give 200 x 50.
            cut = points / std::max(points.y / picture.y, points.x / picture.x);
            break;
        default:
            shown = {};
    }
    // Half of what is dropped lies above and half to the left, which centres the cut.
    sprite_->uv_top = (picture.y - cut.y) / (2 * picture.y);
    sprite_->uv_height = cut.y / picture.y;
    sprite_->uv_left = (picture.x - cut.x) / (2 * picture.x);
    sprite_->uv_width = cut.x / picture.x;
    sprite_->DesignSize = shown;
    sprite_->UpdateMesh();
}

}  // namespace Corvane::Interface
