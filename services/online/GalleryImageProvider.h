#pragma once

#include "services/online/PictureProvider.h"

namespace Corvane::Service::Gallery {

/// Pictures that fill the width of the screen, and small ones for lists.
class GalleryImageProvider : public PictureProvider {
public:
    using PictureProvider::PictureProvider;

    /// How many pixels a small picture needs at least.
    int targetThumbWidth = 1;

    std::string imageAttachment(const MediaItem& mediaItem, bool isThumb) const override;
};

}  // namespace Corvane::Service::Gallery
