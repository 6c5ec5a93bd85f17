#pragma once

#include <cstdint>
#include <string>

#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

enum class CropMode : int32_t {
    CropAll,          ///< fills the control with pixels of the picture as they are, or enlarged
    CropX,            ///< the whole height; cut at the sides when it is too wide
    CropY,            ///< the whole width; cut above and below when it is too high
    HorizontalBanner  ///< fills the control
};

/// Shows the middle of a picture in the child node "Sprite", cut to this control's size.
class CroppedSprite : public Control {
    ENGINE_CLASS(CroppedSprite)

public:
    Interface::CropMode CropMode = Interface::CropMode::CropAll;

    /// As those of the sprite.
    bool SetTexture(const std::string& folder, const std::string& name);
    bool SetTexture(const Engine::Ref<Engine::Texture>& texture);

    /// The picture's width is divided by it.
    float TextureAspect() const { return textureAspect_; }
    void SetTextureAspect(float aspect) { textureAspect_ = aspect; }
    /// What is shown, in points.
    Engine::Vector2 ImageSize() const;
    /// False while there is no picture.
    bool PrepareTextureSize();

    void OnCreate() override;
    void OnLayout() override;

private:
    void Crop();

    float textureAspect_ = 1;
    Interface::CropMode lastCropMode_ = Interface::CropMode::CropAll;
    Engine::Vector2 textureSize_;  // Pixels
    bool cropRequired_ = true;
    Engine::Vector2 prevSize_;  // Points
    Engine::Ref<SpriteBase> sprite_;
};

}  // namespace Corvane::Interface
