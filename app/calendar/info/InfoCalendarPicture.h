#pragma once

#include "ui/toolkit/alerts/GalleryPicture.h"
#include "ui/toolkit/alerts/PictureBlur.h"

namespace Corvane::Interface {

/// A picture of the gallery that fills its control, over a blurred copy of itself. The more text
/// covers it (`modeProgress`, 0 to 1), the more only the copy is seen.
class InfoCalendarPicture : public GalleryPicture {
    ENGINE_CLASS(InfoCalendarPicture)

public:
    void OnCreate() override;
    void OnLayout() override;

private:
    void UpdateBlur();

    Engine::Ref<SpriteBase> blurImageSprite_;
    PictureBlur blur_;
    Engine::Subscription updated_;
};

}  // namespace Corvane::Interface
