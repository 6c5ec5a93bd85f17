#pragma once

#include <cstdint>

namespace Corvane::Art {

/// Noise that repeats after `columns` and `rows` of its cells, between about −1 and 1.
float TileNoise(float x, float y, int columns, int rows, uint32_t seed);

/// Finer and finer noise over a picture of 1 × 1 that fits its own edges.
float TileLayers(float u, float v, int columns, int rows, int octaves, uint32_t seed);

}  // namespace Corvane::Art
