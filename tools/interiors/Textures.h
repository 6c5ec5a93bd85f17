#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Vector3.h"

namespace Corvane::Interiors {

/// A point in a body of radius 1.
struct Spot {
    Engine::Vector3 place;
    float radius;  // its distance from the middle
    float height;  // within its layer, 0 to 1
    uint32_t seed;
};

/// What a material does to the plain colour of its layer.
struct Pattern {
    float shift = 0;        // towards the colour of the outer border, or back
    float light = 0;        // share of brightness that is added
    Engine::Vector3 added;  // sparks and the like
};

/// `texture` is a word of interiors.tsv. Throws when it is unknown.
Pattern PatternAt(const std::string& texture, const Spot& spot);

}  // namespace Corvane::Interiors
