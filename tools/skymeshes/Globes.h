#pragma once

#include <functional>

#include "engine/render/Mesh.h"

namespace Corvane::Meshes {

/// Distance of the surface from the centre in a direction of length 1, about 1.
using Shape = std::function<double(const Engine::Vector3& direction)>;

/// A globe of `columns` × `rows` cells in the frame of `Engine::Mesh::Sphere`: its seam column is
/// doubled, and each triangle at a pole has a pole vertex of its own.
Engine::Ref<Engine::Mesh> Globe(int columns, int rows, const Shape& shape);

Shape Round();
/// Turned out by its spin; the mean radius stays 1.
Shape Flattened(double flattening);

struct Hollow {
    float latitude, longitude;  // Degrees
    float width;                // Radians
    float depth;
};
/// Half axes along x (longitude 0), y (the pole) and z, in any unit; bumps by chance from the seed.
Shape Lumpy(double x, double y, double z, std::vector<Hollow> hollows, int chanceHollows, int seed);

/// A disc with a hole in the plane of the equator: uv runs over the radius, the second uv is (x,
/// z).
Engine::Ref<Engine::Mesh> Ring(float inner, float outer, int segments);

}  // namespace Corvane::Meshes
