/*
 * Shows a picture sharp at first and blurred as text covers it. Each image update renews the
 * blurred copy, and each layout frames both sprites alike and fades the sharp one by modeProgress,
 * so the copy shows through.
 */
#include "app/calendar/info/InfoCalendarPicture.h"

#include <algorithm>

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(Corvane::Interface::InfoCalendarPicture, "Corvane.Interface.InfoCalendarPicture")
void InfoCalendarPicture::Describe(Engine::ClassBuilder<InfoCalendarPicture>& c) {
    c.Field("blurImageSprite", &InfoCalendarPicture::blurImageSprite_);
}

void InfoCalendarPicture::OnCreate() {
    // Subscribed before the base class starts, so that an update raised in its OnCreate is also
    // heard.
    updated_ = imageUpdated.Add([this] { UpdateBlur(); });
    GalleryPicture::OnCreate();
}

void InfoCalendarPicture::UpdateBlur() {
    const auto& copy = blur_.Update(imageSprite->RealTex());
    blurImageSprite_->SetActive(copy != nullptr);
    if (!copy)
        return;
    copy->SetWrap(Engine::WrapMode::Clamp);
    blurImageSprite_->SetTexture(copy);
}

void InfoCalendarPicture::OnLayout() {
    Control::OnLayout();
    const Vector2 image = ImageSize();
    if (!imageSprite || !imageSprite->ActualMaterial() || image.x == 0 || size.x == 0 ||
        size.y == 0)
        return;
    const Vector2 pixels(image.x / size.x,
                         image.y / size.y);  // of the picture for one of the screen
    // A 400x200 picture in a 100x100 control gives pixels (4, 2) and extent (2.2, 1.1) at progress
    // 0, (2, 1) at 1.
    const Vector2 extent = pixels / std::min(pixels.x, pixels.y) * (1.1f - 0.1f * modeProgress);
    for (SpriteBase* sprite : {imageSprite.Get(), blurImageSprite_.Get()}) {
        // Spares the mesh a rebuild when neither extent nor size has changed.
        if (sprite->uv_size == extent && sprite->DesignSize == Size(true))
            continue;
        sprite->uv_size = extent;
        sprite->uv_left = (extent.x - 1) / 2;
        sprite->uv_top = (extent.y - 1) / 2;
        sprite->Anchor = {anchor::CENTER, anchor::CENTER};
        sprite->DesignSize = Size(true);
        sprite->UpdateMesh();
    }
    imageSprite->alpha = 1 - modeProgress;
}

}  // namespace Corvane::Interface
