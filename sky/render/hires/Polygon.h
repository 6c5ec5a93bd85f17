#pragma once

#include <array>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace Corvane::Sky::HiRes {

/// The outline of a tile on the screen, whose sides are 1 long here. Corners as a tile has them:
/// lower left, lower right, upper left, upper right.
class Polygon {
public:
    std::array<Engine::Vector2, 4> Points;
    std::array<Engine::Vector2, 4> Edges;

    void Set(const Engine::Vector3& p0, const Engine::Vector3& p1, const Engine::Vector3& p2,
             const Engine::Vector3& p3);
    void RecalcEdges();

    /// Whether it meets the screen; touching counts.
    bool EQuadCollision() const;
    /// Its area; 1 is the whole screen.
    float Square() const;
};

}  // namespace Corvane::Sky::HiRes
