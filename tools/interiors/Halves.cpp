/*
 * Builds the meshes of a globe that opens: a fixed half with skin, cut face and inner ball, and a
 * turning half with skin and face. HalfMaker collects the vertices of all parts in shared arrays
 * and gives each part a triangle list of its own. The order of the calls therefore decides the
 * numbers of the submeshes: skin 0, face 1, ball 2. Finish moves the arrays into the mesh, so it
 * comes last and once.
 */
#include "tools/interiors/Halves.h"

#include <cmath>
#include <numbers>

#include "tools/skymeshes/Flattening.h"

namespace Corvane::Interiors {

using Catalog::Interior;
using Engine::Mesh;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr float Degree = std::numbers::pi_v<float> / 180;
// In degrees. The fixed skin ends here and the turning one begins, and both faces lie at this
// bearing.
constexpr float CutBearing = 130;
// Below the globe also where that has few triangles, whose middles dip below the sphere.
constexpr float SkinRadius = 0.97f;
constexpr int SkinCells = 20, FaceSteps = 72, BallColumns = 24, BallRows = 36;

Vector3 DirectionAt(float bearing, float latitude) {
    // Bearing 0 points along z and 90 along x; latitude 90 points along y.
    const float beta = bearing * Degree, phi = latitude * Degree;
    return {std::sin(beta) * std::cos(phi), std::sin(phi), std::cos(beta) * std::cos(phi)};
}

/// Zeros at the end of a number pack well.
float Short(float value) {
    // A power of two, so the rounded values are exact in binary: 0.3 becomes 2458 / 8192.
    constexpr float Steps = 8192;
    return std::round(value * Steps) / Steps;
}

class HalfMaker {
public:
    explicit HalfMaker(const Interior& interior) {
        for (const Meshes::Flattening& globe : Meshes::Flattenings) {
            if (interior.tag != globe.body)
                continue;
            const float share = float(1 - globe.value);  // the mean radius stays 1
            // Equator times equator times pole stays 1. A flattening of 0.1 gives about 1.036 and
            // 0.932. Bodies without an entry stay round.
            equator_ = std::cbrt(1 / share);
            pole_ = equator_ * share;
        }
    }

    /// Half a globe from this bearing on. It ends beside the cut face, whose pixels are its own.
    void AddSkin(float from) {
        constexpr float Beside = 1;  // degrees
        AddGrid(SkinCells, SkinCells, [&](float u, float v) {
            // Spans 178 of the 180 degrees, one less at either end. The skin gets no normal, no
            // place in a picture and no glow.
            Add(DirectionAt(from + Beside + (180 - 2 * Beside) * u, 180 * v - 90) * SkinRadius, {},
                {}, 0);
        });
    }

    /// `side` is 1 when the opening lies at larger bearings, else -1.
    void AddFace(const Interior& interior, float side) {
        const std::vector<float> radii = interior.DrawnRadii();
        // At right angles to the cut, towards the opening: bearing 220 for side 1, 40 for side -1.
        const Vector3 normal = DirectionAt(CutBearing + 90 * side, 0);
        const float first = FaceBegin(interior);
        // One ring fewer than radii, as the innermost layer is the ball. Ring 0 lies between the
        // first two radii and belongs to layer 1.
        AddRings(int(radii.size()) - 1, [&](int ring, bool isOuter, float share) {
            // The innermost ring starts at FaceBegin and not at the ball's radius. The same value
            // is 0 in the picture's radial direction, and the surface is 1.
            const float inner = ring == 0 ? first : radii[ring];
            const float radius = isOuter ? radii[ring + 1] : inner;
            Add(DirectionAt(CutBearing, 90 - 180 * share) * radius, normal,
                FacePlace(share, (radius - first) / (1 - first)), interior.layers[ring + 1].glow);
        });
    }

    /// Only what the opening shows of it.
    void AddBall(const Interior& interior) {
        const float radius = interior.DrawnRadii()[0], glow = interior.layers[0].glow;
        AddGrid(BallColumns, BallRows, [&](float u, float v) {
            const Vector3 direction = DirectionAt(BallBegin + BallWidth * u, 180 * v - 90);
            // On a sphere around the origin the direction is also the normal.
            Add(direction * radius, direction, BallPlace(u, v), glow);
        });
    }

    Ref<Mesh> Finish() {
        const Ref<Mesh> mesh = Engine::Make<Mesh>();
        mesh->SetVertices(std::move(vertices_));
        mesh->SetNormals(std::move(normals_));
        mesh->SetUv(std::move(uv_));
        mesh->SetUv2(std::move(glow_));
        // The place in the list becomes the number of the submesh.
        for (size_t i = 0; i < triangles_.size(); ++i)
            mesh->SetTriangles(std::move(triangles_[i]), int(i));
        return mesh;
    }

private:
    void Add(const Vector3& place, const Vector3& normal, const Vector2& uv, float glow) {
        // The flattening is applied here, to every part alike, so callers work with a round globe
        // of radius 1.
        vertices_.push_back(
            {Short(place.x * equator_), Short(place.y * pole_), Short(place.z * equator_)});
        normals_.push_back({Short(normal.x), Short(normal.y), Short(normal.z)});
        uv_.push_back({Short(uv.x), Short(uv.y)});
        glow_.push_back({glow, 0});
    }

    template <class Corner>
    void AddGrid(int columns, int rows, const Corner& corner) {
        // Indices count from the vertices already there, since the parts share one array.
        const int first = int(vertices_.size());
        for (int row = 0; row <= rows; ++row)
            for (int column = 0; column <= columns; ++column)
                corner(float(column) / float(columns), float(row) / float(rows));
        std::vector<int>& triangles = triangles_.emplace_back();
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column)
                AddCell(triangles, first + row * (columns + 1) + column, columns + 1);
    }

    /// Each layer has borders of its own: its glow ends there.
    template <class Corner>
    void AddRings(int rings, const Corner& corner) {
        // The reference holds while the corners are added, because they don't touch `triangles_`.
        std::vector<int>& triangles = triangles_.emplace_back();
        for (int ring = 0; ring < rings; ++ring) {
            // Each ring adds two arcs of 73 vertices. Neighbours don't share them, or the glow
            // would blend across the border.
            const int first = int(vertices_.size());
            for (const bool isOuter : {false, true})
                for (int step = 0; step <= FaceSteps; ++step)
                    corner(ring, isOuter, float(step) / FaceSteps);
            for (int step = 0; step < FaceSteps; ++step)
                AddCell(triangles, first + step, FaceSteps + 1);
        }
    }

    static void AddCell(std::vector<int>& triangles, int corner, int row) {
        // Two triangles that share a diagonal: corner 0 in rows of 21 gives 0, 21, 1 and 1, 21,
        // 22.
        triangles.insert(triangles.end(), {corner, corner + row, corner + 1, corner + 1,
                                           corner + row, corner + row + 1});
    }

    float equator_ = 1, pole_ = 1;
    std::vector<Vector3> vertices_, normals_;
    std::vector<Vector2> uv_, glow_;
    std::vector<std::vector<int>> triangles_;
};

}  // namespace

Ref<Mesh> FixedHalf(const Interior& interior) {
    HalfMaker half(interior);
    // Covers the bearings from -50 to 130, so the opening lies beyond the cut, at larger ones.
    half.AddSkin(CutBearing - 180);
    half.AddFace(interior, 1);
    half.AddBall(interior);
    return half.Finish();
}

Ref<Mesh> TurningHalf(const Interior& interior) {
    HalfMaker half(interior);
    // Covers 130 to 310, with the opening at smaller bearings. The ball belongs to the fixed half
    // alone.
    half.AddSkin(CutBearing);
    half.AddFace(interior, -1);
    return half.Finish();
}

}  // namespace Corvane::Interiors
