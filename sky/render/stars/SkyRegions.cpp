/*
 * Cuts the sky round a node into 54 cells of direction, a 3 by 3 grid on each side of a cube, and
 * leaves undrawn those beside the camera's picture. Split sorts a mesh's triangles into a submesh
 * per cell, SeenBy tests a cone round each cell against the view's four side planes, and Show
 * hands out the material by the resulting mask. One number serves as cell, submesh, bit and
 * material slot, so Split comes first, and its result is the `nearest` of SeenBy.
 */
#include "sky/render/stars/SkyRegions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "engine/scene/Node.h"

namespace Corvane::Sky::SkyRegions {

using Engine::Vector3;

namespace {

// Squares on the six sides of a cube.
constexpr int Across = 3, Count = 6 * Across * Across;

struct Cone {
    Vector3 axis;
    float sine;  // of the angle between axis and edge

    /// The most that a direction in it has in common with this one, from −1 to 1.
    float Towards(const Vector3& direction) const {
        // Outside the cone this is the cosine of the angle to its near edge, cos(a − h) = cos a ·
        // cos h + sin a · sin h. Both vectors must have length 1.
        const float along = Vector3::Dot(direction, axis), cosine = std::sqrt(1 - sine * sine);
        // Rounding may bring it below −1.
        const float aside = std::sqrt(std::max(1 - along * along, 0.0f));
        return along > cosine ? 1 : along * cosine + aside * sine;
    }
};

/// What lies on its side has Dot(normal, place) + offset ≥ 0.
struct Plane {
    Vector3 normal;
    float offset;
};

// The longest component picks the cube's side, the other two, divided by it, the square there:
// (0.5, 0, −1) is on side 5 in cells 2 and 1, so (5 · 3 + 2) · 3 + 1 = 52.
int RegionOf(const Vector3& direction) {
    const std::array<float, 3> d = {direction.x, direction.y, direction.z};
    int axis = 0;
    for (int i = 1; i < 3; ++i)
        if (std::abs(d[i]) > std::abs(d[axis]))
            axis = i;
    if (d[axis] == 0)
        return 0;
    const auto cell = [&](float across) {
        const float share = across / std::abs(d[axis]) * 0.5f + 0.5f;
        // On a cube's edge `share` reaches 1 and would give cell 3.
        return std::clamp(static_cast<int>(share * Across), 0, Across - 1);
    };
    const int side = axis * 2 + (d[axis] < 0 ? 1 : 0);
    return (side * Across + cell(d[(axis + 1) % 3])) * Across + cell(d[(axis + 2) % 3]);
}

/// Around a region, found from its middle and corners.
Cone ConeOf(int region) {
    const int side = region / (Across * Across), axis = side / 2;
    const auto at = [&](float u, float v) {
        std::array<float, 3> d;
        d[axis] = side % 2 ? -1.f : 1.f;
        d[(axis + 1) % 3] = (float(region / Across % Across) + u) / Across * 2 - 1;
        d[(axis + 2) % 3] = (float(region % Across) + v) / Across * 2 - 1;
        return Vector3{d[0], d[1], d[2]}.Normalized();
    };
    const Vector3 middle = at(0.5f, 0.5f);
    // The cell is convex, so its farthest point from the middle is a corner.
    float sine = 0;
    for (const auto& [u, v] : {std::pair{0.f, 0.f}, {0.f, 1.f}, {1.f, 0.f}, {1.f, 1.f}})
        sine = std::max(sine, Vector3::Cross(middle, at(u, v)).Length());
    return {middle, sine};
}

const std::array<Cone, Count>& Cones() {
    static const auto cones = [] {
        std::array<Cone, Count> all;
        for (int i = 0; i < Count; ++i)
            all[i] = ConeOf(i);
        return all;
    }();
    return cones;
}

/// The sides of what a camera sees, for places in a node.
std::array<Plane, 4> Sides(const Engine::Camera& camera, const Engine::Node& node, float margin) {
    const Engine::Matrix4x4 toClip =
        camera.ProjectionMatrix() * camera.WorldToCamera() * node.LocalToWorld();
    const auto side = [&](int row, float sign) {
        const auto at = [&](int column) {
            return toClip.At(3, column) * (1 + margin) + sign * toClip.At(row, column);
        };
        // The planes are w · (1 + margin) ± x ≥ 0, and likewise for y. Division by the length
        // turns `offset` into a distance, which SeenBy needs.
        const Vector3 normal{at(0), at(1), at(2)};
        return Plane{normal.Normalized(), at(3) / normal.Length()};
    };
    return {side(0, 1), side(0, -1), side(1, 1), side(1, -1)};
}

}  // namespace

float Split(Engine::Mesh& field) {
    float nearest = std::numeric_limits<float>::max();
    for (const Vector3& star : field.Vertices())
        nearest = std::min(nearest, star.Length());
    if (field.SubMeshCount() != 1)
        return nearest;
    std::array<std::vector<int>, Count> regions;
    const std::vector<int> all = field.Triangles();
    for (size_t i = 0; i + 2 < all.size(); i += 3) {
        // A triangle goes whole to the cell of its first corner; the vertices stay untouched.
        auto& region = regions[RegionOf(field.Vertices()[all[i]])];
        region.insert(region.end(), {all[i], all[i + 1], all[i + 2]});
    }
    field.SetSubMeshCount(Count);
    for (int i = 0; i < Count; ++i)
        field.SetTriangles(std::move(regions[i]), i);
    return nearest;
}

uint64_t SeenBy(const Engine::Camera& camera, const Engine::Node& node, float nearest,
                float margin) {
    const auto sides = Sides(camera, node, margin);
    uint64_t seen = 0;
    for (int i = 0; i < Count; ++i) {
        const bool isSeen = std::ranges::all_of(sides, [&](const Plane& side) {
            // Stars stand at `nearest` or beyond. If the cone leans towards the plane's inner
            // side, far ones may always be inside; otherwise the nearest have the best chance.
            // With −0.5, 10 and an offset of 4 that is −1: hidden.
            const float towards = Cones()[i].Towards(side.normal);
            return towards >= 0 || towards * nearest + side.offset >= 0;
        });
        // 54 bits don't fit an int, so the value is widened before the shift.
        seen |= uint64_t{isSeen} << i;
    }
    return seen;
}

void Show(Engine::MeshRenderer& field, const Engine::Ref<Engine::Material>& material,
          uint64_t regions) {
    Engine::MeshRenderer::Materials materials(Count);
    for (int i = 0; i < Count; ++i)
        if (regions >> i & 1)
            materials[i] = material;
    field.SetSharedMaterials(std::move(materials));
}

}  // namespace Corvane::Sky::SkyRegions
