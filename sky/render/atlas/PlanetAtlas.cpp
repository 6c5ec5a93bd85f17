/*
 * Holds the features and categories of one globe and answers lookups by name. Loading links each
 * category to its features by position in the feature list, then scales the labels to the globe's
 * radius.
 */
#include "sky/render/atlas/PlanetAtlas.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "sky/render/atlas/LocationConverter.h"

namespace Corvane::Sky {

namespace {

constexpr double EarthRadius = 6371;  // km
constexpr float SmallestLabel = 0.005f;

}  // namespace

void PlanetAtlas::LoadAtlas(const std::string& planetName, float planetRadius) {
    try {
        LocationConverter::Atlas atlas = LocationConverter::LoadDataBinary(planetName);
        _data = std::move(atlas.features);
        _catData = std::move(atlas.categories);
        FillCategories();
    } catch (const std::runtime_error& error) {
        Engine::Log::Error(std::string("ERROR: LoadAtlas FileNotLoaded with exception ") +
                           error.what());
        // FillCategories can throw when both lists are already filled, so both are emptied.
        // Lookups then find nothing.
        _data.clear();
        _catData.clear();
    }
    UpdateLabelSize(planetRadius * EarthRadius);
}

void PlanetAtlas::FillCategories() {
    for (size_t i = 0; i < _data.size(); ++i) {
        const int32_t kind = _data[i].kind;
        if (kind < 0 || size_t(kind) >= _catData.size())
            throw Engine::FormatError(fmt::format("{}: expected a kind below {}, got {}",
                                                  _data[i].name, _catData.size(), kind));
        // Positions in _data, so reordering that list would break them.
        _catData[size_t(kind)].fdIndexes.push_back(int32_t(i));
    }
}

void PlanetAtlas::UpdateLabelSize(double planetRadiusKM) {
    // Starts from realSize each time, so it can be repeated for another radius. At 3185.5 km, 10
    // km gives 0.0031, raised to 0.005.
    for (FeatureData& feature : _data)
        feature.drawSize = std::max(SmallestLabel, float(feature.realSize / planetRadiusKM));
}

FeatureData PlanetAtlas::GetFeatureDataByName(const std::string& name) const {
    const auto found = std::ranges::find(_data, name, &FeatureData::name);
    return found == _data.end() ? FeatureData() : *found;
}

void PlanetAtlas::GetLocationCoordinates(const std::string& place,
                                         Engine::Vector3& location) const {
    // Overwritten even when the name is unknown, with the loc of a default FeatureData.
    location = GetFeatureDataByName(place).loc;
}

}  // namespace Corvane::Sky
