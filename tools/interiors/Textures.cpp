#include "tools/interiors/Textures.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/core/Errors.h"
#include "tools/maps/Noise.h"

namespace Corvane::Interiors {

using Engine::Vector3;
using Maps::Layers;
using Maps::NoiseVector;
using Maps::Ridges;
using Maps::Smooth;

namespace {

Vector3 Direction(const Spot& spot) {
    return spot.place / std::max(spot.radius, 1e-3f);
}

/// Stirred up, as liquids are.
Vector3 Stirred(const Spot& spot, float waves, float strength) {
    return spot.place * waves + NoiseVector(spot.place * waves * 0.7f, 2, spot.seed + 7) * strength;
}

Pattern Plain(const Spot&) {
    return {};
}

Pattern Plasma(const Spot& spot) {
    const float cloud = Layers(Stirred(spot, 9, 0.5f), 4, spot.seed);
    return {0.4f * cloud, 0, {}};
}

/// Light that finds its way out.
Pattern Rays(const Spot& spot) {
    const Vector3 along = Direction(spot) * 26 + spot.place * 2.5f;
    const float ray = Layers(along, 3, spot.seed);
    return {0.14f * ray + 0.08f * Layers(spot.place * 6, 3, spot.seed + 3), 0.09f * ray, {}};
}

/// Hot gas that rises in columns and sinks between them.
Pattern Cells(const Spot& spot) {
    const Vector3 bent = Direction(spot) * 7 + Vector3{0, 0, spot.radius * 1.5f} +
                         NoiseVector(spot.place * 9, 3, spot.seed + 5) * 0.35f;
    const float lane = Ridges(bent, 3, spot.seed);
    const float grain = Layers(spot.place * 45, 3, spot.seed + 9);
    return {0.55f * (lane - 0.45f) + 0.08f * grain, -0.3f * (lane - 0.35f) + 0.05f * grain, {}};
}

Pattern Iron(const Spot& spot) {
    const float grain = Ridges(spot.place * 26, 4, spot.seed);
    return {0.2f * (grain - 0.4f), 0.14f * (grain - 0.35f), {}};
}

Pattern Melt(const Spot& spot) {
    const float swirl = Layers(Stirred(spot, 7, 1.1f), 5, spot.seed);
    return {0.65f * swirl, 0.05f * swirl * swirl, {}};
}

/// Warm rock rises in plumes with broad heads, cold rock sinks.
Pattern Rock(const Spot& spot) {
    const Vector3 plume = Direction(spot) * 4.2f + spot.place * 2.2f +
                          NoiseVector(spot.place * 6, 3, spot.seed + 5) * 0.5f;
    const float warm = Layers(plume, 4, spot.seed);
    const float grain = Layers(spot.place * 70, 3, spot.seed + 9);
    return {-0.6f * warm, 0.16f * warm + 0.09f * grain, {}};
}

/// Rock with melt in its pores.
Pattern Sponge(const Spot& spot) {
    Pattern pattern = Rock(spot);
    const float pore = Smooth(0.62f, 0.85f, Ridges(Stirred(spot, 13, 0.6f), 3, spot.seed + 21));
    pattern.added = Vector3{0.55f, 0.24f, 0.04f} * pore;
    return pattern;
}

Pattern Seeping(const Spot& spot) {
    Pattern pattern = Rock(spot);
    const float pore = Smooth(0.62f, 0.85f, Ridges(Stirred(spot, 13, 0.6f), 3, spot.seed + 21));
    pattern.added = Vector3{0.02f, 0.14f, 0.24f} * pore;
    return pattern;
}

Pattern Crust(const Spot& spot) {
    const float stone = Layers(Direction(spot) * 60 + spot.place * 90, 3, spot.seed);
    return {0.2f * stone, 0.16f * stone, {}};
}

/// Dark stones in something pale, more of them the deeper they lie.
Pattern Mixture(const Spot& spot) {
    const float stones = Layers(spot.place * 22, 5, spot.seed);
    const float much = Layers(spot.place * 5, 3, spot.seed + 3);
    const float pale = Smooth(-0.25f, 0.45f, stones + 0.8f * spot.height - 0.45f);
    return {0.35f * much, 0.32f * (pale - 0.45f) + 0.08f * much, {}};
}

Pattern Metal(const Spot& spot) {
    const float flow = Layers(Stirred(spot, 5, 0.9f) + Direction(spot) * 2, 5, spot.seed);
    const float sheen = Ridges(Stirred(spot, 4, 1.0f), 3, spot.seed + 11);
    return {0.4f * flow, 0.2f * (sheen - 0.4f) + 0.05f * flow, {}};
}

/// Shells that lie over each other and drift.
Pattern Gas(const Spot& spot) {
    const float drift = Layers(Direction(spot) * 3, 3, spot.seed + 3);
    const float shell =
        Layers({(spot.radius + 0.012f * drift) * 42, drift * 0.6f, 0.5f}, 3, spot.seed);
    return {0.14f * shell, 0.07f * shell + 0.04f * drift, {}};
}

/// Heavy things that dissolve: no sharp edge anywhere.
Pattern Swirl(const Spot& spot) {
    const float swirl = Layers(Stirred(spot, 4, 1.4f), 4, spot.seed);
    return {0.55f * swirl, 0.1f * swirl, {}};
}

Pattern Fluid(const Spot& spot) {
    const float swirl = Layers(Stirred(spot, 4.5f, 1.2f), 5, spot.seed);
    return {0.45f * swirl, 0.13f * swirl, {}};
}

Pattern Water(const Spot& spot) {
    const float wave = Layers(Stirred(spot, 16, 0.8f), 3, spot.seed);
    return {0.2f * wave, 0.07f * wave, {}};
}

Pattern Ice(const Spot& spot) {
    const float crack =
        Smooth(0.72f, 0.95f, Ridges(Direction(spot) * 17 + spot.place * 5, 2, spot.seed));
    const float cloud = Layers(spot.place * 14, 4, spot.seed + 3);
    return {0.3f * cloud, 0.07f * cloud - 0.16f * crack, {}};
}

const std::map<std::string, Pattern (*)(const Spot&), std::less<>> Known{
    {"plain", Plain},     {"plasma", Plasma}, {"rays", Rays},   {"cells", Cells},
    {"iron", Iron},       {"melt", Melt},     {"rock", Rock},   {"sponge", Sponge},
    {"seeping", Seeping}, {"crust", Crust},   {"mix", Mixture}, {"metal", Metal},
    {"gas", Gas},         {"fluid", Fluid},   {"water", Water}, {"ice", Ice},
    {"swirl", Swirl}};

}  // namespace

Pattern PatternAt(const std::string& texture, const Spot& spot) {
    const auto found = Known.find(texture);
    if (found == Known.end())
        throw Engine::FormatError("interiors.tsv: no texture is called " + texture);
    return found->second(spot);
}

}  // namespace Corvane::Interiors
