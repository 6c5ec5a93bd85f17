#pragma once

namespace Corvane::Meshes {

/// Edges of a planet's rings, in radii of the planet as the object database has them.
struct RingSize {
    const char* name;
    double innerKm, outerKm, planetKm;
    float Inner() const { return static_cast<float>(innerKm / planetKm); }
    float Outer() const { return static_cast<float>(outerKm / planetKm); }
};

constexpr RingSize Rings[] = {{"SaturnRings", 74658, 136775, 58232},
                              {"UranusRings", 41840, 51150, 25362}};

}  // namespace Corvane::Meshes
