/*
 * Draws a sheet of 2 × 2 rocks, each from a seed of its own. Nine rays per pixel run from the
 * viewer into a noisy solid around the origin: DepthAt marches along a ray until IsInside finds
 * the point below Ground. The share of hits becomes the cover, the mean depth becomes the height,
 * and the colour is separate noise.
 */
#include "tools/skyart/Rocks.h"

#include <algorithm>
#include <cmath>

#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"

namespace Corvane::Art {

using Engine::Vector3;
using Maps::Picture;

namespace {

constexpr int Cell = 192;
// Ground reaches 1 at most, so a rock ends within 81 of the 96 pixels from its centre and a gap
// stays between neighbours.
constexpr float Radius = 0.84f;  // of half a cell

/// How far the ground lies from the centre in this direction, about 0.6 to 1.
float Ground(const Vector3& direction, uint32_t seed) {
    // A longer vector gives a lower height: along y the base is 0.93 / 1.3 = 0.72, along x it
    // stays 0.93.
    const Vector3 stretched(direction.x, direction.y * 1.3f, direction.z * 1.15f);
    float height = 0.93f / stretched.Length();
    height += 0.16f * Maps::Noise(direction * 1.6f, seed);
    height += 0.05f * Maps::Layers(direction * 4, 4, seed + 1);
    // Bowls with rims
    const Maps::Cell bowl = Maps::CellAt(direction * 2.4f, seed + 2);
    // One hash per cell keeps or drops a bowl as a whole.
    if (Maps::HashFraction(bowl.id, seed) < 0.6f)
        height -= 0.1f * std::clamp(bowl.edge * 2.2f, 0.f, 1.f);
    // DepthAt starts its rays on the unit sphere, so ground above 1 would be cut off there.
    return std::min(height, 1.f);
}

bool IsInside(const Vector3& point, uint32_t seed) {
    const float distance = point.Length();
    return distance < 1 && distance <= Ground(point / distance, seed);
}

/// The height of the ground towards the viewer above a point of the disc; below 0 beside it.
float DepthAt(float x, float y, uint32_t seed) {
    constexpr float Step = 0.04f;
    if (x * x + y * y >= 1)
        return -1;
    for (float z = std::sqrt(1 - x * x - y * y); z > 0; z -= Step) {
        if (!IsInside({x, y, z}, seed))
            continue;
        // The sample before this one was outside. Six halvings narrow the gap of 0.04 to about
        // 0.0006.
        float inside = z, outside = z + Step;
        for (int i = 0; i < 6; ++i) {
            const float middle = (inside + outside) / 2;
            (IsInside({x, y, middle}, seed) ? inside : outside) = middle;
        }
        return inside;
    }
    return -1;
}

}  // namespace

void MakeRocks(const std::filesystem::path& resources) {
    constexpr int Samples = 3;  // in each direction
    Picture colours(2 * Cell, 2 * Cell), cover(2 * Cell, 2 * Cell), heights(2 * Cell, 2 * Cell);
    Maps::ForEachRow(2 * Cell, [&](int row) {
        for (int column = 0; column < 2 * Cell; ++column) {
            // Seeds 40, 50, 60 and 70, ten apart because the noise also uses the seeds just above.
            // Column 200 in row 10 gets 50.
            const uint32_t seed = 40 + 10 * (column / Cell + 2 * (row / Cell));
            float hits = 0, depth = 0;
            for (int i = 0; i < Samples * Samples; ++i) {
                const float sx = column % Cell + (i % Samples + 0.5f) / Samples;
                const float sy = row % Cell + (i / Samples + 0.5f) / Samples;
                const float z =
                    DepthAt((2 * sx / Cell - 1) / Radius, (1 - 2 * sy / Cell) / Radius, seed);
                hits += z >= 0;
                depth += std::max(z, 0.f);
            }
            const float share = hits / (Samples * Samples);
            const Vector3 place(float(column) / Cell, float(row) / Cell, float(seed));
            const float shade = 0.52f + 0.16f * Maps::Layers(place * 6, 4, seed + 5);
            colours.At(column, row) = Vector3(1.04f, 0.99f, 0.93f) * shade;
            cover.At(column, row) = Vector3::One * share;
            // Misses count as 0, so the height falls off along the outline.
            heights.At(column, row) = Vector3::One * (depth / (Samples * Samples));
        }
    });
    colours.SaveWithAlpha(resources / "Textures/Rocks.png", cover);
    heights.Save(resources / "Textures/RocksHeight.png");
}

}  // namespace Corvane::Art
