/*
 * Picks an attachment by width: the one nearest to the screen's, or the narrowest that still has
 * `targetThumbWidth`.
 */
#include "services/online/GalleryImageProvider.h"

#include "engine/runtime/Screen.h"

namespace Corvane::Service::Gallery {

std::string GalleryImageProvider::imageAttachment(const MediaItem& mediaItem, bool isThumb) const {
    const MathLib::Vector2I full = NearestWidth(mediaItem, Engine::Screen::Width());
    MathLib::Vector2I small = full;
    // Of 200, 400 and 1080, a target of 300 ends at 400; if none fits, `full` stays.
    for (const MathLib::Vector2I& size : mediaItem.Sizes)
        if (targetThumbWidth <= size.x && size.x <= small.x)
            small = size;
    return MediaItem::AttachmentId(isThumb ? small : full);
}

}  // namespace Corvane::Service::Gallery
