/*
 * Makes and keeps the rows of the search and handles what the search view does with them. The
 * constructor creates the tabs and loads them, and they call back for their rows. Rows are made on
 * demand and kept in two maps by object and time: those of the first also enter the shared index,
 * which FilterItems asks, while those of the second only hang below bodies. A chosen row ends in
 * SelectItem, which raises ItemSelected if its object can be shown.
 */
#include "app/screens/search/KelvaraSearchProvider.h"

#include <algorithm>

#include "app/core/scene/SolarScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/screens/search/SearchObjectGroup.h"
#include "app/screens/search/SkySearchTabs.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/EditText.h"

namespace Corvane::Kelvara2 {

using Interface::SearchItem;
using Interface::SearchRow;
using Interface::SearchRows;
using Interface::SearchTab;
using Sky::MissionSolarObject;
using Sky::Objects;
using Sky::SkyObjectType;
using Sky::SolarObject;

namespace {

/// NEAR Shoemaker: the search shows it on its way to Eros and around it, not at launch or landed.
constexpr int Shoemaker = 199600801;

// Compares by the rules of the region's language; being stable, it keeps the order of equal
// titles.
template <class List, class Title>
void SortByTitle(List& list, Title title) {
    const Engine::Culture& culture = Localization::RegionCultureInfo();
    std::ranges::stable_sort(list, [&](const auto& a, const auto& b) {
        return culture.Compare(title(*a), title(*b)) < 0;
    });
}

// Adds nothing when the tag is unknown or the body is in the list already, so a body cannot appear
// twice through this call.
void AddByTag(std::vector<SolarObject*>& bodies, const char* tag) {
    if (SolarObject* body = Objects::Instance().SolarObjectByTag(tag);
        body && !std::ranges::count(bodies, body))
        bodies.push_back(body);
}

}  // namespace

KelvaraSearchProvider::KelvaraSearchProvider()
    : solarScript_(Engine::Node::FindFirst<SolarScript>()) {
    // Rows of an earlier provider would be found beside the new ones.
    Interface::SearchIndex::Clear();
    Tabs.push_back(std::make_unique<SolarSystemSearchTab>(*this));
    Tabs.push_back(std::make_unique<StarsSearchTab>(*this));
    Tabs.push_back(std::make_unique<MissionsSearchTab>(*this));
    // Loading puts rows into the index, so it has to come after the clearing above, which would
    // otherwise wipe them out.
    for (const auto& tab : Tabs)
        tab->Load();
    SearchResults().NothingFoundItem = CreateFakeSearchItem(NOTHING_FOUND, "", "", false);
}

// --- Rows ---

SearchRow KelvaraSearchProvider::GetItem(Sky::SkyObject& object) {
    return GetItem(searchItems_, object, SelectTime::Nothing());
}

SearchRow KelvaraSearchProvider::GetItem(RowMap& rows, Sky::SkyObject& object,
                                         const SelectTime& time) {
    // A new key inserts an empty row, which is filled through this reference; an unordered_map
    // keeps its elements in place when it grows. The time is part of the key, so one object at two
    // dates has two rows.
    SearchRow& row = rows[{object, time}];
    if (row)
        return row;
    row = std::make_shared<KelvaraSearchItem>(object, true, true, time);
    row->isSearchable = true;
    // Tells the maps apart by address. Rows of the other map stay out of the index, or a
    // spacecraft would be found once more for its place below a body. The early return above keeps
    // a known row from being added again.
    if (&rows == &searchItems_)
        AddToSearchableItems(row);
    return row;
}

SearchRows KelvaraSearchProvider::GetMissionItems(SolarObject& body) {
    SearchRows rows;
    for (const LinkedMission& mission : solarScript_->GetMissions(body))
        rows.push_back(GetMissionItem(mission));
    SortByTitle(rows, [](const SearchItem& row) { return row.displayName(); });
    return rows;
}

SearchRow KelvaraSearchProvider::GetMissionItem(const LinkedMission& mission) {
    // Called for its effect: the craft gets a row that can be found by text, at a date that does
    // not depend on the body. The row returned is another one, with the date of this link. A craft
    // linked to two bodies at different dates thus has a row below each.
    GetItem(searchItems_, *mission.Mission, TimeOf(*mission.Mission));
    return GetItem(hierarchyItems_, *mission.Mission, mission.SelectTime);
}

SelectTime KelvaraSearchProvider::TimeOf(MissionSolarObject& mission) {
    // The order of the cases decides: a stationary mission takes the span of its stationary orbit
    // even if its type is Satellite.
    if (mission.IsStationaryMission())
        return SelectTime::ExactOrNothing(mission.StationaryOrbit->startJD,
                                          mission.StationaryOrbit->finishJD);
    if (mission.type() == SkyObjectType::Satellite)
        return SolarScript::TimeInOrbit(mission);
    const auto& flight = mission.baseObject->orbits();
    // Leaves out the first leg and the last two: with six legs, from the start of flight[1] to the
    // finish of flight[3]. The check on the size also keeps the unsigned subtraction from wrapping
    // round.
    if (mission.id == Shoemaker && flight.size() >= 3)
        return SelectTime::ExactOrNothing(flight[1]->startJD, flight[flight.size() - 3]->finishJD);
    return SelectTime::Nothing();
}

SearchRow KelvaraSearchProvider::CreateFakeSearchItem(const std::string& name,
                                                      const std::string& displayName,
                                                      const std::string& comment,
                                                      bool isSelectable) {
    auto row = std::make_shared<KelvaraSearchItem>(
        std::make_unique<SearchObjectGroup>(name, SkyObjectType::None), isSelectable, isSelectable);
    row->SetDisplayName(Localization::Localize(displayName.empty() ? name : displayName));
    row->SetComment(comment.empty() ? "" : Localization::Localize(comment));
    return row;
}

// --- Objects ---

std::vector<SolarObject*> KelvaraSearchProvider::GetObjects(SkyObjectType type) const {
    std::vector<SolarObject*> bodies;
    // Planets keep the order of the scene, with the Sun among them; missing ones come as null and
    // are dropped. The other types are sorted by title.
    if (type == SkyObjectType::Planet) {
        bodies = solarScript_->SunAndPlanets();
        std::erase(bodies, nullptr);
        return bodies;
    }
    for (Sky::SkyObject* object : Objects::Instance().map[type])
        if (auto* body = dynamic_cast<SolarObject*>(object))
            bodies.push_back(body);
    // Added before the sorting, so that Pluto takes its place by title.
    if (type == SkyObjectType::Dwarf)
        AddByTag(bodies, "Pluto");
    SortByTitle(bodies, [](SolarObject& body) { return body.Title(); });
    return bodies;
}

std::vector<SolarObject*> KelvaraSearchProvider::AllParentSolarObjects() const {
    std::vector<SolarObject*> bodies;
    // The order of the types here is also the order of the sections on the spacecraft tab.
    for (const auto type : {SkyObjectType::Planet, SkyObjectType::Dwarf, SkyObjectType::Asteroid,
                            SkyObjectType::Comet}) {
        const std::vector<SolarObject*> more = GetObjects(type);
        bodies.insert(bodies.end(), more.begin(), more.end());
    }
    return bodies;
}

std::vector<SolarObject*> KelvaraSearchProvider::GetMoons(const SolarObject& body) const {
    if (body.name == "Sun")
        return {};
    // Pluto's moons do not come from the scene: Charon is looked up by tag, and the list is empty
    // if it is not there.
    if (body.name != "Pluto")
        return solarScript_->GetMoons(&body);
    std::vector<SolarObject*> moons;
    AddByTag(moons, "Charon");
    return moons;
}

// --- ISearchProvider ---

SearchRows KelvaraSearchProvider::Items() {
    SearchRows rows;
    // The map has no defined order, so callers must not rely on one.
    for (const auto& [key, row] : searchItems_)
        rows.push_back(row);
    return rows;
}

void KelvaraSearchProvider::AddToSearchableItems(const SearchRow& row) {
    Interface::SearchIndex::Instance().AddItem(row);
}

void KelvaraSearchProvider::FilterItems(const std::string& text, SearchRows& result) {
    Interface::SearchIndex::Instance().FindExactSubsting(text, result);
    // Rows stay in the index after their body is gone, so they are sifted out at each search. The
    // cast needs a KelvaraSearchItem, as GetItem makes them; no other kind of row may enter the
    // index.
    std::erase_if(result, [](const SearchRow& row) {
        return !static_cast<const KelvaraSearchItem&>(*row).SkyObject();
    });
}

bool KelvaraSearchProvider::SelectItem(SearchItem& row) {
    if (!row.isAccessible)
        return false;
    if (row.name() == NO_MORE_SATELLITES || row.name() == NOTHING_FOUND)
        return true;
    auto& item = static_cast<KelvaraSearchItem&>(row);
    if (Sky::SkyObject* object = item.SkyObject();
        object && LockObjectManager::IsObjectAvailable(object))
        ItemSelected.Raise(item);
    // True even if nothing was raised because the object is gone or not available; false is kept
    // for rows that are not accessible.
    return true;
}

std::string KelvaraSearchProvider::GetItemTemplatePath(int, int, int) {
    return "Templates/Interface/SearchItem";
}

Interface::SearchColorTags KelvaraSearchProvider::GetColorTags(const SearchItem&,
                                                               const SearchTab&) {
    return {.TitleColorTag = "cellTextColor", .CommentColorTag = "cellBottomTextColor"};
}

Interface::ItemDetailsType KelvaraSearchProvider::GetItemDetailType(const SearchItem& row,
                                                                    const SearchTab& tab) {
    using enum Interface::ItemDetailsType;
    // Among the results a row shows no details, even when it has children in its own tab.
    if (!row.HasChildren() || &tab == &SearchResults())
        return None;
    return row.isSelectable ? SelectableGroup : Group;
}

void KelvaraSearchProvider::SetPlaceHolder(Interface::EditText& editText) {
    using Interface::SpriteText;
    if (auto* text = Interface::ControlExtensions::GetChild<SpriteText>(editText, "PlaceHolder"))
        text->SetText(Localization::Localize("SEARCH"));
}

}  // namespace Corvane::Kelvara2
