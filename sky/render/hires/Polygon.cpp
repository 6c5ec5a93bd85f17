/*
 * Tells whether a four-sided outline meets the unit square of the screen, and how large it is.
 * Both answers use Edges, which Set derives from the corners, so whoever changes Points directly
 * has to call RecalcEdges first.
 */
#include "sky/render/hires/Polygon.h"

#include <algorithm>
#include <cmath>

namespace Corvane::Sky::HiRes {

using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr std::array<Vector2, 4> Screen{{{0, 0}, {1, 0}, {0, 1}, {1, 1}}};

struct Span {
    float min, max;
};

// The axis needn't have length 1, since both figures are stretched alike.
Span ProjectPolygon(const Vector2& axis, const std::array<Vector2, 4>& corners) {
    const auto along = [&](const Vector2& corner) { return Vector2::Dot(axis, corner); };
    const auto [least, most] = std::ranges::minmax(corners, {}, along);
    return {along(least), along(most)};
}

float Cross(const Vector2& a, const Vector2& b) {
    return a.x * b.y - a.y * b.x;
}

}  // namespace

void Polygon::Set(const Vector3& p0, const Vector3& p1, const Vector3& p2, const Vector3& p3) {
    Points = {p0.XY(), p1.XY(), p2.XY(), p3.XY()};
    RecalcEdges();
}

void Polygon::RecalcEdges() {
    // Corners come in rows, but the sides go round: 1 to 0, 0 to 2, 2 to 3, 3 to 1.
    Edges = {Points[0] - Points[1], Points[2] - Points[0], Points[3] - Points[2],
             Points[1] - Points[3]};
}

// Two convex figures are apart when a line between them, along a side of either, keeps them so.
bool Polygon::EQuadCollision() const {
    const auto apart = [this](const Vector2& axis) {
        const Span own = ProjectPolygon(axis, Points), screen = ProjectPolygon(axis, Screen);
        return own.max < screen.min || own.min > screen.max;
    };
    return !apart({1, 0}) && !apart({0, 1}) && std::ranges::none_of(Edges, [&](const Vector2& e) {
        return apart({-e.y, e.x});
    });
}

float Polygon::Square() const {
    // Two triangles, split by the diagonal from corner 0 to corner 3; the whole screen gives 0.5 *
    // (1 + 1) = 1.
    return 0.5f * (std::abs(Cross(Edges[0], Edges[3])) + std::abs(Cross(Edges[1], Edges[2])));
}

}  // namespace Corvane::Sky::HiRes
