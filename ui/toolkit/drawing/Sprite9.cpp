/*
 * Builds a grid of four by four vertices whose outer cells take their width from the border
 * fields, while the middle column and row take up what is left of the control. Positions use the
 * borders times the pixel scale and texture coordinates the same borders times uvScale, so one set
 * of fields serves both. A picture without size or a missing mesh filter leaves the present mesh
 * as it is.
 */
#include "ui/toolkit/drawing/Sprite9.h"

#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(Sprite9, "Corvane.Interface.Sprite9")

void Sprite9::Describe(Engine::ClassBuilder<Sprite9>& c) {
    c.Field("BorderLeft", &Sprite9::BorderLeft)
        .Field("BorderRight", &Sprite9::BorderRight)
        .Field("BorderTop", &Sprite9::BorderTop)
        .Field("BorderBottom", &Sprite9::BorderBottom);
}

namespace {

// Cell by cell: the left column, the middle of the lower and upper row, the right column, the
// centre.
const std::vector<int> Triangles = {0,  1,  4,  4,  1,  5,  1, 2,  5, 5,  2,  6,  2,  3,
                                    6,  6,  3,  7,  4,  5,  8, 8,  5, 9,  6,  7,  10, 10,
                                    7,  11, 8,  9,  12, 12, 9, 13, 9, 10, 13, 13, 10, 14,
                                    10, 11, 14, 14, 11, 15, 5, 6,  9, 9,  6,  10};

}  // namespace

void Sprite9::UpdateMesh() {
    const Vector2 picture = ScaledUVSize();
    if (picture.x == 0 || picture.y == 0) {
        Engine::Log::Info("sprite9:" + GetNode()->Name() + " zero size texture");
        return;
    }
    if (!GetMeshFilter())
        return;
    const float scale = PixelScale();
    const Vector2 half = size / 2;
    // A control 100 wide with borders of 10 at pixel scale 2 gets columns at -50, -30, 30 and 50.
    const float columns[] = {-half.x, -half.x + BorderLeft * scale, half.x - BorderRight * scale,
                             half.x};
    const float rows[] = {-half.y, -half.y + BorderBottom * scale, half.y - BorderTop * scale,
                          half.y};
    const float right = uv_left + uv_width;
    const float bottom = uv_top + uv_height;
    const float u[] = {uv_left, uv_left + BorderLeft, right - BorderRight, right};
    // Rows go upwards from the lower edge, so v starts at the bottom.
    const float v[] = {bottom, bottom - BorderBottom, uv_top + BorderTop, uv_top};

    std::vector<Engine::Vector3> vertices;
    std::vector<Vector2> uv;
    // Column by column: a vertex has the index c * 4 + r, which Triangles relies on.
    for (int c = 0; c < 4; ++c) {
        for (int r = 0; r < 4; ++r) {
            vertices.push_back({columns[c], rows[r], 0});
            uv.push_back({u[c] * uvScale / picture.x, 1 - v[r] * uvScale / picture.y});
        }
    }
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(Triangles);
    mesh->SetUv(std::move(uv));
    mesh->RecalculateBounds();
}

}  // namespace Corvane::Interface
