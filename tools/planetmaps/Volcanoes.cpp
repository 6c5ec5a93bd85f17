/*
 * Strews volcanoes over a globe and paints their deposits, flows and lava floors, sinking the
 * ground inside them. The constructor settles place, size and colours once: first the volcanoes
 * left to chance, then those listed under "at". Paint takes them in that order for each spot, so
 * later ones cover earlier ones. Chance comes from hashes of the seed, the volcano's index and the
 * number of the draw, so the same description and seed give the same volcanoes.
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

constexpr float Pi = std::numbers::pi_v<float>;

/// A hollow with a floor of lava, what its fountains have strewn around it, and its flows.
struct Volcano {
    LocalPlane plane;
    float radius;  // km
    float halo;    // Reach of the deposits, in radii
    float flows;   // Length of the longest flow, in radii
    Vector3 haloColour, flowColour;
    uint32_t seed;
};

class Volcanoes : public Layer {
public:
    Volcanoes(const Json& d, uint32_t seed)
        : floor_(Colour(d.at("floor"))),
          crust_(Colour(d.at("crust"))),
          strength_(Number(d, "strength", 1)),
          depth_(Number(d, "depth", 0.5)) {
        const float smallest = d.at("smallest"), largest = d.at("largest");
        const Json &halos = d.at("halos"), &flows = d.at("flows");
        const auto make = [&](const Vector3& place, float width, uint32_t i) {
            // Each property has its own draw number; a new property needs an unused one, or it
            // will follow another in step.
            const auto chance = [&](uint32_t n) { return HashFraction(seed, i, n); };
            // The fraction has to stay below 1 to hit an entry. An empty list makes at() throw.
            const auto pick = [&](const Json& colours, uint32_t n) {
                return Colour(colours.at(size_t(chance(n) * colours.size())));
            };
            // The halo reaches 1.5 to 5.5 radii, and the product of two chances favours short
            // ones. Volcanoes narrower than 40 km get no flows, nor do those whose draw is below
            // 0.6.
            volcanoes_.push_back({LocalPlane(place), width / 2, 1.5f + 4 * chance(5) * chance(6),
                                  chance(7) < 0.6f || width < 40 ? 0 : 1.5f + 4 * chance(8),
                                  pick(halos, 9), pick(flows, 10), Hash(seed, i, 11)});
        };
        uint32_t i = 0;
        for (; i < d.at("volcanoes").get<uint32_t>(); ++i) {
            // The power crowds the shares towards 0, and sizes grow by ratio, so small volcanoes
            // prevail. From 10 to 160 km, a draw of 0.5 gives a share of 0.177 and a width of 16.3
            // km.
            const float share = std::pow(HashFraction(seed, i, 3), 2.5f);
            make(PlaceByChance(HashFraction(seed, i, 1), HashFraction(seed, i, 2)),
                 smallest * std::pow(largest / smallest, share), i);
        }
        // An entry holds two numbers for the place and the width in km. The index runs on from the
        // loop above, so changing "volcanoes" also changes the look of these.
        for (const Json& known : d.value("at", Json::array()))
            make(PlaceAt(known.at(0), known.at(1)), known.at(2), i++);
    }

    void Paint(Globe& globe) const override {
        const float pixel = 2 * Pi / globe.width;
        ForEachRow(globe.height, [&](int y) {
            for (int x = 0; x < globe.width; ++x)
                for (const Volcano& volcano : volcanoes_)
                    Paint(globe.At(x, y), volcano, globe.radius, pixel);
        });
    }

private:
    void Paint(Spot& spot, const Volcano& volcano, float globeRadius, float pixel) const {
        // The radius as an angle in radians, the unit in which distances on the unit globe are
        // divided below.
        const float size = volcano.radius / globeRadius;
        // At twice its reach the halo has faded to about exp(-6), or 0.0025, so the cut does not
        // show. The check spares distant spots the costly noise.
        const float farthest = std::max(2 * volcano.halo, volcano.flows + 1.5f);
        if ((spot.place - volcano.plane.Centre()).SqrLength() > std::pow(farthest * size, 2.f))
            return;
        const auto at = volcano.plane.At(spot.place);
        const float east = at.east / size, north = at.north / size, reach = at.distance / size;
        // Detail finer than a pixel is left out: a radius of 8 pixels gives 3 octaves, 32 or more
        // give 5.
        const int octaves = std::clamp(int(std::log2(size / pixel)), 1, 5);
        const float wear = Layers(spot.place * (1 / size), octaves, volcano.seed);
        const float soft = std::max(0.08f, 0.9f * pixel / size);  // No edge is finer than the map

        const float halo =
            std::exp(-std::pow(reach / volcano.halo * (1 + 0.5f * wear), 2.f) * 1.5f);
        Blend(spot, volcano.haloColour, 0.55f * halo);
        if (volcano.flows > 0)
            Blend(spot, volcano.flowColour,
                  (0.6f + 0.4f * Smooth(-0.3f, 0.3f, wear)) *
                      std::max(FlowAt(volcano, 0, east, north, wear, soft),
                               FlowAt(volcano, 1, east, north, wear, soft)));
        // Noise is sampled on a circle, so the wall closes without a seam where the angle jumps
        // from π to -π. The third coordinate gives each volcano its own slice.
        const float angle = std::atan2(north, east), own = 50 * HashFraction(volcano.seed);
        const float wall =
            0.85f + 0.4f * Layers({std::cos(angle), std::sin(angle), own}, 3, volcano.seed);
        const float inside = 1 - Smooth(wall - soft, wall + soft, reach + 0.12f * wear);
        const float cooled =
            Smooth(0, 0.35f, Layers(spot.place * (0.9f / size), 3, volcano.seed + 7));
        Blend(spot, Vector3::Lerp(floor_, crust_, cooled), inside);
        // The depth is in km, heights are in radii. Where hollows overlap, their depths add up.
        spot.height -= inside * depth_ / globeRadius;
    }

    /// A tongue of lava that winds its way down and broadens where the ground is flat.
    static float FlowAt(const Volcano& volcano, uint32_t which, float east, float north, float wear,
                        float soft) {
        const auto chance = [&](uint32_t n) { return HashFraction(volcano.seed, which, n); };
        const float turn = 2 * Pi * chance(1), length = volcano.flows * (0.4f + 0.6f * chance(2));
        // Turns the axes so that one runs along the flow and the other across it, both in radii.
        const float along = east * std::cos(turn) + north * std::sin(turn);
        // This also keeps the root below from a negative argument.
        if (along < 0 || along > length)
            return 0;
        const auto bends = [&](float scale, uint32_t n) {
            return Layers({along * scale, 50 * chance(n), 0.5f}, 2, volcano.seed + n);
        };
        // The bends grow from nothing at the centre to full swing at 1.5 radii, so the flow starts
        // inside its volcano.
        const float across =
            north * std::cos(turn) - east * std::sin(turn) + bends(0.5f, 3) * std::min(along, 1.5f);
        // Narrows to a point: at three quarters of the length the width is halved.
        const float width = (0.5f + 0.5f * bends(0.9f, 4)) * std::sqrt(1 - along / length);
        return 1 - Smooth(width - soft, width + soft, std::abs(across) + 0.35f * wear);
    }

    // The strength fades the colours but leaves the depth of the hollow as it is.
    void Blend(Spot& spot, const Vector3& colour, float weight) const {
        spot.colour = Vector3::Lerp(spot.colour, colour, weight * strength_);
    }

    Vector3 floor_, crust_;
    float strength_, depth_;
    std::vector<Volcano> volcanoes_;
};

}  // namespace

std::unique_ptr<Layer> MakeVolcanoes(const Json& description, uint32_t seed) {
    return std::make_unique<Volcanoes>(description, seed);
}

}  // namespace Corvane::Maps
