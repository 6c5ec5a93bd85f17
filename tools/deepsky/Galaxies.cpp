/*
 * Builds galaxies out of soft clouds, stars and dust, by type. MakeGalaxy looks the type up among
 * the spirals, then tries E0 to E7 and "Irr", and throws for anything else. A SpiralArtist lays
 * down disc, bulge, bar, arms, loose pieces and a dust ring, steered by one row of the table;
 * ellipticals and irregulars have a function each. A drawing takes its chances from one Dice with
 * a fixed seed, so an added draw also shifts what the later steps get.
 */
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Errors.h"
#include "tools/deepsky/Models.h"

namespace Corvane::DeepSky {

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
// In radii of the disc; the heights of a spiral's disc, arms and dust are shares or multiples of
// it.
constexpr float DiscHeight = 0.02f;

const Vector3 OldStars(1, 0.83f, 0.6f), DiscStars(0.95f, 0.88f, 0.82f), YoungStars(0.5f, 0.68f, 1),
    Hydrogen(1, 0.3f, 0.42f);

/// What makes one type of spiral look different from another. Lengths are in radii of the disc.
struct Spiral {
    const char* type;
    float bulge;  // its radius
    float disc;   // light of its smooth part
    float bar;    // half of its length; 0: none
    float begin;  // of the arms
    float pitch;  // degrees; larger means wider open
    float arms;   // how bright they are
    float young;  // how many blue and pink clouds they have
    float torn;   // 0: two clean arms, 1: many pieces
    // Multiplies what a dust cloud hides; AddDust caps the product.
    float dust;
    float ring;  // of dust in the outer disc
};
// The position of a row is also its seed, so a new row in front of others changes how those look.
// S0 has neither arms nor pieces, as both of its values are 0.
constexpr Spiral Spirals[] = {{"S0", 0.36f, 0.8f, 0, 0.3f, 10, 0, 0, 0, 1, 0.3f},
                              {"Sa", 0.36f, 0.5f, 0, 0.3f, 12, 0.4f, 0.4f, 0.9f, 1.2f, 0.8f},
                              {"Sb", 0.2f, 1.1f, 0, 0.2f, 11, 0.5f, 0.7f, 1.4f, 1.8f, 0},
                              {"Sc", 0.12f, 1.2f, 0, 0.09f, 19, 0.68f, 1.1f, 1.3f, 1.2f, 0},
                              {"SBa", 0.25f, 0.8f, 0.34f, 0.32f, 12, 0.6f, 0.4f, 0.6f, 1, 0},
                              {"SBb", 0.17f, 0.8f, 0.28f, 0.27f, 16, 0.8f, 0.8f, 0.8f, 1.1f, 0},
                              {"SBc", 0.1f, 1.1f, 0.14f, 0.13f, 23, 0.7f, 1.1f, 2.2f, 1, 0}};

/// Layers of light on top of one another, as the brightness of such bodies falls outwards.
struct Layer {
    float radius, light;
};
constexpr Layer DiscLayers[] = {{0.25f, 0.3f}, {0.5f, 0.5f}, {0.8f, 0.55f}, {1.15f, 0.35f}};
constexpr Layer BulgeLayers[] = {{0.12f, 0.35f}, {0.3f, 0.3f}, {0.6f, 0.35f},
                                 {1.1f, 0.6f},   {1.8f, 0.6f}, {2.8f, 0.32f}};
constexpr Layer EllipticalLayers[] = {{0.04f, 1.5f}, {0.1f, 1.2f}, {0.2f, 1.1f}, {0.36f, 1.1f},
                                      {0.6f, 1},     {0.9f, 0.7f}, {1.3f, 0.3f}};

/// In the disc, with the angle running clockwise as seen from above.
Vector3 InDisc(float r, float angle, float y) {
    return {r * std::cos(angle), y, -r * std::sin(angle)};
}

class SpiralArtist {
public:
    // `shape` must be an element of Spirals, because its distance from the start of the table
    // makes the seed.
    explicit SpiralArtist(const Spiral& shape)
        : shape_(shape), dice_(uint32_t(&shape - Spirals) + 1) {}

    CloudModel Draw() {
        DrawDisc();
        DrawBulge();
        if (shape_.bar > 0)
            DrawBar();
        if (shape_.arms > 0)
            for (const float start : {0.f, Pi})
                DrawArm(start, shape_.begin, 1, 1);
        // About 36 pieces for Sa with 0.9, and 88 for SBc with 2.2.
        for (int i = 0; i < int(40 * shape_.torn); ++i)
            DrawPiece();
        DrawDustRing();
        // Gives the model away, so an artist can draw once.
        return std::move(model_);
    }

private:
    float AngleAt(float r) const {
        // A logarithmic spiral, which crosses all radii at the same pitch. The angle is 0 where
        // the arms begin. Sc goes from 0.09 to 1 at 19 degrees: ln(11.1) / tan(19) is about 7
        // radians, a little more than one turn. A smaller pitch winds tighter.
        return std::log(r / shape_.begin) / std::tan(shape_.pitch * Pi / 180);
    }
    float Height() { return DiscHeight * dice_.Between(-0.2f, 0.2f); }

    void DrawDisc() {
        for (const auto& [radius, light] : DiscLayers)
            model_.Add({{0, 0.3f * DiscHeight, 0},
                        radius,
                        DiscHeight * 1.5f,
                        DiscStars * (light * shape_.disc)});
    }

    void DrawBulge() {
        constexpr float Flatness = 0.7f;
        for (const auto& [radius, light] : BulgeLayers) {
            const float size = radius * shape_.bulge, height = size * Flatness;
            // Two halves, so that dust can lie between them.
            model_.Add({{0, 0.35f * height, 0}, size, 0.8f * height, OldStars * light, 0, true});
        }
    }

    void DrawBar() {
        constexpr int Puffs = 15;
        // Puffs from one tip to the other, 31 in all; their light falls from 0.3 in the middle to
        // 0.15 at the tips.
        for (int i = -Puffs; i <= Puffs; ++i) {
            const float along = float(i) / Puffs, size = 0.3f * shape_.bar;
            model_.Add({{along * shape_.bar, 0.2f * size, 0},
                        size,
                        0.5f * size,
                        OldStars * (0.3f * (1 - 0.5f * along * along)),
                        0,
                        true});
        }
        for (const float side : {1.f, -1.f})  // Dust along its leading edges
            for (int i = 2; i < Puffs; ++i) {
                // Begins at the third puff, which keeps the middle free of dust. For the second
                // side the negative radius lands opposite. The growing angle brings the lane back
                // towards the axis: it lies 0.13 of the bar's half length beside it near the
                // middle and about 0.03 at the last cloud.
                const float along = float(i) / Puffs * shape_.bar;
                AddDust(InDisc(side * along, 0.12f * along / shape_.bar, 0) +
                            Vector3(0, 0, side * 0.13f * shape_.bar),
                        0.05f, 0.1f);
            }
    }

    /// From one radius to another; `strength` of a main arm is 1.
    void DrawArm(float start, float from, float to, float strength) {
        // The length with its pieces measured against the radius where they lie. Clouds grow
        // outwards as well, so steps that are even in this measure cover the arm evenly. Sc has
        // 2.41 / sin(19) = 7.4, which makes 332 steps for a main arm.
        const float length = std::log(to / from) / std::sin(shape_.pitch * Pi / 180);
        const float phase = dice_.Between(0, 6);
        const int steps = int(45 * length * strength);
        for (int i = 0; i < steps; ++i) {
            // Even steps along the arm.
            const float r = from * std::pow(to / from, (float(i) + dice_.Between(0, 1)) / steps);
            // Two waves along the arm, between 0.3 and 1.2 together. The phase is drawn anew for
            // each arm, so that the clumps of two arms don't match.
            const float clumps = 0.75f + 0.25f * std::sin(9 * AngleAt(r) + phase) +
                                 0.2f * std::sin(23 * AngleAt(r) + 2 * phase);
            // Light starts to fade outwards at a radius of about 0.76 and would be gone at 1.05.
            // At the inner end a main arm reaches full light at twice its first radius, a piece
            // already at 1.25 times; neither starts below 0.15.
            const float fade = std::clamp((1.05f - r) * 3.5f, 0.f, 1.f) *
                               std::clamp((r / from - 1) * (strength == 1 ? 1 : 4), 0.15f, 1.f);
            DrawArmAt(start + AngleAt(r), r, clumps * fade * strength);
        }
    }

    void DrawArmAt(float angle, float r, float light) {
        const float width = 0.022f + 0.07f * r;
        // Scatters round the arm, and `inwards` counts in widths towards the middle. Dust uses 1.5
        // of them and hydrogen 0.3, so a dark lane follows the inner edge.
        const auto place = [&](float spread, float inwards = 0) {
            return InDisc(r - inwards * width + dice_.Bell() * spread * width,
                          angle + dice_.Bell() * spread * 0.05f, Height());
        };
        const float bright = light * shape_.arms;
        if (dice_.Between(0, 1) < 0.3f)
            model_.Add({place(0.5f), 1.9f * width, DiscHeight, DiscStars * (0.33f * bright)});
        // With `young` at 1.1, as in Sc, 99 of 100 steps get a blue cloud; with 0.4, as in Sa, 36.
        if (dice_.Between(0, 1) < 0.9f * shape_.young)
            model_.Add({place(0.55f), width * dice_.Between(0.35f, 0.9f), 0.6f * DiscHeight,
                        YoungStars * (bright * dice_.Between(0.24f, 0.87f))});
        if (dice_.Between(0, 1) < 0.16f * shape_.young)
            model_.Add({place(0.3f, 0.3f), dice_.Between(0.006f, 0.014f), 0.4f * DiscHeight,
                        Hydrogen * (1.8f * light)});
        for (int i = 0; i < 2; ++i)
            if (dice_.Between(0, 1) < 0.8f * shape_.young)
                model_.AddStar(place(0.9f), dice_.Between(0.04f, 0.1f),
                               Vector3(0.75f, 0.85f, 1) * (1.4f * light));
        // Clumps can lift the light above 1, but the dust shouldn't grow with them beyond that.
        if (dice_.Between(0, 1) < 0.8f)
            AddDust(place(0.3f, 1.5f), width * dice_.Between(0.4f, 0.9f),
                    0.38f * std::min(light, 1.f));
    }

    /// A feather between the arms.
    void DrawPiece() {
        // Starts clear of the inner end of the arms and stops at the edge of the disc. Its
        // strength stays below 1, which is how DrawArm tells it from a main arm.
        const float from = std::max(shape_.begin * 1.2f, dice_.Between(0.15f, 0.8f));
        DrawArm(dice_.Between(0, 2 * Pi), from, std::min(1.f, from * dice_.Between(1.2f, 1.7f)),
                dice_.Between(0.4f, 0.8f));
    }

    void DrawDustRing() {
        constexpr int Clouds = 260;
        // Evenly spaced round the disc, near a radius of 0.84. Without a ring the loop ends at
        // once and draws no chances.
        for (int i = 0; i < Clouds && shape_.ring > 0; ++i)
            AddDust(InDisc(0.84f + 0.035f * dice_.Bell(), 2 * Pi * float(i) / Clouds, 0),
                    dice_.Between(0.03f, 0.06f), shape_.ring * dice_.Between(0.2f, 0.45f),
                    0.8f * DiscHeight);
    }

    // Drops the height of `at`: dust lies in the plane y = 0, whatever place the caller worked
    // out. The cap leaves some light through the middle of even the thickest cloud.
    void AddDust(const Vector3& at, float radius, float hides, float height = 0.35f * DiscHeight) {
        model_.Add({{at.x, 0, at.z},
                    radius,
                    height,
                    Vector3(0.012f, 0.006f, 0.003f),
                    std::min(hides * shape_.dust, 0.9f)});
    }

    const Spiral& shape_;
    Dice dice_;
    CloudModel model_;
};

/// `flattening` as in the type: 0 round, 7 the flattest.
CloudModel DrawElliptical(int flattening) {
    // 1 for E0 and 0.3 for E7.
    const float height = 1 - 0.1f * float(flattening);
    CloudModel model;
    for (const auto& [radius, light] : EllipticalLayers)
        model.Add({{}, radius, height * radius, OldStars * light});
    // Globular clusters swarm round it.
    Dice dice(50 + flattening);
    for (int i = 0; i < 420; ++i) {
        // The power crowds them inwards: half lie within 0.08 + 0.8 * 0.38 = 0.38 of the middle.
        // Only y is squeezed below, to match the body.
        const Vector3 at = dice.Direction() * (0.08f + 0.8f * std::pow(dice.Between(0, 1), 1.4f));
        model.AddStar({at.x, at.y * height, at.z}, dice.Between(0.03f, 0.07f),
                      Vector3(1.2f, 1, 0.75f));
    }
    return model;
}

/// A torn disc, with gas that streams out of its middle on both sides.
CloudModel DrawIrregular() {
    Dice dice(70);
    CloudModel model;
    for (const auto& [radius, light] : DiscLayers)
        model.Add({{0, 0.02f, 0}, radius, 0.14f * radius + 0.02f, DiscStars * (0.95f * light)});
    for (int i = 0; i < 420; ++i) {  // Patches
        const float r = std::abs(dice.Bell()) * 0.38f;
        const float size = dice.Between(0.015f, 0.06f);
        // The light falls with the radius but keeps a fifth, so outer patches don't vanish or turn
        // negative.
        model.Add({InDisc(r, dice.Between(0, 2 * Pi), dice.Between(0.002f, 0.05f)), size,
                   0.6f * size,
                   (dice.Between(0, 1) < 0.5f ? YoungStars : DiscStars) *
                       (dice.Between(0.03f, 0.2f) * std::max(0.2f, 1 - r))});
    }
    for (int i = 0; i < 60; ++i) {  // Threads of gas
        Vector3 at = InDisc(dice.Between(0, 0.15f), dice.Between(0, 2 * Pi), 0.03f);
        // Leads away from the middle and upwards. Chance bends it sideways only, so a thread
        // climbs 0.03 with each step while its light falls: to 0.70 of the start at y = 0.06 and
        // to 0.06 at 0.48.
        Vector3 way(at.x * 0.2f, 0.03f, at.z * 0.2f);
        const int length = int(dice.Between(4, 16));
        for (int k = 0; k < length; ++k) {
            way = way + Vector3(dice.Bell(), 0, dice.Bell()) * 0.006f;
            at = at + way;
            model.Add({at, dice.Between(0.01f, 0.03f), 0.03f,
                       Hydrogen * (3 * dice.Between(0.2f, 1) * std::exp(-6 * at.y))});
        }
    }
    for (int i = 0; i < 14; ++i) {  // Dust in pieces across the middle
        // The turn is fixed for a chain of 14 clouds, so they form an arc round the middle instead
        // of a heap.
        const float angle = dice.Between(0, 2 * Pi), turn = dice.Between(-0.08f, 0.08f);
        const float r = std::abs(dice.Bell()) * 0.25f;
        for (int k = 0; k < 14; ++k)
            model.Add({InDisc(r + 0.01f * dice.Bell(), angle + turn * float(k), 0),
                       dice.Between(0.02f, 0.045f), dice.Between(0.01f, 0.03f),
                       Vector3(0.012f, 0.005f, 0.003f), dice.Between(0.05f, 0.25f)});
    }
    return model;
}

}  // namespace

CloudModel MakeGalaxy(const std::string& type) {
    // By reference, since the artist needs the element of the table and not a copy.
    for (const Spiral& spiral : Spirals)
        if (type == spiral.type)
            return SpiralArtist(spiral).Draw();
    // Stops at 7, so the height that DrawElliptical works out stays at 0.3 or more.
    if (type.size() == 2 && type[0] == 'E' && type[1] >= '0' && type[1] <= '7')
        return DrawElliptical(type[1] - '0');
    if (type == "Irr")
        return DrawIrregular();
    throw Engine::FormatError(fmt::format("expected a type of galaxies, got \"{}\"", type));
}

}  // namespace Corvane::DeepSky
