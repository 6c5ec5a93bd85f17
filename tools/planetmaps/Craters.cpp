#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>

#include "engine/core/Json.h"

#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// One narrow streak that leaves a young crater. Lengths are crater radii.
struct Ray {
    float east, north;  // Its direction
    float aside;        // How far it passes the centre by
    float length, width;
};

struct Crater {
    Vector3 place;
    float radius;     // km
    float depth = 0;  // Share of the radius
    float floor = 0;  // Radius of the flat floor, share of the crater's
    // Heights of the mountain in the middle, or the ring of them, share of the depth
    float peak = 0, ring = 0;
    float rays = 0;  // Length in crater radii; 0 for an old one
    float rayStrength = 0;
    float sharp = 1;  // 1 as on the first day, 0 worn away
    uint32_t seed = 0;
};

/// Small craters are bowls; larger ones have a flat floor with a mountain, the largest a ring of
/// mountains. The larger, the shallower.
struct Shapes {
    explicit Shapes(const Json& d)
        : peakFrom(Number(d, "peakFrom", 30)), ringFrom(Number(d, "ringFrom", 8 * peakFrom)) {}
    void Give(Crater& crater, float depth) const {
        const float size = 2 * crater.radius / peakFrom;
        crater.depth = depth * std::pow(std::max(size, 1.f), -0.4f);
        crater.floor =
            std::min(0.78f, 0.5f * Smooth(0.6f, 1.6f, size) + 0.06f * std::log2(1 + size));
        const bool ringed = 2 * crater.radius > ringFrom;
        crater.peak = ringed || size < 1 ? 0 : 0.45f * (0.5f + HashFraction(crater.seed, 4));
        crater.ring = ringed ? 0.2f : 0;
    }
    float peakFrom, ringFrom;
};

struct CraterColours {
    explicit CraterColours(const Json& d)
        : floor(d.contains("floor") ? Colour(d.at("floor")) : Vector3{}),
          floorStrength(d.contains("floor") ? Number(d, "floorStrength", 0.5) : 0),
          rim(d.contains("rim") ? Colour(d.at("rim")) : Vector3{1, 1, 1}),
          rimStrength(Number(d, "rimStrength", 0.15)),
          tail(d.contains("tail") ? Colour(d.at("tail")) : Vector3{}),
          tails(Number(d, "tails", 0)),
          wind(Number(d, "wind", 0) * Pi / 180) {}
    Vector3 floor;
    float floorStrength;
    Vector3 rim;
    float rimStrength;
    Vector3 tail;  // Of dust that the wind draws out behind the rim
    float tails;   // Length in crater radii
    float wind;    // Where it blows to, anticlockwise from the east
};

std::vector<Ray> RaysOf(const Crater& crater) {
    std::vector<Ray> rays;
    if (crater.rays <= 2.5f)
        return rays;
    const uint32_t count = 14 + Hash(crater.seed, 1) % 16;
    for (uint32_t i = 0; i < count; ++i) {
        const auto chance = [&](uint32_t n) { return HashFraction(crater.seed, i + 10, n); };
        const float angle = 2 * Pi * (i + 1.6f * chance(1)) / count;
        rays.push_back({std::cos(angle), std::sin(angle), 1.2f * (chance(2) - 0.5f),
                        crater.rays * (0.25f + 0.75f * chance(3) * chance(3)),
                        0.15f + 0.45f * chance(4)});
    }
    return rays;
}

/// A crater on its globe, ready to be dug.
class Pit {
public:
    Pit(const Crater& crater, const Globe& globe)
        : crater_(crater),
          plane_(crater.place),
          size_(crater.radius / globe.radius),
          pixels_(size_ * globe.width / (2 * Pi)),
          rays_(RaysOf(crater)) {
        FindGround(globe);
    }

    const Crater& Of() const { return crater_; }
    /// Radians from the centre to where nothing of it can be seen any more.
    float Reach(const CraterColours& colours) const {
        return std::min(Pi, size_ * std::max({2.4f, crater_.rays, colours.tails}));
    }

    void Dig(Spot& spot, const CraterColours& colours) const {
        const auto at = plane_.At(spot.place);
        float reach = at.distance / size_, wear = 0;
        if (reach < 2.6f && pixels_ > 2) {
            wear = Layers(spot.place * (1.3f / size_), pixels_ > 12 ? 5 : 3, crater_.seed);
            reach *= 1 + (0.15f - 0.07f * crater_.sharp) * wear;
        }
        if (reach < 2.4f)
            Shape(spot, at, reach, wear, colours);
        if (colours.tails > 0)
            Streak(spot, at, colours);
        if (crater_.rays > 0)
            spot.colour =
                Vector3::Lerp(spot.colour, colours.rim,
                              std::min(1.f, crater_.rayStrength * LightAt(spot, at, reach)));
    }

private:
    /// The plain before the impact: what came down here buries what stood there.
    void FindGround(const Globe& globe) {
        constexpr int Samples = 12;
        const Vector3 side =
            Vector3::Cross(crater_.place,
                           std::abs(crater_.place.y) < 0.9f ? Vector3::Up : Vector3::Right)
                .Normalized();
        const Vector3 other = Vector3::Cross(crater_.place, side);
        for (int i = 0; i < Samples; ++i) {
            const float angle = 2 * Pi * i / Samples;
            const Vector3 way = side * std::cos(angle) + other * std::sin(angle);
            const Vector3 place =
                (crater_.place + way * std::tan(std::min(1.15f * size_, 1.2f))).Normalized();
            const int x = int((LongitudeOf(place) + 180) / 360 * globe.width) % globe.width;
            const int y =
                std::clamp(int((90 - LatitudeOf(place)) / 180 * globe.height), 0, globe.height - 1);
            const float height = globe.spots[size_t(y) * globe.width + x].height;
            ground_ += height / Samples;
            const auto at = plane_.At(place);
            eastward_ += 2 * height * at.east / at.distance / Samples;
            northward_ += 2 * height * at.north / at.distance / Samples;
        }
    }

    /// Levels the ground, digs the bowl and heaps up its rim and mountains.
    void Shape(Spot& spot, const LocalPlane::Offset& at, float reach, float wear,
               const CraterColours& colours) const {
        const float sharp = crater_.sharp;
        const float buried =
            (1 - Smooth(0.9f, 1.1f + 0.5f * sharp, reach)) * (0.55f + 0.4f * sharp);
        const float plain =
            ground_ + (eastward_ * at.east + northward_ * at.north) / (1.15f * size_);
        spot.height += (plain - spot.height) * buried;

        const float wall =
            std::max(0.f, (std::min(reach, 1.f) - crater_.floor) / (1 - crater_.floor));
        const float bowl = wall * wall - 1;
        const float rim = RimAt(reach), mountain = MountainAt(reach, wear);
        const float rough = wear * (0.12f * rim + 0.1f * (1 - Smooth(0.7f, 1, reach)));
        spot.height += crater_.depth * size_ *
                       (bowl + (0.07f + 0.2f * sharp) * rim * (1 + 0.9f * wear * (1 - sharp)) +
                        mountain + rough);
        Tint(spot, reach, wear, rim, mountain, colours);
    }

    /// From 0 to 1; steep inside, with a long slope outside.
    static float RimAt(float reach) {
        return reach < 1 ? std::exp(-std::pow((reach - 1) * 8, 2.f))
                         : std::exp(-(reach - 1) * 3.4f) * (1 - Smooth(1.8f, 2.4f, reach));
    }

    float MountainAt(float reach, float wear) const {
        return crater_.peak * std::exp(-reach * reach * 40) * (1 + 1.5f * wear) +
               crater_.ring * std::exp(-std::pow((reach - 0.5f) * 14, 2.f)) *
                   Smooth(-0.3f, 0.3f, wear);
    }

    void Tint(Spot& spot, float reach, float wear, float rim, float mountain,
              const CraterColours& colours) const {
        const float sharp = crater_.sharp;
        const float inside = 1 - Smooth(0.5f, 1.05f, reach);
        spot.colour =
            Vector3::Lerp(spot.colour, colours.floor, inside * colours.floorStrength * sharp);
        // Only stretches of an old rim still shine.
        const float bare = Smooth(0.5f - sharp, 1.3f - sharp, wear + 0.5f);
        const float light = colours.rimStrength * sharp * (bare * rim + 0.7f * mountain);
        spot.colour = Vector3::Lerp(spot.colour, colours.rim, std::min(light, 1.f));
    }

    /// Dust that the wind has drawn out behind the rim.
    void Streak(Spot& spot, const LocalPlane::Offset& at, const CraterColours& colours) const {
        const float turned = colours.wind + 0.5f * (HashFraction(crater_.seed, 5) - 0.5f);
        const float length = colours.tails * (0.3f + 0.7f * HashFraction(crater_.seed, 6));
        const float c = std::cos(turned), s = std::sin(turned);
        const float along = (at.east * c + at.north * s) / size_;
        const float across = (at.north * c - at.east * s) / size_;
        const float edge = 0.35f * Layers(spot.place * (0.9f / size_), 4, crater_.seed + 7);
        const float wide =
            1 - Smooth(0.5f, 1, std::abs(across + edge) / (1 - 0.4f * along / length));
        const float weight = Smooth(-0.6f, 0.6f, along) * (1 - Smooth(0.4f, 1, along / length)) *
                             wide * (0.3f + 0.7f * crater_.sharp);
        spot.colour = Vector3::Lerp(spot.colour, colours.tail, 0.8f * weight);
    }

    /// The bright blanket around a young crater and its rays: clumps of it in narrow, broken lines.
    float LightAt(const Spot& spot, const LocalPlane::Offset& at, float reach) const {
        const float distance = std::max(reach, 0.01f);
        const float east = at.east / std::max(at.distance, 1e-6f),
                    north = at.north / std::max(at.distance, 1e-6f);
        const Vector3 direction{east, north, 0.06f * distance};
        const float lobes = Layers(direction * 3.5f, 4, crater_.seed + 5);
        const float blanket = 0.85f * std::exp(-std::pow(distance / (1.6f + 0.8f * lobes), 2.f));
        if (rays_.empty())
            return blanket * (1 - Smooth(0.7f, 1, distance / std::max(crater_.rays, 2.4f)));
        const float fade = std::max(0.f, 1 - distance / (0.5f * crater_.rays));
        const float fine = Smooth(-0.05f, 0.6f, Layers(direction * 7, 4, crater_.seed));
        const float light = std::max(
            {blanket, 0.6f * fade * fade * fine, RaysAt(distance * east, distance * north)});
        if (light < 0.004f)
            return 0;
        const float clumps = Layers(spot.place * (1.1f / size_), 5, crater_.seed + 9);
        return light * std::min(1.f, 0.25f + 0.75f * Smooth(-0.45f, 0.35f, clumps) +
                                         Smooth(4, 1, distance));
    }

    /// At a place in crater radii from the centre.
    float RaysAt(float east, float north) const {
        float light = 0;
        for (const Ray& ray : rays_) {
            const float along = east * ray.east + north * ray.north;
            if (along < 0.8f || along > ray.length)
                continue;
            const float across = north * ray.east - east * ray.north - ray.aside;
            const float width = ray.width * (1 + 0.06f * along);
            if (std::abs(across) < 2.5f * width)
                light = std::max(light, 0.8f * std::exp(-across * across / (width * width)) *
                                            std::pow(1 - along / ray.length, 0.7f));
        }
        return light;
    }

    Crater crater_;
    LocalPlane plane_;
    float size_;    // Radians
    float pixels_;  // Its radius at the equator
    std::vector<Ray> rays_;
    float ground_ = 0, eastward_ = 0, northward_ = 0;  // A sloping plain
};

/// What a great impact throws out falls down in chains and swarms of small craters.
std::vector<Crater> SecondariesOf(const Crater& parent, const Globe& globe) {
    constexpr uint32_t Count = 90;
    constexpr float Largest = 0.07f;                         // Share of the parent
    const float smallest = Pi * globe.radius / globe.width;  // Radius of a pixel, km
    std::vector<Crater> craters;
    if (parent.sharp < 0.4f || parent.radius * Largest < smallest)
        return craters;
    const Vector3 north = (Vector3::Up - parent.place * parent.place.y).Normalized();
    const Vector3 east = Vector3::Cross(parent.place, north);
    for (uint32_t i = 0; i < Count; ++i) {
        const auto chance = [&](uint32_t n) { return HashFraction(parent.seed, i, n); };
        const float radius = parent.radius * Largest * std::pow(0.1f + 0.9f * chance(1), 1.5f);
        if (radius < smallest)
            continue;
        const float chain = 2 * Pi * HashFraction(parent.seed, i / 7, 9);
        const float angle = chain + 0.12f * (chance(2) - 0.5f);
        const float distance = parent.radius / globe.radius * (1.7f + 3.5f * chance(3) * chance(3));
        const Vector3 way = east * std::cos(angle) + north * std::sin(angle);
        craters.push_back({parent.place * std::cos(distance) + way * std::sin(distance), radius,
                           0.6f * parent.depth, 0, 0, 0, 0, 0, 0.7f * parent.sharp,
                           Hash(parent.seed, i, 3)});
    }
    return craters;
}

/// Any number of craters, the oldest first.
class Craters : public Layer {
public:
    Craters(std::vector<Crater> craters, const Json& description)
        : craters_(std::move(craters)), colours_(description) {}

    /// In many small groups: each crater must find the ground as earlier ones left it.
    void Paint(Globe& globe) const override {
        const float pixel = 2 * Pi * globe.radius / globe.width;
        std::vector<Crater> craters;
        std::ranges::copy_if(craters_, std::back_inserter(craters), [&](const Crater& crater) {
            return crater.radius * std::max(1.f, 0.3f * crater.rays) > 0.3f * pixel;
        });
        const size_t group = 1 + craters.size() / 150;
        for (size_t from = 0; from < craters.size(); from += group) {
            std::vector<Pit> pits;
            for (size_t i = from; i < std::min(from + group, craters.size()); ++i) {
                pits.emplace_back(craters[i], globe);
                for (const Crater& small : SecondariesOf(craters[i], globe))
                    pits.emplace_back(small, globe);
            }
            Dig(globe, pits);
        }
    }

private:
    /// Each row of the map asks only the pits that reach it.
    void Dig(Globe& globe, const std::vector<Pit>& pits) const {
        std::vector<std::vector<int>> rows(globe.height);
        for (size_t i = 0; i < pits.size(); ++i) {
            const float latitude = LatitudeOf(pits[i].Of().place);
            const float reach = pits[i].Reach(colours_) * 180 / Pi, row = globe.height / 180.f;
            const int from = std::max(0, int((90 - latitude - reach) * row));
            const int to = std::min(globe.height - 1, int((90 - latitude + reach) * row));
            for (int y = from; y <= to; ++y)
                rows[y].push_back(int(i));
        }
        ForEachRow(globe.height, [&](int y) {
            for (const int i : rows[y])
                PaintRow(globe, y, pits[i]);
        });
    }

    void PaintRow(Globe& globe, int y, const Pit& pit) const {
        const Vector3& place = pit.Of().place;
        const float cosReach = std::cos(pit.Reach(colours_)), sinY = globe.At(0, y).place.y;
        const float cosY = std::sqrt(std::max(0.f, 1 - sinY * sinY));
        const float level = std::hypot(place.x, place.z);
        // cos(reach) = sin·sin + cos·cos·cos(Δλ) gives the columns that lie inside.
        const float c = (cosReach - sinY * place.y) / std::max(cosY * level, 1e-6f);
        if (c > 1)
            return;
        const float half = c < -1 ? Pi : std::acos(c);
        const float middle = (LongitudeOf(place) + 180) / 360 * globe.width;
        const int count = std::min(globe.width / 2, int(half / (2 * Pi) * globe.width) + 1);
        for (int dx = -count; dx < count; ++dx)
            pit.Dig(globe.At((int(middle) + dx + 2 * globe.width) % globe.width, y), colours_);
    }

    std::vector<Crater> craters_;
    CraterColours colours_;
};

}  // namespace

/// Craters by chance: four times as many of half the size, unless "steep" says otherwise.
std::unique_ptr<Layer> MakeCraters(const Json& d, uint32_t seed) {
    const float smallest = d.at("smallest"), largest = d.at("largest");
    const float fresh = Number(d, "fresh", 0.02), depth = Number(d, "depth", 0.16);
    const float steep = Number(d, "steep", 2), worn = Number(d, "worn", 2);
    const Shapes shapes(d);
    std::vector<Crater> craters;
    for (uint32_t i = 0; i < d.at("craters").get<uint32_t>(); ++i) {
        const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
        const float low = std::pow(smallest / largest, steep);
        const float diameter = smallest / std::pow(low + (1 - low) * chance(3), 1 / steep);
        const bool young = chance(4) < fresh;
        const float sharp = young ? 1 : std::pow(chance(5), worn), youth = chance(6);
        Crater crater{PlaceByChance(chance(1), chance(2)), diameter / 2};
        crater.seed = Hash(seed, i);
        crater.sharp = sharp;
        crater.rays = young ? Number(d, "rays", 8) * (0.3f + 1.1f * youth * youth) : 0;
        crater.rayStrength = young ? Number(d, "rayStrength", 0.5) * (0.35f + 0.75f * youth) : 0;
        shapes.Give(crater, depth * (0.25f + 0.75f * sharp));
        craters.push_back(crater);
    }
    // What came later lies on top; the greatest are mostly the oldest.
    const auto age = [&](const Crater& c) {
        return 0.25f * std::log2(c.radius / smallest) - c.sharp;
    };
    std::stable_sort(craters.begin(), craters.end(),
                     [&](const Crater& a, const Crater& b) { return age(a) > age(b); });
    return std::make_unique<Craters>(std::move(craters), d);
}

/// One crater with a name.
std::unique_ptr<Layer> MakeCrater(const Json& d, uint32_t seed) {
    Crater crater{PlaceOf(d), d.at("diameter").get<float>() / 2};
    crater.seed = seed;
    crater.sharp = Number(d, "sharp", 1);
    crater.rays = Number(d, "rays", 0);
    crater.rayStrength = Number(d, "rayStrength", 0.6);
    const Shapes shapes(d);
    shapes.Give(crater, Number(d, "depth", 0.1));
    if (d.contains("peak")) {
        crater.peak = Number(d, "peak", 0);
        crater.ring = 0;
    }
    return std::make_unique<Craters>(std::vector{crater}, d);
}

}  // namespace Corvane::Maps
