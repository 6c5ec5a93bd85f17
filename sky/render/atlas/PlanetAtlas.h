#pragma once

#include <string>
#include <vector>

#include "sky/render/atlas/FeatureData.h"

namespace Corvane::Sky {

/// The named places of one world, by kind.
class PlanetAtlas {
public:
    /// The name in lower case, the radius in Earth radii. When a file is missing or broken, that
    /// gives an error line and an empty atlas.
    void LoadAtlas(const std::string& planetName, float planetRadius);

    const std::vector<FeatureData>& Features() const { return _data; }
    const std::vector<Category>& Categories() const { return _catData; }
    int CategoriesCount() const { return int(_catData.size()); }
    int FeatureDataCount() const { return int(_data.size()); }
    const Category& GetCategoryByIndex(int index) const { return _catData.at(size_t(index)); }
    int GetItemsCountInCategory(int index) const {
        return int(GetCategoryByIndex(index).fdIndexes.size());
    }
    const FeatureData& GetFeatureDataByIndex(int index) const { return _data.at(size_t(index)); }
    /// The index counts the places of that category.
    const FeatureData& GetFeatureDataByIndexInCategory(int index, int catIndex) const {
        return GetFeatureDataByIndex(GetItemIndexByIndexInCategory(index, catIndex));
    }
    int GetItemIndexByIndexInCategory(int index, int catIndex) const {
        return GetCategoryByIndex(catIndex).fdIndexes.at(size_t(index));
    }
    /// The first of exactly this name; one without name or place when there is none.
    FeatureData GetFeatureDataByName(const std::string& name) const;
    /// The zero vector when there is none.
    void GetLocationCoordinates(const std::string& place, Engine::Vector3& location) const;

    void UpdateLabelSize(double planetRadiusKM);

private:
    void FillCategories();

    std::vector<FeatureData> _data;
    std::vector<Category> _catData;
};

}  // namespace Corvane::Sky
