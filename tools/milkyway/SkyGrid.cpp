/*
 * Turns directions in the picture's frame into cells of a grid of longitude by latitude and back,
 * blurs the grid and reads percentiles from it. Rows near the poles cover less sky, so blurring
 * and sampling both stretch their steps along a row by the cosine that Latitude leads to. Blurred
 * runs along the rows first and then across them, which gives a round spot at the cost of two
 * short passes.
 */
#include "tools/milkyway/SkyGrid.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/maps/Picture.h"

namespace Corvane::MilkyWay {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Half of a bell curve, which adds up to 1 with its other half. `sigma` in cells.
std::vector<float> Bell(float sigma, int longest) {
    // Index 0 is the middle and the curve ends near three sigma: a sigma of 2 gives 8 weights, for
    // distances 0 to 7. `longest` limits the distance, not the count.
    std::vector<float> weights(std::min(int(3 * sigma) + 1, longest) + 1);
    float sum = 0;
    for (size_t i = 0; i < weights.size(); ++i) {
        weights[i] = std::exp(-0.5f * float(i * i) / (sigma * sigma));
        // Weights beside the middle serve both sides, so they count twice in the sum.
        sum += weights[i] * (i ? 2 : 1);
    }
    for (float& weight : weights)
        weight /= sum;
    return weights;
}

}  // namespace

float SkyGrid::Latitude(int y) {
    return (0.5f - (float(y) + 0.5f) / Height) * Pi;
}

SkyGrid::Cell SkyGrid::CellOf(const MathLib::Vector3D& direction) {
    const double latitude = std::asin(std::clamp(-direction.x, -1.0, 1.0));
    const double longitude = std::atan2(direction.y, -direction.z);
    // A longitude of exactly pi gives x = Width, which the remainder below takes back to column 0.
    // The south pole gives y = Height, which has no row to wrap to and is clamped.
    const int x = int(std::floor((longitude / (2 * std::numbers::pi) + 0.5) * Width));
    const int y = int(std::floor((0.5 - latitude / std::numbers::pi) * Height));
    return {(x + Width) % Width, std::clamp(y, 0, Height - 1)};
}

MathLib::Vector3D SkyGrid::DirectionOf(const Cell& cell) {
    const double latitude = Latitude(cell.y);
    const double longitude = ((cell.x + 0.5) / Width - 0.5) * 2 * std::numbers::pi;
    return {-std::sin(latitude), std::cos(latitude) * std::sin(longitude),
            -std::cos(latitude) * std::cos(longitude)};
}

SkyGrid SkyGrid::Blurred(float degrees) const {
    const float sigma = degrees / 360 * Width;
    SkyGrid along, result;
    Maps::ForEachRow(Height, [&](int y) {
        // The limit of half a turn keeps `x - reach + Width` below from getting negative where the
        // cosine is tiny.
        const std::vector<float> bell = Bell(sigma / std::cos(Latitude(y)), Width / 2);
        const int reach = int(bell.size()) - 1;
        // The row is repeated by `reach` cells at both ends, so that the inner loop needs no
        // wrapping.
        std::vector<float> row(Width + 2 * reach);
        for (int x = 0; x < int(row.size()); ++x)
            row[x] = At((x - reach + Width) % Width, y);
        std::vector<float> sums(Width);
        for (int i = -reach; i <= reach; ++i) {
            const float weight = bell[std::abs(i)];
            const float* from = row.data() + reach + i;
            for (int x = 0; x < Width; ++x)
                sums[x] += weight * from[x];
        }
        std::copy(sums.begin(), sums.end(), &along.At(0, y));
    });
    // Cells are equally high in all rows, and 360 degrees over Width equals 180 over Height, so
    // sigma needs no stretching here.
    const std::vector<float> bell = Bell(sigma, Height / 2);
    const int reach = int(bell.size()) - 1;
    Maps::ForEachRow(Height, [&](int y) {
        std::vector<float> sums(Width);
        for (int i = -reach; i <= reach; ++i) {
            // Beyond a pole the opposite half of the sky goes on.
            int row = y + i, shift = 0;
            if (row < 0 || row >= Height) {
                // Row -1 becomes 0 and row 2048 becomes 2047, seen half a turn further on.
                row = row < 0 ? -row - 1 : 2 * Height - row - 1;
                shift = Width / 2;
            }
            const float weight = bell[std::abs(i)];
            for (int x = 0; x < Width; ++x)
                sums[x] += weight * along.At((x + shift) % Width, row);
        }
        std::copy(sums.begin(), sums.end(), &result.At(0, y));
    });
    return result;
}

float SkyGrid::Percentile(float share) const {
    std::vector<float> sample;
    for (int y = 0; y < Height; y += 4) {
        // At latitude 60 degrees about every eighth cell is taken instead of every fourth, so that
        // samples stand for like areas. In row 0 the step exceeds Width and one cell is left.
        const int step = std::max(1, int(4 / std::cos(Latitude(y))));
        for (int x = 0; x < Width; x += step)
            sample.push_back(At(x, y));
    }
    // `share` must lie from 0, the least value, to 1, the greatest.
    const auto place = sample.begin() + long(share * float(sample.size() - 1));
    std::nth_element(sample.begin(), place, sample.end());
    return *place;
}

}  // namespace Corvane::MilkyWay
