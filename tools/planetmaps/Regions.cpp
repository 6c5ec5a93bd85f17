/*
 * Paints regions: Area fills a typed shoreline, Spots scatters ragged ellipses, and Inside lets
 * one list of layers show only where another has painted. The first two are spot layers that
 * measure in a local plane, roughen the distance with Fray and hand a weight to Paint::On. Inside
 * works on the whole globe instead: it runs its layers, made by Layer::Make like others, on two
 * copies and blends the result back.
 */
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

constexpr float Degree = std::numbers::pi_v<float> / 180;

/// A border frays in bays, pits and tongues of every size, the small ones nearly as deep as broad.
float Fray(const Vector3& point, uint32_t seed) {
    float sum = 0, strength = 1;
    Vector3 p = point + NoiseVector(point * 2, 1, seed + 50) * 0.25f;
    for (int i = 0; i < 8; ++i, strength *= 0.6f) {
        sum += strength * Noise(p, seed + i);
        p = p * 2.03f + Vector3{17.1f, 5.3f, 11.7f};
    }
    return sum;
}

/// Ground within a shore that runs from point to point.
struct Area : SpotLayer {
    Area(const Json& d, uint32_t seed)
        : seed(seed),
          rough(Number(d, "rough", 60)),
          soft(Number(d, "soft", 10)),
          paint(d),
          plane(MiddleOf(d.at("shore"))) {
        for (const Json& point : d.at("shore")) {
            const auto at = plane.At(PlaceAt(point.at(0), point.at(1)));
            shore.push_back({at.east, at.north});
            reach = std::max(reach, at.distance);
        }
    }
    // The middle is the mean direction of the points, so they must not cancel out as opposite ones
    // do.
    static Vector3 MiddleOf(const Json& points) {
        Vector3 sum;
        for (const Json& point : points)
            sum += PlaceAt(point.at(0), point.at(1));
        return sum.Normalized();
    }
    void Paint(Spot& spot, float radius) const override {
        const auto at = plane.At(spot.pattern);
        if (at.distance > reach + (2 * rough + soft) / radius)
            return;
        float inside = DepthAt(at.east, at.north) * radius;
        // Only near the shore is the noise worked out; farther in the weight is 1 without it.
        if (std::abs(inside) < 2 * rough + soft)
            inside += rough * Fray(spot.pattern * (radius / rough / 3), seed);
        paint.On(spot, Smooth(-soft, soft, inside), radius);
    }
    /// Distance to the shore, negative outside.
    float DepthAt(float x, float y) const {
        float nearest = 1e9f;
        bool within = false;
        // j trails i and starts at the last point, so the shore closes by itself and the first
        // point need not be repeated.
        for (size_t i = 0, j = shore.size() - 1; i < shore.size(); j = i++) {
            const auto [ax, ay] = shore[i];
            const auto [bx, by] = shore[j];
            const float dx = bx - ax, dy = by - ay;
            // The tiny addend avoids 0 / 0 when two neighbouring points are equal.
            const float t = std::clamp(
                ((x - ax) * dx + (y - ay) * dy) / (dx * dx + dy * dy + 1e-12f), 0.f, 1.f);
            nearest = std::min(nearest, std::hypot(x - ax - dx * t, y - ay - dy * t));
            // Each side crossed to the east flips within. The strict comparison at both ends
            // counts a shared corner once and skips level sides, so dy is not 0 in the division.
            if ((ay > y) != (by > y) && x < ax + dx * (y - ay) / dy)
                within = !within;
        }
        return within ? nearest : -nearest;
    }
    struct Point {
        float east, north;
    };
    uint32_t seed;
    float rough, soft;
    Maps::Paint paint;
    LocalPlane plane;
    std::vector<Point> shore;
    float reach = 0;
};

/// Many ragged spots of one colour, each [latitude, longitude, width, height, turn].
struct Spots : SpotLayer {
    Spots(const Json& d, uint32_t seed)
        : seed(seed), rough(Number(d, "rough", 0.5)), soft(Number(d, "soft", 0.3)), paint(d) {
        for (const Json& at : d.at("at")) {
            const float width = at.at(2),
                        turn = (at.size() > 4 ? at.at(4).get<float>() : 0) * Degree;
            // Half sizes from here on; the height falls back to the width and the turn to 0, so
            // [latitude, longitude, width] is a circle.
            spots.push_back({LocalPlane(PlaceAt(at.at(0), at.at(1))), width / 2,
                             (at.size() > 3 ? at.at(3).get<float>() : width) / 2, std::cos(turn),
                             std::sin(turn)});
        }
    }
    void Paint(Spot& spot, float radius) const override {
        float best = 0;
        for (size_t i = 0; i < spots.size(); ++i) {
            const Ellipse& e = spots[i];
            const float size = std::max(e.width, e.tall) / radius;
            const float farthest = size * (1 + soft + 1.5f * rough);
            // A squared chord is cheaper than the local plane. With the defaults spots reach 1 +
            // 0.3 + 0.75 = 2.05 half sizes.
            if ((spot.pattern - e.plane.Centre()).SqrLength() > farthest * farthest)
                continue;
            const auto at = e.plane.At(spot.pattern);
            const float x = (at.east * e.cos + at.north * e.sin) * radius / e.width;
            const float y = (at.north * e.cos - at.east * e.sin) * radius / e.tall;
            // Each spot frays with a seed of its own and at a scale in proportion to its size.
            const float reach =
                std::hypot(x, y) + rough * Fray(spot.pattern * (0.8f / size), seed + uint32_t(i));
            // Overlapping spots merge, as the greatest weight is painted once.
            best = std::max(best, 1 - Smooth(1 - soft, 1 + soft, reach));
        }
        paint.On(spot, best, radius);
    }
    struct Ellipse {
        LocalPlane plane;
        float width, tall, cos, sin;
    };
    uint32_t seed;
    float rough, soft;
    Maps::Paint paint;
    std::vector<Ellipse> spots;
};

/// Layers that only show where others would have painted.
struct Inside : Layer {
    Inside(const Json& d, uint32_t seed) : strength(Number(d, "strength", 1)) {
        // A copy, since a colour may be added to it. White makes the mask's weight 1, as Paint
        // reads it from the red channel; a red of 128 would let about half through.
        for (Json mask : d.at("inside")) {
            if (!mask.contains("colour"))
                mask["colour"] = {255, 255, 255};
            masks.push_back(Make(mask, seed = Hash(seed, 2)));
        }
        for (const Json& layer : d.at("layers"))
            layers.push_back(Make(layer, seed = Hash(seed, 3)));
    }
    void Paint(Globe& globe) const override {
        // Both copies start with the globe's patterns, so winds below still bend them, while winds
        // among these layers end here: only colour and height are taken back.
        Globe mask = globe, painted = globe;
        for (Spot& spot : mask.spots)
            spot.colour = {};
        for (const auto& layer : masks)
            layer->Paint(mask);
        // Spares the spot layers work whose result would get weight 0.
        for (size_t i = 0; i < mask.spots.size(); ++i)
            painted.spots[i].hidden = mask.spots[i].colour.x <= 0;
        for (const auto& layer : layers)
            layer->Paint(painted);
        for (size_t i = 0; i < globe.spots.size(); ++i) {
            Spot& spot = globe.spots[i];
            const float weight = mask.spots[i].colour.x * strength;
            spot.colour = Vector3::Lerp(spot.colour, painted.spots[i].colour, weight);
            spot.height += (painted.spots[i].height - spot.height) * weight;
        }
    }
    float strength;
    std::vector<std::unique_ptr<Layer>> masks, layers;
};

}  // namespace

std::unique_ptr<Layer> MakeArea(const Json& description, uint32_t seed) {
    return std::make_unique<Area>(description, seed);
}

std::unique_ptr<Layer> MakeSpots(const Json& description, uint32_t seed) {
    return std::make_unique<Spots>(description, seed);
}

std::unique_ptr<Layer> MakeInside(const Json& description, uint32_t seed) {
    return std::make_unique<Inside>(description, seed);
}

}  // namespace Corvane::Maps
