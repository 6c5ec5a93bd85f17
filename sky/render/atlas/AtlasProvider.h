#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/render/Texture.h"
#include "sky/render/atlas/PlanetAtlas.h"

namespace Corvane::Sky {

class SolarObject;

/// A row of the list of places.
struct AtlasItem {
    std::string Title;
    std::string Comment;
    bool IsGroup = false;
    bool IsSelectable = false;
    Engine::Ref<Engine::Texture> Icon;
};

/// The atlas of one world at a time, as sections for a list: one for each kind of place, or a
/// single one with what a search found. Main thread.
class AtlasProvider {
public:
    static AtlasProvider& Instance();

    /// Whether names lie on it. The ground of Venus is hidden by clouds.
    static bool HasNames(SolarObject& world);

    void LoadAtlasFor(SolarObject& world);
    /// The radius in Earth radii.
    void LoadAtlasForPlanet(const std::string& planetName, float planetRadius);
    const std::string& PlanetName() const { return planetName; }
    /// Null until one was loaded.
    const PlanetAtlas* CurrentAtlas() const { return _currentAtlas.get(); }

    bool SearchMode() const { return searchMode; }
    /// -1: none is open.
    int CurrentGroup() const { return _currentGroup; }
    void SetCurrentGroup(int group) { _currentGroup = group; }
    std::string GroupTitle() const { return _currentAtlas->GetCategoryByIndex(_currentGroup).name; }

    int GetSectionsCount(int tabIndex = 0) const;
    int GetItemsCount(int section) const;
    const FeatureData& GetFeatureData(int section, int index) const;
    AtlasItem GetAtlasItem(int section, int index) const;
    AtlasItem GetAtlasSection(int index) const;

    /// Finds places of which a word begins with the text. An empty one ends the search.
    void UpdateSearchResults(std::string_view str);

    void SelectItem(int section, int index) const;
    bool ShouldOpenGroup(int section, int index) const;

private:
    std::vector<int32_t> atlasResults;
    bool searchMode = false;
    std::string planetName;
    int _currentGroup = -1;
    std::unique_ptr<PlanetAtlas> _currentAtlas;
};

}  // namespace Corvane::Sky
