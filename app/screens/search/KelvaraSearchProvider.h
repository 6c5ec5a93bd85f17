#pragma once

#include <unordered_map>
#include <vector>

#include "app/core/scene/LinkedMission.h"
#include "app/core/scene/TimedSkyObject.h"
#include "app/screens/search/KelvaraSearchItem.h"
#include "ui/search/SearchProvider.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Kelvara2 {

class SolarScript;

/// What the search knows of the sky: the solar system, the stars and the spacecraft, each on a tab
/// of its own, with one row for an object and the date at which it is shown.
class KelvaraSearchProvider : public Interface::SearchProvider {
public:
    static constexpr const char* NOTHING_FOUND = "NOTHING_FOUND";
    static constexpr const char* NO_MORE_SATELLITES = "NO_MORE_SATELLITES";

    using RowMap = std::unordered_map<TimedSkyObject, Interface::SearchRow>;

    /// The sky must be there: bodies, stars and spacecraft.
    KelvaraSearchProvider();

    /// The row that a person has chosen.
    Engine::Event<KelvaraSearchItem&> ItemSelected;

    // Rows

    /// At the clock's date.
    Interface::SearchRow GetItem(Sky::SkyObject& object);
    /// Made when the map has none yet; those of the first map are found by their texts.
    Interface::SearchRow GetItem(RowMap& rows, Sky::SkyObject& object, const SelectTime& time);
    /// What has flown to the body, by title.
    Interface::SearchRows GetMissionItems(Sky::SolarObject& body);
    Interface::SearchRow GetMissionItem(const LinkedMission& mission);
    /// A text in place of an object; a key of the table "main", or the name itself.
    static Interface::SearchRow CreateFakeSearchItem(const std::string& name,
                                                     const std::string& displayName,
                                                     const std::string& comment, bool isSelectable);

    // Objects

    std::vector<Sky::SolarObject*> GetObjects(Sky::SkyObjectType type) const;
    /// All that go round the Sun, and itself.
    std::vector<Sky::SolarObject*> AllParentSolarObjects() const;
    std::vector<Sky::SolarObject*> GetMoons(const Sky::SolarObject& body) const;

    // ISearchProvider

    Interface::SearchRows Items() override;
    void AddToSearchableItems(const Interface::SearchRow& row) override;
    void FilterItems(const std::string& text, Interface::SearchRows& result) override;
    bool SelectItem(Interface::SearchItem& row) override;
    bool GetPlayClickOnItemAudio(int, int, int) override { return false; }
    std::string GetItemTemplatePath(int, int, int) override;
    Interface::SearchColorTags GetColorTags(const Interface::SearchItem& row,
                                            const Interface::SearchTab& tab) override;
    Interface::ItemDetailsType GetItemDetailType(const Interface::SearchItem& row,
                                                 const Interface::SearchTab& tab) override;
    void SetPlaceHolder(Interface::EditText& editText) override;

private:
    /// At which date the search shows a spacecraft.
    static SelectTime TimeOf(Sky::MissionSolarObject& mission);

    Engine::Ref<SolarScript> solarScript_;
    RowMap searchItems_;     // found by their texts
    RowMap hierarchyItems_;  // spacecraft below the bodies that they went to
};

}  // namespace Corvane::Kelvara2
