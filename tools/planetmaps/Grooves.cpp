/*
 * Paints parallel grooves spot by spot, with a cell lookup splitting the sphere into fields.
 * Hashes of the cell's id decide whether a field is grooved, which way and how wide, so its spots
 * agree without shared state. Noise then varies the strength before the paint is applied.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

/// Ice that was pulled apart: fields of parallel grooves, each field in its own direction.
class Grooves : public SpotLayer {
public:
    Grooves(const Json& d, uint32_t seed)
        : seed_(seed),
          spacing_(d.at("grooves")),
          fields_(Number(d, "fields", 4)),
          share_(Number(d, "share", 0.7)),
          paint_(d) {}

protected:
    void Paint(Spot& spot, float radius) const override {
        const Vector3 bent = spot.pattern + NoiseVector(spot.pattern * 2.5f, 3, seed_ + 9) * 0.1f;
        const Cell cell = CellAt(bent * fields_, seed_);
        // With a share of 0.7, roughly three fields in ten stay bare.
        if (HashFraction(cell.id, 7) > share_)
            return;
        const float y = 2 * HashFraction(cell.id, 1) - 1, angle = 2 * Pi * HashFraction(cell.id, 2);
        const float level = std::sqrt(1 - y * y);
        const Vector3 across{level * std::cos(angle), y, level * std::sin(angle)};
        const float width = spacing_ * (0.6f + HashFraction(cell.id, 3));
        // Counts grooves along the across direction: a dot of 0.5, radius 1000 and width 10 give
        // 50, a whole number and so the crest of a line.
        const float way = Vector3::Dot(bent, across) * radius / width;
        // Bundles of grooves, some deep, some hardly there
        const float line = 0.5f + 0.5f * std::cos(2 * Pi * way);
        // Varies over about three grooves (1 / 0.31). The id shifts the lookup so fields differ,
        // and the modulus keeps that coordinate small enough for float.
        const float bundle =
            Smooth(-0.35f, 0.4f, Noise({way * 0.31f, cell.id % 97 * 1.7f, 0}, seed_));
        const float faint = Smooth(-0.6f, 0.4f, Layers(spot.pattern * (fields_ * 3), 4, seed_ + 3));
        // Fading towards the cell's edge hides the sudden change of direction between fields.
        paint_.On(spot, line * (0.2f + 0.8f * bundle) * faint * Smooth(0, 0.05f, cell.edge),
                  radius);
    }

private:
    uint32_t seed_;
    float spacing_, fields_, share_;
    Maps::Paint paint_;
};

}  // namespace

std::unique_ptr<Layer> MakeGrooves(const Json& description, uint32_t seed) {
    return std::make_unique<Grooves>(description, seed);
}

}  // namespace Corvane::Maps
