#pragma once

#include <vector>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"

namespace Engine {
class Mesh;
}

namespace Corvane::Sky {

/// The numbers of a line's mesh: a quad for each point, whose four vertices all lie on it and know
/// the points before and after. A shader spreads them on the screen.
///
/// The streams only grow. What is left in them of a longer line belongs to no triangle.
struct LineStrip {
    std::vector<Engine::Vector3> vertices;
    std::vector<Engine::Vector3> normals;   // the point before
    std::vector<Engine::Vector4> tangents;  // the point after, and a mark
    std::vector<Engine::Vector2> uv;        // the corner, −1 or 1: along and across
    std::vector<int> indices;

    void MakeRoom(int points);
    void SetPoint(int point, const Engine::Vector3& place);
    /// Reads the places, so these must be set. The ends of an open line get mirrored neighbours.
    void Connect(int points, bool cyclic);
    void SetMark(int point, float mark);
    /// Sends corners and triangles only when the number of points asks for it.
    void GiveTo(Engine::Mesh& mesh, int points);
};

}  // namespace Corvane::Sky
