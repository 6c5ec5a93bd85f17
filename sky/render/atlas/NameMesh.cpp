/*
 * Turns the label mesh of POIMeshBuilder into one with two widened squares for each visible glyph.
 * Make rebuilds all vertex lists from the finished, already bent mesh, and SetAlpha later tells
 * edges from letters by nothing but their half of the vertex list, so the two must agree on that
 * order.
 */
#include "sky/render/atlas/NameMesh.h"

#include <array>

#include "sky/render/atlas/POIMeshBuilder.h"

namespace Corvane::Sky::NameMesh {

namespace {

using Engine::Vector2;

constexpr float Margin = 0.25f;  // ems around each glyph, for its edge

/// Of a glyph, in the order of `POIMeshBuilder`: upper left, lower left, upper right, lower right.
template <class Vector>
using Corners = std::array<Vector, 4>;

/// Moves the corners apart by these shares of the width and the height.
template <class Vector>
Corners<Vector> Widened(const Corners<Vector>& c, Vector2 share) {
    const Vector across = (c[2] - c[0]) * share.x, down = (c[1] - c[0]) * share.y;
    return {c[0] - across - down, c[1] - across + down, c[2] + across - down, c[3] + across + down};
}

template <class Vector>
Corners<Vector> CornersOf(const std::vector<Vector>& all, size_t glyph) {
    return {all[glyph], all[glyph + 1], all[glyph + 2], all[glyph + 3]};
}

template <class Vector>
void Append(std::vector<Vector>& to, const Corners<Vector>& corners) {
    to.insert(to.end(), corners.begin(), corners.end());
}

}  // namespace

Engine::Ref<Engine::Mesh> Make(const FeatureData& feature, const Engine::Ref<Engine::Font>& font,
                               int fontSize) {
    auto mesh = POIMeshBuilder::MakeMesh(feature, font, fontSize);
    // In texture coordinates. A font size of 64 and a texture 1024 wide give 0.015625; for a glyph
    // 0.03125 wide the share is then 0.5, and its cell runs from -0.5 to 1.5.
    const float margin = Margin * float(fontSize) / float(font->GlyphTexture()->Width());
    std::vector<Engine::Vector3> vertices;
    std::vector<Vector2> uv, cell;
    for (size_t i = 0; i < mesh->Vertices().size(); i += 4) {
        const auto glyph = CornersOf(mesh->Uv(), i);
        const float width = (glyph[2] - glyph[0]).Length(), height = (glyph[1] - glyph[0]).Length();
        // Skipped, as the shares below would divide by zero.
        if (width == 0 || height == 0)  // A blank
            continue;
        const Vector2 share{margin / width, margin / height};
        Append(vertices, Widened(CornersOf(mesh->Vertices(), i), share));
        Append(uv, Widened(glyph, share));
        Append(cell, Widened(Corners<Vector2>{{{0, 0}, {0, 1}, {1, 0}, {1, 1}}}, share));
    }
    // All edges precede all letters, so that triangles drawn in order never put a glyph's edge
    // over its neighbour's letter.
    const size_t count = vertices.size();
    for (size_t i = 0; i < count; ++i) {
        vertices.push_back(vertices[i]);
        uv.push_back(uv[i]);
        cell.push_back(cell[i]);
    }
    std::vector<int> triangles;
    for (int corner = 0; corner < int(2 * count); corner += 4)
        for (const int i : {0, 3, 1, 0, 2, 3})
            triangles.push_back(corner + i);
    mesh->SetVertices(std::move(vertices));
    mesh->SetUv(std::move(uv));
    mesh->SetUv2(std::move(cell));
    mesh->SetTriangles(std::move(triangles));
    // The normals from POIMeshBuilder belong to the earlier vertices and no longer match in
    // number.
    mesh->SetNormals({});
    return mesh;
}

void SetAlpha(Engine::Mesh& mesh, float alpha) {
    // Two visible glyphs make 16 vertices: 0 to 7 are edges, 8 to 15 letters.
    const size_t count = mesh.Vertices().size();
    std::vector<Engine::Color> colors(count, {0, 0, 0, alpha});
    for (size_t i = count / 2; i < count; ++i)
        colors[i].r = 1;
    mesh.SetColors(std::move(colors));
}

}  // namespace Corvane::Sky::NameMesh
