#include <algorithm>
#include <cmath>
#include <numbers>
#include "engine/core/Json.h"

#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

struct Crater {
    Vector3 place;
    float radius;  // km
    float depth;   // Share of the radius
    float peak;    // Height of the central mountain, share of the depth
    float rays;    // Length in crater radii; 0 for an old one
    float rayStrength;
    float sharp;  // 1 as on the first day, 0 worn away
    uint32_t seed;
};

struct CraterColours {
    explicit CraterColours(const Json& d)
        : floor(d.contains("floor") ? Colour(d.at("floor")) : Vector3{}),
          floorStrength(d.contains("floor") ? Number(d, "floorStrength", 0.5) : 0),
          rim(d.contains("rim") ? Colour(d.at("rim")) : Vector3{1, 1, 1}),
          rimStrength(Number(d, "rimStrength", 0.15)) {}
    Vector3 floor;
    float floorStrength;
    Vector3 rim;
    float rimStrength;
};

/// Bright streaks that leave a young crater in all directions.
float RaysAt(const Crater& crater, const LocalPlane::Offset& at, float reach) {
    if (crater.rays <= 0 || reach < 0.9f)
        return 0;
    const float angle = std::atan2(at.north, at.east);
    const Vector3 direction{std::cos(angle), std::sin(angle), 0.02f * reach};
    const float streaks = Smooth(0.05f, 0.6f, Layers(direction * 6, 4, crater.seed) + 0.12f);
    const float fine = 0.6f + 0.4f * Layers(direction * 25, 2, crater.seed + 3);
    const float blanket = 1 - Smooth(1, 2.6f, reach);
    const float length =
        crater.rays * (0.6f + 0.8f * HashFraction(crater.seed, uint32_t((angle + Pi) * 9)));
    return crater.rayStrength *
           std::max(0.75f * blanket,
                    streaks * fine * std::pow(1 - std::min(1.f, reach / length), 1.3f));
}

void Dig(Spot& spot, const Crater& crater, const LocalPlane& plane, const CraterColours& colours,
         float globeRadius) {
    const auto at = plane.At(spot.place);
    const float size = crater.radius / globeRadius;
    const float wear = Layers(spot.place * (1.3f / size), 4, crater.seed);
    const float reach = at.distance / size * (1 + 0.09f * wear);

    const float bowl = std::min(0.f, std::pow(std::min(reach, 1.f), 4.f) - 1);
    const float rim = 0.28f * std::exp(-std::pow((reach - 1) * (reach < 1 ? 7.f : 2.6f), 2.f));
    const float mountain = crater.peak * std::exp(-reach * reach * 40);
    spot.height += crater.depth * size * (bowl + rim * (0.3f + 0.7f * crater.sharp) + mountain);

    const float inside = 1 - Smooth(0.5f, 1.05f, reach);
    spot.colour =
        Vector3::Lerp(spot.colour, colours.floor, inside * colours.floorStrength * crater.sharp);
    // Only stretches of an old rim still shine.
    const float bare = Smooth(0.5f - crater.sharp, 1.3f - crater.sharp, wear + 0.5f);
    const float light =
        colours.rimStrength * crater.sharp * (bare * rim / 0.28f + 0.7f * mountain) +
        RaysAt(crater, at, reach);
    spot.colour = Vector3::Lerp(spot.colour, colours.rim, std::min(light, 1.f));
}

/// Any number of craters. Each row of the map asks only those that reach it.
class Craters : public Layer {
public:
    Craters(std::vector<Crater> craters, const Json& description)
        : craters_(std::move(craters)), colours_(description) {}

    void Paint(Globe& globe) const override {
        std::vector<LocalPlane> planes;
        std::vector<std::vector<int>> rows(globe.height);
        for (size_t i = 0; i < craters_.size(); ++i) {
            planes.emplace_back(craters_[i].place);
            const float latitude = LatitudeOf(craters_[i].place),
                        reach = ReachDegrees(craters_[i], globe);
            const float row = globe.height / 180.f;
            const int from = std::max(0, int((90 - latitude - reach) * row));
            const int to = std::min(globe.height - 1, int((90 - latitude + reach) * row));
            for (int y = from; y <= to; ++y)
                rows[y].push_back(int(i));
        }
        ForEachRow(globe.height, [&](int y) {
            for (const int i : rows[y])
                PaintRow(globe, y, craters_[i], planes[i]);
        });
    }

private:
    static float ReachDegrees(const Crater& crater, const Globe& globe) {
        return std::min(180.f,
                        crater.radius / globe.radius * std::max(2.2f, crater.rays) * 180 / Pi);
    }

    void PaintRow(Globe& globe, int y, const Crater& crater, const LocalPlane& plane) const {
        const float reach = ReachDegrees(crater, globe) * Pi / 180;
        const float cosReach = std::cos(reach), sinY = globe.At(0, y).place.y;
        const float cosY = std::sqrt(std::max(0.f, 1 - sinY * sinY));
        const float level = std::hypot(crater.place.x, crater.place.z);
        // cos(reach) = sin·sin + cos·cos·cos(Δλ) gives the columns that lie inside.
        const float c = (cosReach - sinY * crater.place.y) / std::max(cosY * level, 1e-6f);
        if (c > 1)
            return;
        const float half = c < -1 ? Pi : std::acos(c);
        const float middle = (LongitudeOf(crater.place) + 180) / 360 * globe.width;
        const int count = std::min(globe.width / 2, int(half / (2 * Pi) * globe.width) + 1);
        for (int dx = -count; dx < count; ++dx)
            Dig(globe.At((int(middle) + dx + 2 * globe.width) % globe.width, y), crater, plane,
                colours_, globe.radius);
    }

    std::vector<Crater> craters_;
    CraterColours colours_;
};

}  // namespace

/// Craters by chance: four times as many of half the size.
std::unique_ptr<Layer> MakeCraters(const Json& d, uint32_t seed) {
    const float smallest = d.at("smallest"), largest = d.at("largest");
    const float fresh = Number(d, "fresh", 0.02), depth = Number(d, "depth", 0.16);
    const float peakFrom = Number(d, "peakFrom", 30);
    std::vector<Crater> craters;
    for (uint32_t i = 0; i < d.at("craters").get<uint32_t>(); ++i) {
        const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
        const float y = 2 * chance(1) - 1, angle = 2 * Pi * chance(2), level = std::sqrt(1 - y * y);
        const float low = smallest * smallest / (largest * largest);
        const float diameter = smallest / std::sqrt(low + (1 - low) * chance(3));
        const bool young = chance(4) < fresh;
        const float sharp = young ? 1 : std::pow(chance(5), 2.f);
        craters.push_back({{level * std::cos(angle), y, level * std::sin(angle)},
                           diameter / 2,
                           depth * (0.25f + 0.75f * sharp) * std::pow(smallest / diameter, 0.25f),
                           diameter > peakFrom ? 0.5f : 0,
                           young ? Number(d, "rays", 8) * (0.5f + chance(6)) : 0,
                           young ? Number(d, "rayStrength", 0.5) : 0,
                           sharp,
                           Hash(seed, i)});
    }
    // Great basins first: what came later lies on top.
    std::sort(craters.begin(), craters.end(),
              [](const Crater& a, const Crater& b) { return a.radius > b.radius; });
    return std::make_unique<Craters>(std::move(craters), d);
}

/// One crater with a name.
std::unique_ptr<Layer> MakeCrater(const Json& d, uint32_t seed) {
    const Crater crater{PlaceOf(d),
                        d.at("diameter").get<float>() / 2,
                        Number(d, "depth", 0.1),
                        Number(d, "peak", 0.5),
                        Number(d, "rays", 0),
                        Number(d, "rayStrength", 0.6),
                        1,
                        seed};
    return std::make_unique<Craters>(std::vector{crater}, d);
}

}  // namespace Corvane::Maps
