#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/math/Vector2.h"
#include "ui/toolkit/alerts/IPictureProvider.h"

namespace Corvane::Interface {
class Control;
}

namespace Corvane::Service::Gallery {
class PictureProvider;
}

namespace Corvane::Sky {
class IInfoObject;
}

namespace Corvane::Kelvara2 {

class CalendarEvent;
class InfoProvider;
struct InfographicsItemInfo;

// The controls below sit in the panel's template, each under its own name. A panel without them is
// a whole one: their sections aren't offered.

/// "InteriorView": names the layers of an opened planet.
class IInteriorView {
public:
    virtual ~IInteriorView() = default;

    virtual void SetProvider(InfoProvider& provider) = 0;
    /// Gets "MenuInterior" when a name is tapped.
    virtual void SetOwnerButtonClick(std::function<void(const std::string& menuName)> click) = 0;
    /// The slider lies over the names.
    virtual void SetCovered(bool isCovered) = 0;
};

/// "InfographicsList": pictures and rows about one object; a list control.
class IInfographicsList {
public:
    virtual ~IInfographicsList() = default;

    virtual void UpdateTable(const std::vector<InfographicsItemInfo>& items,
                             const std::string& objectName) = 0;
    /// Lets go of the pictures.
    virtual void UnloadContent() = 0;
    virtual Engine::Event<>& ItemClicked() = 0;
};

/// "CalendarObjectView": the events of one object, and a page about each.
class IInfoCalendar {
public:
    virtual ~IInfoCalendar() = default;

    virtual void SetEvents(std::vector<std::shared_ptr<CalendarEvent>> events) = 0;
    /// Back to the list; false while a page still slides.
    virtual bool ShowObjectEvents() = 0;
    /// The units have changed.
    virtual void ResetContent() = 0;
    /// It shows the list.
    virtual bool CantGoBack() const = 0;
    virtual void OnBackButtonPressed() = 0;
};

/// "GalleryList": small pictures in rows; a list control.
class IInfoGalleryGrid {
public:
    virtual ~IInfoGalleryGrid() = default;

    virtual void SetPictureProvider(std::shared_ptr<Interface::IPictureProvider> provider) = 0;
    virtual void SetMediaIds(std::vector<std::string> mediaIds) = 0;
    virtual int PicsInRow() const = 0;
    /// Where a small picture begins, in the viewer's points. Its row must be in view.
    virtual Engine::Vector2 GetPicturePos(int index, const Interface::Control& viewer) const = 0;
    virtual Engine::Vector2 PictureSize() const = 0;
};

/// "RateView": asks for stars along the lower edge.
class IInfoRateStrip {
public:
    virtual ~IInfoRateStrip() = default;

    /// Nobody answered.
    virtual void Close() = 0;
    virtual Engine::Event<>& OnSubmit() = 0;
};

/// "WebWiki": a page of the encyclopaedia.
class IInfoWebView {
public:
    virtual ~IInfoWebView() = default;

    virtual void Init() = 0;
    virtual bool LoadURL(const std::string& url) = 0;
    virtual void SetVisibility(bool visible) = 0;
};

/// How other areas join the information panel. They install their parts each time the layer starts;
/// its end empties this. Main thread.
struct InfoPanelParts {
    /// The events that concern an object, in their order; without it there are none.
    std::function<std::vector<std::shared_ptr<CalendarEvent>>(Sky::IInfoObject& object)>
        CalendarEvents;
    /// Null: no object has pictures.
    std::shared_ptr<Service::Gallery::PictureProvider> Gallery;

    /// What the panel offers in return, once it has been made.
    std::function<void(bool animated)> CloseSlider;
    /// Opens the full-screen viewer at a picture of the grid.
    std::function<void(int imageIndex)> ShowBigGallery;

    static InfoPanelParts& Current();
};

}  // namespace Corvane::Kelvara2
