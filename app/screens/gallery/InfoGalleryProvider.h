#pragma once

#include <string>

#include "engine/math/Vector2.h"
#include "services/online/PictureProvider.h"

namespace Corvane::Kelvara2 {

/// Pictures for the information panel: small squares, and a viewer that fills the screen. It makes
/// no difference how the device is turned.
class InfoGalleryProvider : public Service::Gallery::PictureProvider {
public:
    using PictureProvider::PictureProvider;

    /// Of a small picture, in points.
    static Engine::Vector2 ThumbSize();

    /// The largest size that the screen can show; for a small picture one of the same shape that
    /// comes nearest to its pixels. Empty for an item without sizes.
    std::string imageAttachment(const Service::Gallery::MediaItem& mediaItem,
                                bool isThumb) const override;
    std::string dummyResourcePath(bool isThumb) const override;
};

}  // namespace Corvane::Kelvara2
