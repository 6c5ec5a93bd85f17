#include "tools/maps/Noise.h"

#include <algorithm>
#include <cmath>

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr uint32_t HashStart = 0x9E3779B9u;

uint32_t Mixed(uint32_t h, uint32_t value) {
    h ^= value;
    h *= 0x85EBCA6Bu;
    h ^= h >> 13;
    h *= 0xC2B2AE35u;
    return h ^ h >> 16;
}

/// The slope of one lattice corner along the way to the point.
float Slope(uint32_t hash, float x, float y, float z) {
    // The twelve directions to the edges of a cube, four of them twice.
    const uint32_t h = hash & 15;
    const float u = h < 8 ? x : y;
    const float v = h < 4 ? y : h == 12 || h == 14 ? x : z;
    return ((h & 1) ? -u : u) + ((h & 2) ? -v : v);
}

float Mix(float a, float b, float t) {
    return a + (b - a) * t;
}

}  // namespace

float Fade(float t) {
    return t * t * t * (t * (t * 6 - 15) + 10);
}

float Smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

uint32_t Hash(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    return Mixed(Mixed(Mixed(Mixed(HashStart, a), b), c), d);
}

float HashFraction(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    return (Hash(a, b, c, d) >> 8) / 16777216.f;
}

float Noise(const Vector3& p, uint32_t seed) {
    const float fx = std::floor(p.x), fy = std::floor(p.y), fz = std::floor(p.z);
    const auto ix = static_cast<int32_t>(fx), iy = static_cast<int32_t>(fy),
               iz = static_cast<int32_t>(fz);
    const float x = p.x - fx, y = p.y - fy, z = p.z - fz;
    const float u = Fade(x), v = Fade(y), w = Fade(z);
    // Corners of one edge share the beginning of their hash: Hash(ix + dx, iy + dy, iz + dz, seed).
    const uint32_t sides[] = {Mixed(HashStart, ix), Mixed(HashStart, ix + 1)};
    const uint32_t edges[2][2] = {{Mixed(sides[0], iy), Mixed(sides[0], iy + 1)},
                                  {Mixed(sides[1], iy), Mixed(sides[1], iy + 1)}};
    const auto corner = [&](int dx, int dy, int dz) {
        return Slope(Mixed(Mixed(edges[dx][dy], iz + dz), seed), x - dx, y - dy, z - dz);
    };
    const auto side = [&](int dz) {
        return Mix(Mix(corner(0, 0, dz), corner(1, 0, dz), u),
                   Mix(corner(0, 1, dz), corner(1, 1, dz), u), v);
    };
    return Mix(side(0), side(1), w);
}

float Layers(const Vector3& point, int octaves, uint32_t seed) {
    float sum = 0, strength = 1, all = 0;
    Vector3 p = point;
    for (int i = 0; i < octaves; ++i) {
        sum += strength * Noise(p, seed + i);
        all += strength;
        strength *= 0.5f;
        p = p * 2.03f + Vector3{17.1f, 5.3f, 11.7f};
    }
    return 1.6f * sum / all;
}

float Ridges(const Vector3& point, int octaves, uint32_t seed) {
    float sum = 0, strength = 1, all = 0;
    Vector3 p = point;
    for (int i = 0; i < octaves; ++i) {
        const float crest = 1 - std::min(1.f, 2 * std::abs(Noise(p, seed + i)));
        sum += strength * crest * crest;
        all += strength;
        strength *= 0.5f;
        p = p * 2.03f + Vector3{3.7f, 13.9f, 7.1f};
    }
    return sum / all;
}

Vector3 NoiseVector(const Vector3& point, int octaves, uint32_t seed) {
    return {Layers(point, octaves, seed), Layers(point, octaves, seed + 101),
            Layers(point, octaves, seed + 202)};
}

Cell CellAt(const Vector3& p, uint32_t seed) {
    const auto ix = static_cast<int32_t>(std::floor(p.x)),
               iy = static_cast<int32_t>(std::floor(p.y)),
               iz = static_cast<int32_t>(std::floor(p.z));
    float nearest = 1e9f, second = 1e9f;
    uint32_t id = 0;
    Vector3 toCentre;
    for (int dx = -1; dx <= 1; ++dx)
        for (int dy = -1; dy <= 1; ++dy)
            for (int dz = -1; dz <= 1; ++dz) {
                const uint32_t cell = Hash(ix + dx, iy + dy, iz + dz, seed);
                const Vector3 centre{ix + dx + HashFraction(cell, 1),
                                     iy + dy + HashFraction(cell, 2),
                                     iz + dz + HashFraction(cell, 3)};
                const float distance = (centre - p).Length();
                if (distance < nearest) {
                    second = nearest;
                    nearest = distance;
                    id = cell;
                    toCentre = centre - p;
                } else {
                    second = std::min(second, distance);
                }
            }
    return {id, (second - nearest) / 2, toCentre};
}

}  // namespace Corvane::Maps
