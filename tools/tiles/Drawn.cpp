#include "engine/core/Json.h"
#include "tools/planetmaps/Layer.h"
#include "tools/planetmaps/Painting.h"
#include "tools/tiles/Worlds.h"

namespace Corvane::Maps {

namespace {

Picture ColoursOf(const Globe& globe) {
    Picture colours(globe.width, globe.height);
    for (int y = 0; y < globe.height; ++y)
        for (int x = 0; x < globe.width; ++x)
            colours.At(x, y) = globe.spots[size_t(y) * globe.width + x].colour;
    return colours;
}

/// Only what the ordinary map is too coarse for comes from the fine one: nothing changes its colour
/// when tiles take over.
void KeepColours(Picture& fine, const Picture& ordinary) {
    const Picture same = ordinary.Scaled(fine.Width(), fine.Height());
    const Picture blurred =
        fine.Scaled(ordinary.Width(), ordinary.Height()).Scaled(fine.Width(), fine.Height());
    ForEachRow(fine.Height(), [&](int y) {
        for (int x = 0; x < fine.Width(); ++x)
            fine.At(x, y) += same.At(x, y) - blurred.At(x, y);
    });
}

}  // namespace

std::vector<TileKind> DrawnMaps(const std::string& world, int finestLevel) {
    const Json description = DescriptionOf(world);
    const Picture ordinary = ColoursOf(PaintGlobe(description));
    Picture colours(1, 1);
    HeightMap heights;
    {
        const Globe globe = PaintGlobe(description, 1024 << finestLevel, true);
        colours = ColoursOf(globe);
        heights = HeightsOf(globe);
    }
    KeepColours(colours, ordinary);
    std::vector<TileKind> kinds;
    kinds.push_back(
        {"_MainTex", std::move(colours), finestLevel, ColourQuality, JpegKind::Colours});
    if (description.value("solid", true))
        kinds.push_back({"_BumpTex", ReliefOf(heights, Number(description, "relief", 3)),
                         finestLevel, ReliefQuality, JpegKind::Even});
    return kinds;
}

}  // namespace Corvane::Maps
