#pragma once

#include "services/online/PictureProvider.h"

namespace Corvane {

/// Pictures of events: large ones for the longer side of the screen, small ones for a page.
class CalendarImageProvider : public Service::Gallery::PictureProvider {
public:
    using PictureProvider::PictureProvider;

    /// How many pixels a small picture should have.
    int targetThumbWidth = 1;

    std::string imageAttachment(const Service::Gallery::MediaItem& mediaItem,
                                bool isThumb) const override;
};

}  // namespace Corvane
