/*
 * Makes the files for the sun's corona and the sprites of stars. MakeCorona writes a ring mesh, a
 * noise picture stretched along the rays and a mask that fades them out. MakeStarSprites fills the
 * cells of its atlases through DrawStar, which averages StarLight over each pixel. The two do not
 * depend on each other and can run in either order.
 */
#include "tools/skyart/Glow.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/MeshFile.h"
#include "engine/runtime/Files.h"
#include "sky/model/SkyUtils.h"
#include "tools/maps/Picture.h"
#include "tools/skyart/TileNoise.h"

namespace Corvane::Art {

using Engine::Vector2;
using Engine::Vector3;
using Maps::Picture;
namespace fs = std::filesystem;

namespace {

/// From the star's limb to the picture's edge, which is 1: uv is (angle, radius).
Engine::Ref<Engine::Mesh> CoronaRing() {
    constexpr int Columns = 96, Rows = 3;
    constexpr float Limb = 0.97f / 2.6f;
    std::vector<Vector3> vertices;
    std::vector<Vector2> uv;
    std::vector<int> triangles;
    // The last column repeats the place of the first but has u = 1. Sharing the first column's
    // vertices would run the texture backwards through the closing segment.
    for (int column = 0; column <= Columns; ++column) {
        const float turn = float(column) / Columns, angle = turn * 2 * std::numbers::pi_v<float>;
        for (int row = 0; row <= Rows; ++row) {
            const float radius = std::lerp(Limb, 1.f, float(row) / Rows);
            vertices.push_back({radius * std::cos(angle), radius * std::sin(angle), 0});
            uv.push_back({turn, float(row) / Rows});
            // The last column and row add vertices but start no cell, as there is nothing beyond
            // them to join.
            if (column == Columns || row == Rows)
                continue;
            // Vertices are stored column by column, four to each. Column 2, row 1 has a = 9 and b
            // = 13, so its triangles are 9, 13, 10 and 10, 13, 14.
            const int a = column * (Rows + 1) + row, b = a + Rows + 1;
            triangles.insert(triangles.end(), {a, b, a + 1, a + 1, b, b + 1});
        }
    }
    auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetUv(std::move(uv));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

// Exponents above 1 deepen a colour: a component of 1 stays, while 0.8 to the power of 3.6 falls
// to 0.45. Components must not be negative, or the result is not a number.
Vector3 Power(const Vector3& colour, float exponent) {
    return {std::pow(colour.x, exponent), std::pow(colour.y, exponent),
            std::pow(colour.z, exponent)};
}

/// A point of a star's picture; `x` and `y` run from −1 to 1.
Vector3 StarLight(float x, float y, const Vector3& colour, bool isSun) {
    const float r = std::hypot(x, y);
    // Leaves the corners black and keeps the base of the last power from turning negative.
    if (r >= 1)
        return {};
    const float core = std::exp(-std::pow(r / 0.135f, 2.f));
    float halo = 0.3f * std::exp(-r / 0.16f) + 0.05f * std::exp(-std::pow(r / 0.42f, 2.f));
    if (isSun) {
        // Wider, with a hint of rays.
        const float angle = std::atan2(y, x);
        // Eight rays, made by the cosine. They fade in over the inner quarter of the radius,
        // because at the centre the angle has no meaning and the rays would meet in a hard star.
        halo = 0.42f * std::exp(-r / 0.2f) *
                   (1 + 0.25f * std::cos(8 * angle) * Engine::Math::Clamp01(r * 4)) +
               0.1f * std::exp(-std::pow(r / 0.5f, 2.f));
    }
    // Pale as they are, nobody would see that one star is blue and another one orange.
    const Vector3 deep = Power(colour, colour.x < colour.z ? 1.6f : 3.6f);
    // Some white in the core keeps the middle paler than the halo. The last factor reaches zero at
    // the edge, so no rim shows.
    return ((Vector3::One * 0.3f + deep * 0.7f) * (1.25f * core) + deep * (1.1f * halo)) *
           std::pow(1 - r, 0.7f);
}

// The caller must choose a cell that lies inside the picture.
void DrawStar(Picture& picture, int left, int top, int size, const Vector3& colour, bool isSun) {
    constexpr int Samples = 4;  // in each direction: the smallest cells have few pixels
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            Vector3 sum;
            for (int i = 0; i < Samples * Samples; ++i) {
                const float sx = x + (i % Samples + 0.5f) / Samples;
                const float sy = y + (i / Samples + 0.5f) / Samples;
                sum += StarLight(2 * sx / size - 1, 1 - 2 * sy / size, colour, isSun);
            }
            picture.At(left + x, top + y) = sum / float(Samples * Samples);
        }
    }
}

}  // namespace

void MakeCorona(const fs::path& resources) {
    Engine::Files::WriteAtomically(resources / "Meshes/CoronaRing.mesh",
                                   Engine::MeshFile::Write(*CoronaRing()));
    Picture noise(1024, 256);
    Maps::ForEachRow(noise.Height(), [&](int y) {
        for (int x = 0; x < noise.Width(); ++x) {
            // Samples lie at pixel centres, so the last column and the first are one step apart
            // when the picture repeats.
            const float u = (x + 0.5f) / noise.Width(), v = (y + 0.5f) / noise.Height();
            // Long along the rays, fine across them.
            const float rays =
                0.6f * TileLayers(u, v, 19, 2, 4, 5) + 0.6f * TileLayers(u, v, 57, 2, 3, 15);
            noise.At(x, y) = Vector3::One * (0.5f + 0.62f * rays);
        }
    });
    noise.Save(resources / "Textures/Sun/CoronaNoise.jpg", 85);

    // Four pixels of width are enough, as the mask changes only from row to row.
    Picture mask(4, 64);
    for (int y = 0; y < mask.Height(); ++y) {
        // The radius grows upwards. Light is full up to 0.72, half at 0.85 and gone from 0.98 on;
        // the top row, at 0.992, is therefore black.
        const float r = 1 - (y + 0.5f) / mask.Height();
        const float t = std::clamp((r - 0.72f) / 0.26f, 0.f, 1.f);
        for (int x = 0; x < mask.Width(); ++x)
            mask.At(x, y) = Vector3::One * (1 - t * t * (3 - 2 * t));
    }
    mask.Save(resources / "Textures/Sun/CoronaMask.png");
}

void MakeStarSprites(const fs::path& resources) {
    const auto& colours = Sky::SkyUtils::ColorTableBV();
    // Sizes 8, 16, 32, 64 and 128 become the files 0 to 4.
    for (int size = 8, number = 0; size <= 128; size *= 2, ++number) {
        Picture atlas(2 * size, 4 * size), white(size, size);
        for (int type = 0; type < 8; ++type) {
            const bool isSun = type == 7;
            // Takes the middle of each run of 16 entries: 8, 24 and so on up to 120. The sun's
            // entry is looked up too, though its colour is set below, so the table needs at least
            // 121.
            const Engine::Color& table = colours[16 * type + 8];
            const Vector3 colour =
                isSun ? Vector3{1, 0.96f, 0.84f} : Vector3{table.r, table.g, table.b};
            // Cells fill two columns from top to bottom. At size 32, type 6 lies at left 32, top
            // 64, and the sun takes the last cell.
            DrawStar(atlas, type / 4 * size, type % 4 * size, size, colour, isSun);
        }
        DrawStar(white, 0, 0, size, Vector3::One, false);
        atlas.Save(resources / "Textures/Stars/Main" / (std::to_string(number) + ".png"));
        white.Save(resources / "Textures/Stars/Second" / (std::to_string(number) + ".png"));
    }
}

}  // namespace Corvane::Art
