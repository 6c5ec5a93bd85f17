/*
 * Builds globes whose radius comes from a Shape function, and flat rings. Globe walks a grid of u
 * and v, CornerAt probes the shape around each point for position, normal and tangent, and the
 * finished arrays move into the mesh. Round, Flattened and Lumpy return functions that own copies
 * of their values, so these can outlive the call that made them.
 */
#include "tools/skymeshes/Globes.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/math/Random.h"

namespace Corvane::Meshes {

using Engine::Mesh;
using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

namespace {

constexpr double Pi = std::numbers::pi;

// Takes latitude first, in radians. It computes in double and rounds only the result to float.
Vector3 DirectionAt(double latitude, double longitude) {
    return {float(std::cos(latitude) * std::cos(longitude)), float(std::sin(latitude)),
            float(std::cos(latitude) * std::sin(longitude))};
}

struct Corner {
    Vector3 position, normal;
    Vector4 tangent;
    Vector2 uv;
};

/// The slope comes from neighbouring points, so any shape gets its own normals.
Corner CornerAt(double u, double v, const Shape& shape) {
    constexpr double Step = 1e-3;
    // The middle of the map, u = v = 0.5, lies on x; v = 0 is the south pole. With u = 0.75 and v
    // = 0.5 the point lies on z.
    const double longitude = (u - 0.5) * 2 * Pi, latitude = (v - 0.5) * Pi;
    const auto place = [&](double phi, double lambda) {
        const Vector3 direction = DirectionAt(phi, lambda);
        return direction * float(shape(direction));
    };
    // At a pole east and north come from the meridian that the triangle stands on.
    const double inside = std::clamp(latitude, -Pi / 2 + 2 * Step, Pi / 2 - 2 * Step);
    // The clamp to two steps from the pole keeps these samples on one side of it and east longer
    // than 0, so the cross product has a direction.
    const Vector3 east = place(inside, longitude + Step) - place(inside, longitude - Step);
    const Vector3 north = place(inside + Step, longitude) - place(inside - Step, longitude);
    Vector3 normal = Vector3::Cross(east, north).Normalized();
    const Vector3 direction = DirectionAt(latitude, longitude);
    // A surface given by one radius per direction faces away from the centre, so a negative
    // product means that the cross product came out inwards.
    if (Vector3::Dot(normal, direction) < 0)
        normal = -normal;
    const Vector3 tangent = (east - normal * Vector3::Dot(east, normal)).Normalized();
    // The position takes the true latitude, not the clamped one, so a pole vertex sits exactly on
    // the pole.
    return {place(latitude, longitude),
            normal,
            {tangent.x, tangent.y, tangent.z, -1},
            {float(u), float(v)}};
}

}  // namespace

Engine::Ref<Mesh> Globe(int columns, int rows, const Shape& shape) {
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uvs;
    const auto add = [&](double u, double v) {
        const Corner corner = CornerAt(u, v, shape);
        positions.push_back(corner.position);
        normals.push_back(corner.normal);
        tangents.push_back(corner.tangent);
        uvs.push_back(corner.uv);
        return static_cast<int>(positions.size()) - 1;
    };
    // Rows between the poles; the last column repeats the first one at u = 1.
    for (int row = 1; row < rows; ++row)
        for (int column = 0; column <= columns; ++column)
            add(double(column) / columns, double(row) / rows);
    // Holds for rows 1 to rows − 1, as the pole vertices come after the grid. With 16 columns, the
    // first vertex of row 2 has index 17.
    const auto at = [&](int column, int row) { return (row - 1) * (columns + 1) + column; };

    std::vector<int> triangles;
    const auto triangle = [&](int a, int b, int c) {
        triangles.insert(triangles.end(), {a, b, c});
    };
    for (int column = 0; column < columns; ++column) {
        // The pole vertex takes its u from the middle of its triangle, so the texture does not
        // shear there. A globe of 16 × 8 has 7 × 17 + 2 × 16 = 151 vertices.
        const double middle = (column + 0.5) / columns;
        triangle(at(column, 1), at(column + 1, 1), add(middle, 0));
        triangle(at(column, rows - 1), add(middle, 1), at(column + 1, rows - 1));
        for (int row = 1; row + 1 < rows; ++row) {
            triangle(at(column, row), at(column, row + 1), at(column + 1, row));
            triangle(at(column + 1, row), at(column, row + 1), at(column + 1, row + 1));
        }
    }
    const Engine::Ref<Mesh> mesh = Engine::Make<Mesh>();
    mesh->SetVertices(std::move(positions));
    mesh->SetNormals(std::move(normals));
    mesh->SetTangents(std::move(tangents));
    mesh->SetUv(std::move(uvs));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

Shape Round() {
    return [](const Vector3&) { return 1.0; };
}

Shape Flattened(double flattening) {
    // Equator a and pole b = a(1 − f) with a²b = 1
    const double a = std::cbrt(1 / (1 - flattening)), b = a * (1 - flattening);
    // The radius of an ellipsoid in direction d, which must have length 1. A flattening of 0.098
    // gives 1.035 at the equator and 0.934 at the poles.
    return [a, b](const Vector3& d) {
        return 1 / std::sqrt((d.x * d.x + d.z * d.z) / (a * a) + d.y * d.y / (b * b));
    };
}

Shape Lumpy(double x, double y, double z, std::vector<Hollow> hollows, int chanceHollows,
            int seed) {
    struct Bump {
        Vector3 place;
        float width, depth;
    };
    std::vector<Bump> bumps;
    for (const Hollow& h : hollows)
        bumps.push_back(
            {DirectionAt(h.latitude * Pi / 180, h.longitude * Pi / 180), h.width, h.depth});
    // The hollows are drawn once, here, so all levels built from the returned shape share them.
    // Each takes three numbers in this order; another draw in between would change all that
    // follow.
    Engine::SeededRandom random(seed);
    for (int i = 0; i < chanceHollows; ++i) {
        // The arcsine spreads places evenly over the sphere; an even latitude would crowd them at
        // the poles.
        const double latitude = std::asin(2 * random.NextDouble() - 1);
        const double longitude = 2 * Pi * random.NextDouble();
        // The cube favours small hollows: widths run from 0.08 to 0.43, but a draw of 0.5 gives
        // just 0.12.
        const float width = float(0.08 + 0.35 * std::pow(random.NextDouble(), 3));
        bumps.push_back({DirectionAt(latitude, longitude), width, 0.22f * width});
    }
    // Dividing by the geometric mean removes the unit and keeps the volume of the unit sphere
    // before the hollows. Axes of 13.5, 9 and 11 have a mean of 11.0, so the radius along x is
    // 1.23.
    const double mean = std::cbrt(x * y * z);
    return [=](const Vector3& d) {
        const auto square = [](double value) { return value * value; };
        double radius =
            1 / std::sqrt(square(d.x * mean / x) + square(d.y * mean / y) + square(d.z * mean / z));
        for (const Bump& bump : bumps) {
            // Rounding can push the product just past 1, where the arccosine is not a number.
            const double reach =
                std::acos(std::clamp(Vector3::Dot(d, bump.place), -1.f, 1.f)) / bump.width;
            // The fourth power makes a flat floor with steep walls: 94% of the depth at half the
            // width, 37% at the full width. The next line adds a rim at 1.25 widths, a quarter as
            // high as the hollow is deep.
            radius -= bump.depth * std::exp(-std::pow(reach, 4));
            radius += 0.25 * bump.depth * std::exp(-square((reach - 1.25) * 4));
        }
        return radius;
    };
}

Engine::Ref<Mesh> Ring(float inner, float outer, int segments) {
    std::vector<Vector3> positions;
    std::vector<Vector2> uvs, places;
    std::vector<int> triangles;
    for (int i = 0; i <= segments; ++i) {
        // One pair more than there are segments, so the last pair closes the circle on the first.
        const Vector3 direction = DirectionAt(0, 2 * Pi * i / segments);
        for (const auto& [radius, u] : {std::pair{inner, 0.f}, {outer, 1.f}}) {
            positions.push_back(direction * radius);
            uvs.push_back({u, 0});
            places.push_back({direction.x * radius, direction.z * radius});
        }
        // Inner vertices have even numbers, outer ones odd. Segment 0 becomes the triangles 0 1 2
        // and 2 1 3; the last pair has no next one to join.
        if (i < segments)
            for (const int corner : {0, 1, 2, 2, 1, 3})
                triangles.push_back(2 * i + corner);
    }
    const Engine::Ref<Mesh> mesh = Engine::Make<Mesh>();
    // Needs the number of positions, so it must come before they are moved away.
    mesh->SetNormals(std::vector<Vector3>(positions.size(), Vector3::Up));
    mesh->SetVertices(std::move(positions));
    mesh->SetUv(std::move(uvs));
    mesh->SetUv2(std::move(places));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

}  // namespace Corvane::Meshes
