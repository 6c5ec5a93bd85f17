#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Vector3.h"

namespace Corvane::Sky {

class BinaryReader;
class BinaryWriter;

/// A named place on a world: a crater, a sea, a mountain.
struct FeatureData {
    Engine::Vector3 loc;  // a unit vector in the body's own frame, 0.4° south of the place itself
    std::string name;
    float drawSize = 0;  // its width in radii of the body, as names are drawn; -1: not known yet
    float lat = 0;       // degrees
    float lon = 0;       // degrees, east
    int32_t kind = 0;    // position of its category
    float realSize = 0;  // km across

    void Save(BinaryWriter& writer) const;
    static FeatureData Load(BinaryReader& reader);

    /// The same place, whatever its figures.
    bool operator==(const FeatureData& other) const {
        return kind == other.kind && name == other.name;
    }
};

/// All places of one kind.
struct Category {
    std::string name;                // "Craters"
    int32_t index = 0;               // in order of first appearance, while a table is converted
    std::string code;                // "AA", as the gazetteer of planetary names has it
    std::vector<int32_t> fdIndexes;  // its features

    void Save(BinaryWriter& writer) const;
    static Category Load(BinaryReader& reader);
};

/// By kind, then by name.
bool FeatureComparer(const FeatureData& a, const FeatureData& b);
bool CategoryComparer(const Category& a, const Category& b);

}  // namespace Corvane::Sky

template <>
struct std::hash<Corvane::Sky::FeatureData> {
    size_t operator()(const Corvane::Sky::FeatureData& feature) const {
        return std::hash<std::string>()(feature.name) * 31 + size_t(feature.kind);
    }
};
