/*
 * Serves one loaded atlas to a list through section and row numbers, whose meaning depends on the
 * mode. When browsing, a section is a category and a row a place within it; during a search there
 * is one section, whose rows lead through `atlasResults` to positions in the whole atlas. Loading
 * another atlas ends the search first, and a new search text closes the open group.
 */
#include "sky/render/atlas/AtlasProvider.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

AtlasProvider& AtlasProvider::Instance() {
    // The slot belongs to the application's run, not to the process, so the provider is made on
    // first use in each run.
    static auto& instance = Engine::Application::PerRun<std::unique_ptr<AtlasProvider>>();
    if (!instance)
        instance = std::make_unique<AtlasProvider>();
    return *instance;
}

bool AtlasProvider::HasNames(SolarObject& world) {
    return world.AtlasAvailability() && world.tag() != "Venus";
}

void AtlasProvider::LoadAtlasFor(SolarObject& world) {
    LoadAtlasForPlanet(world.tag(), float(world.baseObject->Radius));
}

void AtlasProvider::LoadAtlasForPlanet(const std::string& name, float planetRadius) {
    planetName = name;
    // Hits are places of the atlas before.
    UpdateSearchResults("");
    _currentAtlas = std::make_unique<PlanetAtlas>();
    // The invariant culture keeps the name the same in every language; Turkish rules would lower
    // "I" to a dotless letter.
    _currentAtlas->LoadAtlas(Engine::Culture::Invariant().ToLower(name), planetRadius);
}

int AtlasProvider::GetSectionsCount(int /*tabIndex*/) const {
    if (!_currentAtlas)
        return 0;
    return searchMode ? 1 : _currentAtlas->CategoriesCount();
}

int AtlasProvider::GetItemsCount(int section) const {
    if (!_currentAtlas)
        return 0;
    return searchMode ? int(atlasResults.size()) : _currentAtlas->GetItemsCountInCategory(section);
}

const FeatureData& AtlasProvider::GetFeatureData(int section, int index) const {
    // With hits {4, 9}, row 1 is feature 9 of the atlas, whatever the section. Unlike the counts,
    // this needs a loaded atlas.
    return searchMode ? _currentAtlas->GetFeatureDataByIndex(atlasResults.at(size_t(index)))
                      : _currentAtlas->GetFeatureDataByIndexInCategory(index, section);
}

AtlasItem AtlasProvider::GetAtlasItem(int section, int index) const {
    return {GetFeatureData(section, index).name, "", false, true, nullptr};
}

AtlasItem AtlasProvider::GetAtlasSection(int index) const {
    return {_currentAtlas->GetCategoryByIndex(index).name, "", true, true, nullptr};
}

void AtlasProvider::UpdateSearchResults(std::string_view str) {
    searchMode = !str.empty();
    _currentGroup = -1;
    atlasResults.clear();
    // Without an atlas the mode still changes, but there are no hits.
    if (!searchMode || !_currentAtlas)
        return;
    for (int i = 0; i < _currentAtlas->FeatureDataCount(); ++i)
        if (Utils::SearchFunction(_currentAtlas->GetFeatureDataByIndex(i).name, str))
            atlasResults.push_back(i);
}

void AtlasProvider::SelectItem(int section, int index) const {
    Engine::Log::Info(fmt::format("AtlasProvider.SelectItem {}-{}, {}", section, index,
                                  GetAtlasItem(section, index).Title));
}

bool AtlasProvider::ShouldOpenGroup(int /*section*/, int /*index*/) const {
    // Rows stand for groups only while browsing with none open; search hits are places already.
    return _currentGroup == -1 && !searchMode;
}

}  // namespace Corvane::Sky
