#include "tools/planetmaps/Painting.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

namespace {

/// Crests a little lighter, hollows a little darker: dust gathers there and less sky is seen.
/// Without it, craters vanish at noon.
void ShadeHollows(Globe& globe, float strength) {
    std::vector<float> mean(globe.spots.size());
    const int reach = std::max(1, globe.width / 400);
    ForEachRow(globe.height, [&](int y) {
        for (int x = 0; x < globe.width; ++x) {
            float sum = 0;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx)
                    sum += globe
                               .At((x + dx * reach + globe.width) % globe.width,
                                   std::clamp(y + dy * reach, 0, globe.height - 1))
                               .height;
            mean[size_t(y) * globe.width + x] = sum / 9;
        }
    });
    ForEachRow(globe.height, [&](int y) {
        for (int x = 0; x < globe.width; ++x) {
            Spot& spot = globe.At(x, y);
            const float crest =
                (spot.height - mean[size_t(y) * globe.width + x]) * globe.width / reach;
            // Softly: hard outlines look like drawn circles.
            spot.colour *= 1 + 0.35f * strength * crest / (1 + std::abs(crest));
        }
    });
}

}  // namespace

Globe PaintGlobe(const Json& description, int width) {
    Globe globe(width ? width : description.at("width").get<int>(), description.at("radius"));
    uint32_t seed = Hash(static_cast<uint32_t>(description.value("seed", 1)));
    for (const Json& layer : description.at("layers"))
        Layer::Make(layer, seed = Hash(seed, 1))->Paint(globe);
    ShadeHollows(globe, Number(description, "hollows", 0.5));
    return globe;
}

}  // namespace Corvane::Maps
