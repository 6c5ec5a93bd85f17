#pragma once

#include <cstdint>

#include "engine/math/Vector3.h"

namespace Corvane::Maps {

/// Well-mixed bits of any numbers: the only source of chance here, so a map is always the same.
uint32_t Hash(uint32_t a, uint32_t b = 0, uint32_t c = 0, uint32_t d = 0);
/// From 0 to 1.
float HashFraction(uint32_t a, uint32_t b = 0, uint32_t c = 0, uint32_t d = 0);

/// From 0 to 1 without a corner at either end; `Fade` is even without a bend there.
float Smooth(float from, float to, float value);
float Fade(float t);

/// Smooth noise between about −1 and 1, with waves of length 1.
float Noise(const Engine::Vector3& point, uint32_t seed);

/// Noise with finer and finer waves, each half as strong; between about −1 and 1.
float Layers(const Engine::Vector3& point, int octaves, uint32_t seed);

/// The same with sharp crests, from 0 (valleys) to 1 (crests).
float Ridges(const Engine::Vector3& point, int octaves, uint32_t seed);

/// Three independent noises, to displace a point with.
Engine::Vector3 NoiseVector(const Engine::Vector3& point, int octaves, uint32_t seed);

/// Space cut into irregular cells of size 1.
struct Cell {
    uint32_t id;
    float edge;              // Distance to the nearest border, roughly
    Engine::Vector3 centre;  // From the point to its centre
};
Cell CellAt(const Engine::Vector3& point, uint32_t seed);

}  // namespace Corvane::Maps
