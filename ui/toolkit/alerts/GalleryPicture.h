#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "ui/toolkit/alerts/IPictureProvider.h"
#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

/// How a picture fits its control. The modes "TO" something follow `modeProgress` from 0 to 1;
/// "PIXELPERF" is one pixel of the picture for one of the screen.
enum class ScaleMode : int32_t {
    SCALE_FILL,  ///< at its own size, in the middle
    ASPECT_FILL,
    ASPECT_FIT,
    ASPECT_FILL_TO_FIT,
    ASPECT_FILL_TO_FIT_CALINFO,  ///< begins a tenth larger
    ASPECT_FILLPIXELPERF,
    ASPECT_FILLPIXELPERF_TO_FIT,
    ASPECT_FILLPIXELPERF_TO_FIT_CALINFO  ///< as it is
};

/// Shows a picture of a gallery: first a placeholder, then the small picture, and, when it is asked
/// for, the full one.
class GalleryPicture : public Control {
    ENGINE_CLASS(GalleryPicture)

public:
    /// Another texture is shown.
    Engine::Event<> imageUpdated;
    std::function<void(const std::string& imageId)> OnPictureClick;
    float modeProgress = 0;
    Engine::Ref<SpriteBase> imageSprite;

    void Initialize(std::shared_ptr<IPictureProvider> provider, const std::string& imageId,
                    bool isThumbMasked);

    /// Empty: the placeholder stays.
    const std::string& ImageId() const { return imageId_; }
    void SetImageId(const std::string& imageId);
    /// False asks for the full picture.
    bool IsThumb() const { return isThumb_; }
    void SetIsThumb(bool isThumb);
    bool HasMedia() const;

    ScaleMode ImageMode() const { return imageMode_; }
    void SetImageMode(ScaleMode mode);
    /// Of the texture, in pixels; zero while there is none.
    Engine::Vector2 ImageSize() const { return imageSize_; }
    void SetImageSize(Engine::Vector2 size);

    Engine::Ref<Engine::Material> ImageMaterial();
    const Engine::Ref<Engine::Material>& MaskMaterial() const { return maskMaterial_; }
    bool IsThumbMasked() const { return isThumbMasked_; }

    /// Lets go of the picture, but not of the placeholder, which all share.
    void DestroyTexture();

    void OnCreate() override;
    void OnClick(Engine::Vector2 pos) override;
    void OnLayout() override;

private:
    enum class Shown { Nothing, Dummy, Thumb, Image };

    void ResetToDummy();
    void Request(bool isThumb);
    void ThumbUpdate(const std::string& mediaId, const Engine::Ref<Engine::Texture>& texture);
    void ImageUpdate(const std::string& mediaId, const Engine::Ref<Engine::Texture>& texture);
    bool Show(const std::string& mediaId, const Engine::Ref<Engine::Texture>& texture, Shown kind);
    void UseMaterial(Shown kind);
    void Fit(ScaleMode mode);

    std::string imageId_;
    std::shared_ptr<IPictureProvider> pictureProvider_;
    bool isThumb_ = true;
    ScaleMode imageMode_ = ScaleMode::SCALE_FILL;
    Engine::Vector2 imageSize_;
    Engine::Ref<Engine::Material> imageMaterial_;
    Engine::Ref<Engine::Material> maskMaterial_;
    bool isThumbMasked_ = false;
    Shown shown_ = Shown::Nothing;
};

}  // namespace Corvane::Interface
