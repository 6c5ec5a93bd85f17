#pragma once

#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/render/Mesh.h"

namespace Corvane::Craft {

using Engine::Vector2;
using Engine::Vector3;

/// What a part is made of: the number of its picture on the common map, row by row from below.
struct Paint {
    int picture = 0;
    Engine::Color tint = Engine::Color::White;
};

struct Corner {
    Vector3 position, normal;
    Vector2 uv;
    /// Of the map's pictures that lie side by side on one unit of length; 0: `uv` says it itself.
    float pictures = 0;
    Paint paint;
};

struct Placement {
    Vector3 scale{1, 1, 1};  // First
    Engine::Quaternion turn;
    Vector3 at;
};

/// Loose triangles, three corners each. Their order doesn't matter: the normals say what is
/// outside.
class Solid {
public:
    std::vector<Corner> corners;

    void Add(const Solid& other, const Placement& placement = {});
    void Triangle(const Corner& a, const Corner& b, const Corner& c);
    /// Flat, with corners in a circle; seen from where `normal` points.
    void Face(const std::vector<Vector3>& outline, const Vector3& normal, const Paint& paint);

    /// The smallest ball around it, roughly.
    struct Ball {
        Vector3 centre;
        float radius = 0;
    };
    Ball Surrounding() const;

    /// Equal corners are shared. `pictureSize`: how large the map's pictures lie on a surface.
    Engine::Ref<Engine::Mesh> ToMesh(float pictureSize) const;
};

// Parts around their own middle, with y upwards. Lengths are those of the description.

Solid Box(const Vector3& size, const Vector2& top, const Paint& paint);
/// Points of radius and height, turned about y. Soft: round along the line too.
Solid Profile(const std::vector<Vector2>& line, int sides, bool soft, const Paint& paint);
/// Between two latitudes in degrees.
Solid Sphere(float radius, float from, float to, int sides, const Paint& paint);
/// Opens upwards; its feed stands at `feed`, or there is none.
Solid Dish(float radius, float depth, float feed, const Paint& paint);
/// Lies flat; its longer side shows so many cells. 0: the whole picture, once.
Solid Panel(const Vector2& size, float cells, const Paint& front, const Paint& back);
Solid Tube(const std::vector<Vector3>& points, float from, float to, int sides, const Paint& paint);
Solid Truss(const Vector3& from, const Vector3& to, float width, int bays, const Paint& paint);
/// Its axle runs along x.
Solid Wheel(float radius, float width, const Paint& paint);
/// An outline of x and z, upright walls around it. Every point must be seen from the middle.
Solid Plate(const std::vector<Vector2>& outline, float thickness, const Paint& paint);

}  // namespace Corvane::Craft
