/*
 * Fills the tabs of the search with rows from the provider. The solar system is a tree, in which
 * the row of a body holds a tab with its moons and missions; stars are a flat list, and spacecraft
 * stand in sections by body. The tabs of dwarfs, asteroids and comets are remembered by type, so
 * an update of the solar objects refills these and leaves the planets' part as it is.
 */
#include "app/screens/search/SkySearchTabs.h"

#include <algorithm>

#include "app/screens/search/KelvaraSearchProvider.h"
#include "app/screens/search/SearchObjectGroup.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/Star.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

using Interface::SearchRow;
using Interface::SearchRows;
using Interface::SearchSection;
using Interface::SearchTab;
using Sky::Objects;
using Sky::SkyObjectType;
using Sky::SolarObject;

template <class T>
void KelvaraSearchTab::AddItems(SearchSection& section, const std::vector<T*>& objects) {
    for (T* object : objects)
        section.AddItem(Provider.GetItem(*object));
}

// --- Solar system ---

SolarSystemSearchTab::SolarSystemSearchTab(KelvaraSearchProvider& provider)
    : KelvaraSearchTab(provider, "SOLAR", true),
      solarObjectsUpdate_(
          Objects::Instance().SolarObjectsUpdate.Add([this](Objects*) { UpdateSolarObjects(); })) {}

bool SolarSystemSearchTab::LoadImpl() {
    SearchSection& section = AddSection();
    for (SolarObject* body : Provider.GetObjects(SkyObjectType::Planet))
        AddSolarObject(section, *body, *this);
    AddGroup(section, "dwarfs", SkyObjectType::Dwarf);
    AddGroup(section, "asteroids", SkyObjectType::Asteroid);
    AddGroup(section, "comets", SkyObjectType::Comet);
    return true;
}

void SolarSystemSearchTab::AddGroup(SearchSection& section, const char* tag, SkyObjectType type) {
    // Accessible but not selectable: the row opens its group and is no object to choose.
    auto group = std::make_shared<KelvaraSearchItem>(std::make_unique<SearchObjectGroup>(tag, type),
                                                     true, false);
    section.AddItem(group);
    SearchTab& tab = group->AddChildren(std::make_unique<SearchTab>(group->displayName()), this);
    tab.AddSection();
    tab.Load();
    // LoadType finds the tab with at(), which throws for an unknown type, and fills its first
    // section. Both must therefore be there before the call below.
    children_[type] = &tab;
    LoadType(type);
}

void SolarSystemSearchTab::AddSolarObject(SearchSection& section, SolarObject& body,
                                          SearchTab& parent) {
    // The provider returns the same row on every call, so it may already carry children from an
    // earlier load.
    const SearchRow row = Provider.GetItem(body);
    section.AddItem(row);
    const std::vector<SolarObject*> moons = Provider.GetMoons(body);
    const SearchRows missions = Provider.GetMissionItems(body);
    if (moons.empty() && missions.empty())
        return;
    // The same tab again after an update: somebody may be looking at it.
    if (row->HasChildren())
        row->Children()->Clear();
    else
        row->AddChildren(std::make_unique<SearchTab>(row->displayName()), &parent).Load();
    SearchTab& tab = *row->Children();
    if (!moons.empty()) {
        SearchSection& below = tab.AddSection(Localization::Localize("SEARCH_SECTION_MOONS"));
        for (SolarObject* moon : moons)
            AddSolarObject(below, *moon, tab);
    }
    if (!missions.empty())
        tab.AddSection(Localization::Localize("SEARCH_SECTION_MISSIONS")).AddItems(missions);
    tab.OnLoaded();
}

void SolarSystemSearchTab::LoadType(SkyObjectType type) {
    SearchTab& tab = *children_.at(type);
    tab[0].Clear();
    for (SolarObject* body : Provider.GetObjects(type))
        AddSolarObject(tab[0], *body, tab);
    tab.OnLoaded();
}

void SolarSystemSearchTab::UpdateSolarObjects() {
    // LoadType only reads children_, so the loop stays valid. The groups are refilled before the
    // results are updated, so that the results can include rows of new bodies.
    for (const auto& [type, tab] : children_)
        LoadType(type);
    Provider.SearchResults().UpdateResults();
    OnLoaded();
}

// --- Stars ---

bool StarsSearchTab::LoadImpl() {
    // Sorts a copy, which leaves the shared list in its order. Smaller magnitudes are brighter, so
    // a star of -1.4 comes before one of 0.5. The cast relies on this list holding nothing but
    // stars.
    std::vector<Sky::SkyObject*> stars = Objects::Instance().map[SkyObjectType::Star];
    std::ranges::stable_sort(stars, {}, [](const Sky::SkyObject* star) {
        return static_cast<const Sky::Star*>(star)->magnitude();
    });
    AddItems(AddSection(), stars);
    return true;
}

// --- Spacecraft ---

bool MissionsSearchTab::LoadImpl() {
    for (SolarObject* body : Provider.AllParentSolarObjects())
        AddMissions(*body);
    return true;
}

void MissionsSearchTab::AddMissions(SolarObject& body) {
    // A body without missions gets no section, but its moons are still visited. Their sections
    // follow directly after that of their body.
    if (const SearchRows missions = Provider.GetMissionItems(body); !missions.empty())
        AddSection(body.Title()).AddItems(missions);
    for (SolarObject* moon : Provider.GetMoons(body))
        AddMissions(*moon);
}

}  // namespace Corvane::Kelvara2
