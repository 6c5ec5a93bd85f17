/*
 * Picks the attachment whose width is nearest to the longer side of the screen, so the choice
 * doesn't depend on orientation, or to `targetThumbWidth`.
 */
#include "services/online/CalendarImageProvider.h"

#include <algorithm>

#include "engine/runtime/Screen.h"

namespace Corvane {

using Service::Gallery::MediaItem;

std::string CalendarImageProvider::imageAttachment(const MediaItem& mediaItem, bool isThumb) const {
    const int longerSide = std::max(Engine::Screen::Width(), Engine::Screen::Height());
    return MediaItem::AttachmentId(
        NearestWidth(mediaItem, isThumb ? targetThumbWidth : longerSide));
}

}  // namespace Corvane
