#include <algorithm>

#include "engine/core/Json.h"
#include "tools/mappacker/Photographs.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Placemarks.h"
#include "tools/planetmaps/Layer.h"
#include "tools/tiles/Worlds.h"

namespace Corvane::Maps {

namespace {

constexpr int ReliefWidth = 8192;
constexpr float Radius = 1737.4f;  // km

/// Rims and peaks are brighter than what lies around them: km for the whole range from black to
/// white. What differs less is only the photograph's grain.
constexpr float HeightOfLight = 1.3f, Grain = 0.012f;

void AddLightAndDark(HeightMap& heights, const Picture& colours) {
    const Picture sharp = colours.Scaled(heights.width, heights.height);
    const Picture blurred =
        sharp.Scaled(heights.width / 12, heights.height / 12).Scaled(heights.width, heights.height);
    for (int y = 0; y < heights.height; ++y) {
        for (int x = 0; x < heights.width; ++x) {
            const float light = std::clamp(sharp.At(x, y).x - blurred.At(x, y).x, -0.1f, 0.1f);
            heights.values[size_t(y) * heights.width + x] +=
                (light - std::clamp(light, -Grain, Grain)) * HeightOfLight / Radius;
        }
    }
}

/// The named craters, the largest first: most of them are the oldest.
std::vector<Placemark> Craters(const std::filesystem::path& sources) {
    constexpr float Smallest = 4, Largest = 300;  // km; the height map has the basins
    std::vector<Placemark> craters = ReadPlacemarks(sources / "marble/moonterrain.kml");
    std::erase_if(craters, [](const Placemark& place) {
        return place.role != "c" || place.size < Smallest || place.size > Largest;
    });
    std::ranges::stable_sort(craters, std::greater(), &Placemark::size);
    return craters;
}

void DigCraters(HeightMap& heights, const std::vector<Placemark>& craters) {
    Globe globe(heights.width, Radius);
    for (size_t i = 0; i < globe.spots.size(); ++i)
        globe.spots[i].height = heights.values[i];
    uint32_t seed = 1;
    for (const Placemark& crater : craters) {
        seed = Hash(seed, 1);
        // The height map knows the shapes of large ones already.
        const float depth = crater.size > 60 ? 0.02f : 0.045f;
        const float sharp = 0.35f + 0.6f * HashFraction(seed);
        Layer::Make({{"crater", crater.name},
                     {"at", {crater.latitude, crater.longitude}},
                     {"diameter", crater.size},
                     {"depth", depth},
                     {"peakFrom", 35},
                     {"peak", crater.size > 25 ? std::max(0.f, 0.5f * (sharp - 0.5f)) : 0},
                     {"sharp", sharp}},
                    seed)
            ->Paint(globe);
    }
    heights = HeightsOf(globe);
}

}  // namespace

std::vector<TileKind> MoonMaps(const std::filesystem::path& sources) {
    Picture colours = MoonColours(sources);
    HeightMap heights = Smoother(WithoutSteps(MoonHeights(sources)), ReliefWidth);
    DigCraters(heights, Craters(sources));
    AddLightAndDark(heights, colours);
    std::vector<TileKind> kinds;
    kinds.push_back({"_MainTex", std::move(colours), 4, ColourQuality, JpegKind::Colours});
    // At the edge of night everybody looks at relief alone.
    constexpr int Quality = ReliefQuality + 6;
    kinds.push_back({"_BumpTex", ReliefOf(heights, MoonRelief), 3, Quality, JpegKind::Even});
    return kinds;
}

}  // namespace Corvane::Maps
