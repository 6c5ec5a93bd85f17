/*
 * Colours a globe by how far each spot stands above or below the mean height around it. MeansOf
 * blurs a copy of the heights with Blurred, and Paint turns the difference, in km, into a weight
 * for the paint. The means are finished before the first spot is painted, so painting cannot feed
 * back into them.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

namespace {

/// Means over `half` values to each side. A row of the map closes round the globe, a column ends.
std::vector<float> Blurred(const std::vector<float>& line, int half, bool round) {
    const int count = int(line.size());
    // Keeps the window shorter than the line, so that a wrapped index passes the start or the end
    // at most once. Needs two or more values.
    half = std::min(half, count / 2 - 1);
    // C++ keeps the sign of a remainder, hence the added count: of 512 values, index -3 becomes
    // 509.
    const auto at = [&](int i) {
        return line[round ? (i + count) % count : std::clamp(i, 0, count - 1)];
    };
    std::vector<float> means(count);
    double sum = 0;
    for (int i = -half; i <= half; ++i)
        sum += at(i);
    for (int i = 0; i < count; ++i) {
        means[i] = float(sum / (2 * half + 1));
        // The window slides by one value, so the cost does not grow with its width.
        sum += at(i + half + 1) - at(i - half);
    }
    return means;
}

/// Paints by height over the surroundings: dust gathers in hollows, ice shines on crests.
class Relief : public Layer {
public:
    explicit Relief(const Json& d)
        : size_(d.at("relief")),
          from_(Number(d, "from", 0)),
          to_(Number(d, "to", -0.5)),
          patches_(Number(d, "patches", 0)),
          paint_(d) {}

    void Paint(Globe& globe) const override {
        const std::vector<float> means = MeansOf(globe);
        ForEachRow(globe.height, [&](int y) {
            for (int x = 0; x < globe.width; ++x) {
                Spot& spot = globe.At(x, y);
                // Heights are in radii; from here on they are in km.
                float above = (spot.height - means[size_t(y) * globe.width + x]) * globe.radius;
                // The noise is scaled by the signed range, so patches_ means the same for narrow
                // and wide ranges: 0.5 over 0 to -0.5 km turns a noise of 0.4 into -0.1 km.
                if (patches_ > 0)
                    above += patches_ * (to_ - from_) *
                             Layers(spot.pattern * (4 * globe.radius / size_), 5, 55);
                paint_.On(spot, Smooth(from_, to_, above), globe.radius);
            }
        });
    }

private:
    /// Twice, for a blur without corners.
    std::vector<float> MeansOf(const Globe& globe) const {
        std::vector<float> means = HeightsOf(globe).values;
        const float pixel = std::numbers::pi_v<float> * globe.radius / globe.height;
        // A quarter of size_ to each side, because two passes add up. With a radius of 1000 km and
        // 1024 rows a pixel is 3.07 km; 100 km then give 8, and both passes together reach over 33
        // rows, about 101 km.
        const int half = std::max(1, int(size_ / pixel / 4));
        for (int pass = 0; pass < 2; ++pass) {
            ForEachRow(globe.height, [&](int y) {
                const auto row = means.begin() + ptrdiff_t(y) * globe.width;
                const auto& place = globe.spots[size_t(y) * globe.width].place;
                // The cosine of the latitude: pixels narrow towards the poles, so at 60° the
                // window takes twice as many. The lower limit keeps the division finite at the
                // pole.
                const float level = std::max(std::hypot(place.x, place.z), 0.02f);
                std::ranges::copy(Blurred({row, row + globe.width}, int(half / level), true), row);
            });
            ForEachRow(globe.width, [&](int x) {
                std::vector<float> column(globe.height);
                for (int y = 0; y < globe.height; ++y)
                    column[y] = means[size_t(y) * globe.width + x];
                // At the poles the end value is repeated instead of wrapping.
                column = Blurred(column, half, false);
                for (int y = 0; y < globe.height; ++y)
                    means[size_t(y) * globe.width + x] = column[y];
            });
        }
        return means;
    }

    float size_;       // km over which the surroundings are measured
    float from_, to_;  // km above them
    float patches_;    // How much chance has a say
    Maps::Paint paint_;
};

}  // namespace

std::unique_ptr<Layer> MakeRelief(const Json& description) {
    return std::make_unique<Relief>(description);
}

}  // namespace Corvane::Maps
