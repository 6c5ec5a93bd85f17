/*
 * Prepares height maps and pictures of worlds for cutting. Heights kept as bytes can be freed of
 * their steps within the rounding error, resampled with a cubic spline to another width, and
 * turned into relief colours. Columns wrap round the globe, while rows stop at the poles. Another
 * function picks the source of a world's maps by its name.
 */
#include "tools/tiles/Worlds.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Corvane::Maps {

namespace {

/// Weights of four neighbours for a place between the middle two: a cubic B-spline.
std::array<float, 4> SplineWeights(float t) {
    // The weights sum to one: t = 0 gives 1/6, 4/6, 1/6, 0, so even a place on an old one is
    // blended with its neighbours.
    const float s = 1 - t;
    return {s * s * s / 6, (3 * t * t * t - 6 * t * t + 4) / 6, (3 * s * s * s - 6 * s * s + 4) / 6,
            t * t * t / 6};
}

}  // namespace

HeightMap WithoutSteps(const HeightMap& heights) {
    constexpr int Rounds = 12;
    const float highest = *std::ranges::max_element(heights.values);
    const float half = highest / 255 / 2;  // of a step: so far off may the kept height be
    HeightMap smooth = heights;
    for (int round = 0; round < Rounds; ++round) {
        // Each round reads a copy, so no row sees values that another has already changed.
        const HeightMap before = smooth;
        const auto at = [&](int x, int y) {
            return before.values[size_t(std::clamp(y, 0, before.height - 1)) * before.width +
                                 (x + before.width) % before.width];
        };
        ForEachRow(heights.height, [&](int y) {
            for (int x = 0; x < heights.width; ++x) {
                const float mean = (at(x - 1, y) + at(x + 1, y) + at(x, y - 1) + at(x, y + 1)) / 4;
                const size_t i = size_t(y) * heights.width + x;
                // The bounds come from the original heights, not the last round, so twelve rounds
                // can't drift: with a highest of 255, a 10 stays within 9.5 and 10.5.
                smooth.values[i] =
                    std::clamp(mean, heights.values[i] - half, heights.values[i] + half);
            }
        });
    }
    return smooth;
}

HeightMap Smoother(const HeightMap& heights, int width) {
    HeightMap finer{width, width / 2, std::vector<float>(size_t(width) * width / 2)};
    const float step = float(heights.width) / width;
    ForEachRow(finer.height, [&](int row) {
        const float y = (row + 0.5f) * step - 0.5f, top = std::floor(y);
        const auto down = SplineWeights(y - top);
        for (int column = 0; column < width; ++column) {
            // Places are middles of cells: from 4 to 8 columns, column 0 lies at -0.25, between
            // old columns 3 and 0.
            const float x = (column + 0.5f) * step - 0.5f, left = std::floor(x);
            const auto across = SplineWeights(x - left);
            float sum = 0;
            for (int j = 0; j < 4; ++j) {
                const int from = std::clamp(int(top) - 1 + j, 0, heights.height - 1);
                for (int i = 0; i < 4; ++i) {
                    // Adding the width first keeps the remainder from being negative.
                    const int at = (int(left) - 1 + i + heights.width) % heights.width;
                    sum += heights.values[size_t(from) * heights.width + at] * across[i] * down[j];
                }
            }
            finer.values[size_t(row) * width + column] = sum;
        }
    });
    return finer;
}

Picture ReliefOf(const HeightMap& heights, float strength) {
    Picture relief = NormalsOf(heights, strength);
    ForEachRow(relief.Height(), [&](int y) {
        for (int x = 0; x < relief.Width(); ++x) {
            Engine::Vector3& slope = relief.At(x, y);
            // With this blue, one of the three parts into which JPEG divides colours is even, and
            // takes no room.
            slope.z = 0.338f * slope.x + 0.662f * slope.y;
        }
    });
    return relief;
}

std::vector<TileKind> MapsOf(const std::string& world, const std::filesystem::path& sources) {
    if (world == "Moon")
        return MoonMaps(sources);
    if (world == "Earth")
        return EarthMaps(sources);
    return DrawnMaps(world);
}

}  // namespace Corvane::Maps
