#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/screens/infographics/InfographicsItemInfo.h"
#include "engine/core/Event.h"

namespace Corvane::Service::Gallery {
class PictureProvider;
}

namespace Corvane::Sky {
class IInfoObject;
struct MissionData;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class CalendarEvent;

/// Calls the provider's `OnInfoItemOpen`.
using OnInfoItemOpenDelegate = std::function<void(const std::string& infoItem)>;

/// What the information panel tells: which object it describes, all that there is to say about it,
/// and which of its sections is open. A section goes by an identifier ("Interior"), its row in the
/// panel by a menu name ("MenuInterior"); the mode is the menu name of the open section, empty for
/// none. Each change of the mode raises `SceneLinks::InfoModeChanged`, and the sky follows. Main
/// thread.
class InfoProvider {
public:
    static InfoProvider& Instance();
    InfoProvider() = default;
    InfoProvider(const InfoProvider&) = delete;

    /// Gives a panel the way to report that a section was opened.
    void Init(OnInfoItemOpenDelegate& handler);
    /// Reads everything anew; with `resetCurrentObject` for what is selected now.
    void UpdateData(bool resetCurrentObject);

    // The object and its mode

    /// Null when nothing is described.
    Sky::IInfoObject* InfoObject() const { return iObject_; }
    const std::string& InfoMode() const { return infoMode_; }
    void SetInfoMode(const std::string& menuName);
    void OnInfoItemOpen(const std::string& menuName);
    /// What is selected lies over the present object until `RemoveInfoObject`.
    void AddInfoObject();
    /// True when an object remains.
    bool RemoveInfoObject();
    /// What is selected.
    Sky::IInfoObject* NextInfoObject() const;
    /// Something else is selected than is described.
    bool ShowInfoButton() const;
    std::string InfoButtonCaption() const;

    std::string Title() const;
    std::string Tag() const;
    /// Empty: none.
    std::string GalleryTag() const;
    /// Earth radii; 0 for what is no body of the solar system.
    float Radius() const;
    bool Allowed3D() const;
    std::string LocalizeItem(const std::string& menuName) const;

    // Content of the present object. `UpdateData` fills it, others only read.

    std::string generalInfoBody, interiorBody, mythBody;
    std::string mythLink, wikiUrlString;
    std::vector<std::string> figuresKeys, figuresValues;  // of the same length
    std::vector<InfographicsItemInfo> infographicsItemsInfo;
    std::vector<const Sky::MissionData*> objectMissions;
    std::vector<std::shared_ptr<CalendarEvent>> calendarEvents;
    std::vector<std::string> facts;  // No object of this program has any.
    /// Identifiers of the sections that have content, in their order.
    std::vector<std::string> availableItems;

    bool IsInfoItemAvailable(std::string_view identifier) const;
    bool IsInteriorAvailable() const { return IsInfoItemAvailable("Interior"); }
    bool HasImagesInInfographics() const;
    bool FactsAvailable() const { return !facts.empty(); }
    std::string GetFact() const;
    /// This is a moment to ask for a rating.
    bool RateAvailable() const;

    /// The pictures of the present object are known.
    Engine::Event<> PopulateGallery;
    /// Null: there are no pictures at all.
    std::shared_ptr<Service::Gallery::PictureProvider> GalleryProvider() const;

    /// Raised when `UpdateData` is about to change the object.
    Engine::Event<> ShowPanelOnCameraAnimationDone;

    /// Goes to a spacecraft, at the time when it came to the present object.
    void MissionItemSelected(const Sky::MissionData& item);
    /// The person moved the camera; facts stay away for a moment.
    void InfoCameraUserAction();
    double InfoCameraLastActionTime() const { return infoCameraLastActionTime_; }

private:
    struct Described {
        Sky::IInfoObject* object;
        std::string mode;  // last used with it
    };

    void UpdateCurrentObject();
    void UpdateGenInfo();
    void UpdateFigures();
    void UpdateInfographics();
    void UpdateMyth();
    void UpdateWikiLink();
    void UpdateGallery();
    void UpdateInterior();
    void UpdateMissions();
    void UpdateCalendar();
    void UpdateAvailableItems();

    std::vector<Described> stack_;  // the last one is the present object
    Sky::IInfoObject* iObject_ = nullptr;
    std::string infoMode_;
    double infoCameraLastActionTime_ = 0;
};

}  // namespace Corvane::Kelvara2
