/*
 * Works out how much of the sky a craft on level ground hides from each place around it. CoversOf
 * first flattens the triangles into a grid and keeps, for each cell that something covers, the
 * lowest height above the ground. ShadowOf then adds up, for each cell of the ground, the share of
 * the sky that all those covers take away. Both use the same grid, so a column and row mean the
 * same place in either.
 */
#include "tools/craft/Shadow.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace Corvane::Craft {

namespace {

constexpr int Side = 128;
constexpr float Reach = 1.25f;  // From the middle to the picture's border, in radii of the craft
constexpr float Cell = 2 * Reach / Side;

/// What hangs lowest over one cell of the ground.
struct Cover {
    int x, y;
    float height;
};

float Turning(const Vector2& a, const Vector2& b, const Vector2& c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

std::vector<Cover> CoversOf(const Solid& solid) {
    constexpr float Open = std::numeric_limits<float>::max();
    float ground = Open;
    for (const Corner& corner : solid.corners)
        ground = std::min(ground, corner.position.y);
    std::vector<float> lowest(size_t(Side) * Side, Open);
    for (size_t i = 0; i + 2 < solid.corners.size(); i += 3) {
        Vector2 p[3];  // In cells; row 0 lies at the far end of z.
        float heights[3];
        for (int k = 0; k < 3; ++k) {
            const Vector3& place = solid.corners[i + k].position;
            // Whole numbers are the middles of cells: x = 0 gives 1.25 / Cell - 0.5 = 63.5, the
            // border between cells 63 and 64.
            p[k] = {(Reach + place.x) / Cell - 0.5f, (Reach - place.z) / Cell - 0.5f};
            heights[k] = place.y - ground;
        }
        const float whole = Turning(p[0], p[1], p[2]);
        if (std::abs(whole) < 1e-6f)
            continue;  // Upright
        const auto [left, right] = std::minmax({p[0].x, p[1].x, p[2].x});
        const auto [top, bottom] = std::minmax({p[0].y, p[1].y, p[2].y});
        for (int y = int(std::ceil(top)); y <= int(bottom); ++y)
            for (int x = int(std::ceil(left)); x <= int(right); ++x) {
                const Vector2 here{float(x), float(y)};
                // Dividing by the signed area makes the shares positive inside the triangle,
                // whichever way round its corners run.
                const float a = Turning(here, p[1], p[2]) / whole;
                const float b = Turning(p[0], here, p[2]) / whole, c = 1 - a - b;
                if (std::min({a, b, c}) < 0)
                    continue;
                float& height = lowest[size_t(y) * Side + x];
                height = std::min(height, a * heights[0] + b * heights[1] + c * heights[2]);
            }
    }
    std::vector<Cover> covers;
    // Heights are at least half a cell, so that ShadowOf never divides by zero where a foot
    // touches the ground.
    for (int i = 0; i < Side * Side; ++i)
        if (lowest[i] != Open)
            covers.push_back({i % Side, i / Side, std::max(lowest[i], Cell / 2)});
    return covers;
}

}  // namespace

Maps::Picture ShadowOf(const Solid& finished) {
    const std::vector<Cover> covers = CoversOf(finished);
    Maps::Picture shadow(Side, Side);
    Maps::ForEachRow(Side, [&](int y) {
        for (int x = 0; x < Side; ++x) {
            float hidden = 0;
            for (const Cover& cover : covers) {
                // Its share of an evenly bright sky, as level ground sees it
                const float dx = (cover.x - x) * Cell, dy = (cover.y - y) * Cell;
                // Ground and cover are both level, so each adds a factor height / distance: area *
                // h2 / (pi * distance^4).
                const float h2 = cover.height * cover.height, r2 = dx * dx + dy * dy + h2;
                hidden += Cell * Cell * h2 / (std::numbers::pi_v<float> * r2 * r2);
            }
            // Nothing is seen at the border, where the picture ends.
            const float edge = float(std::min({x, y, Side - 1 - x, Side - 1 - y})) / (Side / 16);
            // The fade is complete eight cells in from the border, where edge reaches 1.
            shadow.At(x, y) = Vector3::One * (std::min(hidden, 1.f) * std::min(edge, 1.f));
        }
    });
    return shadow;
}

}  // namespace Corvane::Craft
