#pragma once

namespace Corvane::Meshes {

/// How much shorter the way between the poles is than that through the equator, of bodies on which
/// it can be seen.
struct Flattening {
    const char* body;
    double value;
};

constexpr Flattening Flattenings[] = {{"Jupiter", 0.0649}, {"Saturn", 0.0980}};

}  // namespace Corvane::Meshes
