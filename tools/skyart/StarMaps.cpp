/*
 * Computes the shared textures of stars from noise and saves them as bundles, apart from one
 * gradient that is saved as a plain picture. GlobeMap turns each pixel of a 2:1 map into a
 * direction on the unit sphere and asks a colour function about it. The active regions come first:
 * spots are laid out from them and threads glow around them, so the light map and the activity map
 * match. The detail maps are flat tiles from TileLayers instead. Seeds are fixed, so a new run
 * places everything as before.
 */
#include "tools/skyart/StarMaps.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/skyart/Output.h"
#include "tools/skyart/TileNoise.h"

namespace Corvane::Art {

using Engine::Vector3;
using Maps::Layers;
using Maps::Picture;
using Maps::Smooth;
namespace fs = std::filesystem;

namespace {

constexpr float Degree = std::numbers::pi_v<float> / 180;

// Takes radians. The poles lie on y, longitude 0 on x and a quarter turn on z.
Vector3 Direction(float longitude, float latitude) {
    return {std::cos(latitude) * std::cos(longitude), std::sin(latitude),
            std::cos(latitude) * std::sin(longitude)};
}

/// Fills a map of a whole globe from the directions of its pixels.
template <class Colour>
Picture GlobeMap(int width, Colour colour) {
    // Samples sit at pixel centres: with 256 rows the top one lies at 89.65° north. The last
    // column stops half a pixel short of 180°, so the left and right edges meet without a doubled
    // column.
    Picture map(width, width / 2);
    Maps::ForEachRow(map.Height(), [&](int y) {
        const float latitude = 90 * Degree - 180 * Degree * (y + 0.5f) / map.Height();
        for (int x = 0; x < width; ++x)
            map.At(x, y) =
                colour(Direction(360 * Degree * (x + 0.5f) / width - 180 * Degree, latitude));
    });
    return map;
}

// The centre has length 1. At one size away from it Activity has fallen to 1/e, about 0.37.
struct ActiveRegion {
    Vector3 centre;
    float size;  // Radians
};

/// Two bands on both sides of the equator, where spots appear.
std::vector<ActiveRegion> ActiveRegions() {
    std::vector<ActiveRegion> regions;
    // Odd numbers go north, even ones south, between 8° and 32°. The steps of 27.7° in longitude
    // exceed the random shift of up to 18°, so successive regions keep their order. Number 3 lands
    // between 83° and 101° east.
    for (uint32_t i = 0; i < 13; ++i) {
        const float side = i % 2 ? 1.f : -1.f;
        const float latitude = side * (8 + 24 * Maps::HashFraction(i, 1)) * Degree;
        const float longitude = (i * 360 / 13.f + 18 * Maps::HashFraction(i, 2)) * Degree;
        regions.push_back(
            {Direction(longitude, latitude), (3 + 5 * Maps::HashFraction(i, 3)) * Degree});
    }
    return regions;
}

/// 1 in the middle of a region, 0 far from all.
float Activity(const std::vector<ActiveRegion>& regions, const Vector3& point) {
    // Bending the point by noise frays the outlines, which would otherwise be circles.
    const Vector3 bent = point + Maps::NoiseVector(point * 12, 3, 5) * 0.05f;
    float most = 0;
    for (const ActiveRegion& region : regions) {
        const float distance = (bent - region.centre).Length() / region.size;
        // The maximum, not the sum, keeps overlapping regions at 1 or below.
        most = std::max(most, std::exp(-distance * distance));
    }
    return most;
}

/// Grains with bright middles and dark lanes between them.
float Grains(const Vector3& point, float scale, uint32_t seed) {
    // The bend has a lower frequency than the cells, so it curves their borders without tearing
    // them apart.
    const Vector3 bent = point * scale + Maps::NoiseVector(point * scale * 0.7f, 2, seed) * 0.5f;
    return Smooth(0, 0.42f, Maps::CellAt(bent, seed).edge);
}

/// A dark core and the half-lit ring of threads around it.
struct Spot {
    Vector3 centre;
    float size;  // Radius of the ring, radians
};

/// Each region has a large spot ahead, as the Sun turns, a smaller one behind it and crumbs in
/// between.
std::vector<Spot> Spots(const std::vector<ActiveRegion>& regions) {
    constexpr uint32_t Each = 7;
    std::vector<Spot> spots;
    for (uint32_t r = 0; r < regions.size(); ++r) {
        const Vector3& centre = regions[r].centre;
        // The direction of growing longitude: a centre on x gives z. It has no length at a pole,
        // but the regions stay within 32° of the equator.
        const Vector3 ahead = Vector3{-centre.z, 0, centre.x}.Normalized();
        for (uint32_t i = 0; i < Each; ++i) {
            // Numbers 0 and 1 are the two main spots at fixed places, the others fall anywhere
            // between them.
            const float along = i == 0   ? 0.8f
                                : i == 1 ? -0.8f
                                         : 1.6f * Maps::HashFraction(r, i, 1) - 0.8f;
            const float beside = 0.5f * (Maps::HashFraction(r, i, 2) - 0.5f);
            const float share = i == 0   ? 0.32f
                                : i == 1 ? 0.2f
                                         : 0.04f + 0.08f * Maps::HashFraction(r, i, 3);
            const float size = regions[r].size;
            // The offsets leave the sphere, so the sum is normalized. In a region of size 0.1 the
            // leading spot sits about 0.08 ahead and has a radius of 0.032.
            spots.push_back(
                {(centre + ahead * (along * size) + Vector3::Up * (beside * size)).Normalized(),
                 share * size});
        }
    }
    return spots;
}

/// 1 on the quiet surface, 0.1 in a spot's core.
float Spotted(const std::vector<Spot>& spots, const Vector3& point) {
    float light = 1;
    for (const Spot& spot : spots) {
        const float distance = (point - spot.centre).Length() / spot.size;
        // With noise within ±1 the ragged distance is still above 1.28 here, beyond the last ramp
        // that ends at 1.1, so skipping leaves no edge.
        if (distance > 1.5f)
            continue;
        const float ragged = distance + 0.22f * Layers(point * (1.2f / spot.size), 3, 31);
        // Two ramps make the steps: a ragged distance of 0.3 gives 0.1, 0.7 gives 0.6 and 1.2
        // gives 1. The minimum keeps overlapping spots from darkening each other further.
        light = std::min(
            light, 0.1f + 0.5f * Smooth(0.42f, 0.56f, ragged) + 0.4f * Smooth(0.9f, 1.1f, ragged));
    }
    return light;
}

// Broad patches and two sizes of grains vary the light around 0.52. Subtracting a half lets grains
// both brighten and darken. Spots multiply the result, so the grains fade inside them.
Vector3 MottledLight(const std::vector<Spot>& spots, const Vector3& point) {
    const float light = 0.52f + 0.06f * Layers(point * 4, 5, 11) +
                        0.1f * (Grains(point, 16, 21) - 0.5f) +
                        0.2f * (Grains(point, 46, 22) - 0.5f);
    return Vector3::One * light * Spotted(spots, point);
}

/// Bright threads along the arches of the magnetic field.
Vector3 Threads(const std::vector<ActiveRegion>& regions, const Vector3& point) {
    const float activity = Activity(regions, point);
    // The result falls with the power 1.5 of the activity. At 0.01 that is 0.001, and times 2.4 ×
    // 1.6 at most about 0.004, one step in 255, so the cut does not show. It also saves the costly
    // noise on the quiet surface.
    if (activity < 0.01f)
        return {};
    const Vector3 bent = point + Maps::NoiseVector(point * 18, 3, 41) * 0.03f;
    const float threads = Maps::Ridges(bent * 20, 4, 43);
    return Vector3::One * (std::pow(threads, 2.2f) * 2.2f + 0.2f) * std::sqrt(activity) * activity *
           1.6f;
}

/// A current without springs or sinks: east in red, north in green, 0.5 still.
Vector3 Current(const Vector3& point, float scale, uint32_t seed) {
    constexpr float Step = 0.02f;
    // The floor keeps the division finite at a pole. A map of 256 pixels begins 0.7° away from it,
    // where this is about 0.012.
    const float flat = std::max(std::hypot(point.x, point.z), 1e-3f);
    const Vector3 east{-point.z / flat, 0, point.x / flat};
    const Vector3 north = Vector3::Cross(east, point) * -1;
    const auto height = [&](const Vector3& at) { return Layers(at * scale, 3, seed); };
    const float alongEast = (height(point + east * Step) - height(point - east * Step)) / Step;
    const float alongNorth = (height(point + north * Step) - height(point - north * Step)) / Step;
    // Noise at a larger scale has steeper slopes, so dividing by the scale keeps currents of
    // different fineness about equally strong.
    const float strength = 0.18f / scale;
    return {std::clamp(0.5f + strength * alongNorth, 0.f, 1.f),
            std::clamp(0.5f - strength * alongEast, 0.f, 1.f), 0.5f};
}

}  // namespace

void MakeStarMaps(const fs::path& data) {
    const std::vector<ActiveRegion> regions = ActiveRegions();
    const std::vector<Spot> spots = Spots(regions);
    // Computed once at full size; level 0 is scaled down from the same picture, so both levels
    // show the same spots.
    const Picture light =
        GlobeMap(2048, [&](const Vector3& point) { return MottledLight(spots, point); });
    const Picture threads =
        GlobeMap(2048, [&](const Vector3& point) { return Threads(regions, point); });
    // Level 3 is for a Sun of some hundred pixels and more; smaller ones take level 0.
    SaveMap(light.Scaled(512, 256), data / "Stars/Main/Surface00", 85);
    SaveMap(light, data / "Stars/Main/Surface03", 82);
    SaveMap(threads.Scaled(512, 256), data / "Stars/Activity/Surface00", 85);
    SaveMap(threads, data / "Stars/Activity/Surface03", 82);
    SaveMap(GlobeMap(256, [](const Vector3& point) { return Current(point, 5, 51); }),
            data / "Stars/Flow/Surface00", 92);
    SaveMap(GlobeMap(256, [](const Vector3& point) { return Current(point, 9, 61); }),
            data / "Stars/FlowActivity/Surface00", 92);

    Picture detail(512, 512);
    Maps::ForEachRow(detail.Height(), [&](int y) {
        for (int x = 0; x < detail.Width(); ++x) {
            const float u = (x + 0.5f) / detail.Width(), v = (y + 0.5f) / detail.Height();
            const float soft = TileLayers(u, v, 9, 9, 5, 71);
            // Brightest where the noise crosses 0, and 0 from about ±0.42 on. Noise of 0.1 gives
            // 0.76, which the square below lowers to 0.58, so the veins get thinner.
            const float veins = 1 - std::min(1.f, 2.4f * std::abs(TileLayers(u, v, 7, 7, 4, 81)));
            detail.At(x, y) = Vector3::One * (0.36f + 0.3f * soft + 0.35f * veins * veins);
        }
    });
    SaveMap(detail, data / "Stars/Detail/Surface00", 80);
}

void MakePlainStarMaps(const fs::path& data, const fs::path& resources) {
    for (const auto& [name, seed] : {std::pair{"L", 91u}, std::pair{"R", 131u}}) {
        Picture detail(512, 512);
        // The init capture gives the lambda a plain copy of the seed; a structured binding can be
        // captured directly only since C++20.
        Maps::ForEachRow(detail.Height(), [&, seed = seed](int y) {
            for (int x = 0; x < detail.Width(); ++x) {
                const float u = (x + 0.5f) / detail.Width(), v = (y + 0.5f) / detail.Height();
                detail.At(x, y) = Vector3::One * (0.5f + 0.45f * TileLayers(u, v, 9, 9, 5, seed));
            }
        });
        // Sizes 128, 256 and 512; the last is the full picture.
        for (int level = 0; level <= 2; ++level) {
            const int size = 128 << level;
            SaveMap(detail.Scaled(size, size),
                    data / fmt::format("Stars/Detail/StarDetail{}{:02}", name, level), 82);
        }
    }

    // Stops must rise strictly from 0 to 1, as two at the same place would divide by 0 below.
    struct Stop {
        float at;
        Vector3 colour;
    };
    constexpr std::array Fire{Stop{0, {0.30f, 0.03f, 0}}, Stop{0.3f, {0.80f, 0.20f, 0.01f}},
                              Stop{0.55f, {1, 0.52f, 0.06f}}, Stop{0.8f, {1, 0.84f, 0.35f}},
                              Stop{1, {1, 1, 0.86f}}};
    Picture gradient(256, 1);
    for (int x = 0; x < gradient.Width(); ++x) {
        // Dividing by 255, not 256, puts the last pixel exactly on the last stop.
        const float at = x / 255.f;
        size_t next = 1;
        // Stops at the last entry at the latest. Pixel 128 is at 0.502, so it lies between the
        // stops 0.3 and 0.55 with a weight of 0.81.
        while (next + 1 < Fire.size() && Fire[next].at < at)
            ++next;
        const Stop &from = Fire[next - 1], &to = Fire[next];
        gradient.At(x, 0) =
            Vector3::Lerp(from.colour, to.colour, (at - from.at) / (to.at - from.at));
    }
    gradient.Save(resources / "Textures/Gradient.png");
}

}  // namespace Corvane::Art
