#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ui/toolkit/alerts/GalleryPicture.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Kelvara2 {

/// Shows the picture of a page on the whole screen. The viewer itself is shared with the other
/// panels; while its template is missing, nothing happens.
class CalendarPictureViewer {
public:
    /// Makes the viewer as a part of the page, asleep.
    void Make(Interface::Control& page, std::shared_ptr<Interface::IPictureProvider> provider,
              Interface::ScaleMode mode, std::function<void()> close);

    bool IsOpen() const;
    /// Grows out of the small picture, and shrinks back to it.
    void Show(const std::string& imageId, const Interface::Control& picture);
    void Hide(const Interface::Control& picture);

private:
    /// The picture's corner in the viewer's points.
    Engine::Vector2 CornerOf(const Interface::Control& picture) const;

    Engine::Ref<Interface::Control> viewer_;
};

}  // namespace Corvane::Kelvara2
