#include "sky/render/atlas/POIMeshBuilder.h"

#include <cmath>
#include <numbers>

#include "engine/text/CodePoints.h"
#include "engine/text/TextLayout.h"

namespace Corvane::Sky::POIMeshBuilder {

namespace {

using Engine::Font;
using Engine::Ref;
using Engine::Vector2;
using Engine::Vector3;

/// Calls `use(i, glyph, pen)` for each character that the font can draw; `pen` counts from the
/// upper left corner, y downwards.
template <class Use>
Vector2 ForEachGlyph(const std::string& text, const Ref<Font>& font, int fontSize, Use use) {
    font->RequestCharacters(text, fontSize);
    const Engine::TextLayout layout(text, {.Font = font, .FontSize = fontSize});
    const Vector2 size{layout.Width(), layout.Height()};
    const std::u32string characters = Engine::Text::ToCodePoints(text);
    for (size_t i = 0; i < characters.size(); ++i)
        if (const auto glyph = font->GetGlyph(characters[i], fontSize))
            use(i, *glyph, layout.Cursor(static_cast<int>(i)) - size / 2);
    return size;
}

void PutUv(std::vector<Vector2>& uv, size_t i, const Engine::Glyph& glyph) {
    uv[4 * i] = glyph.TopLeft;
    uv[4 * i + 1] = glyph.BottomLeft;
    uv[4 * i + 2] = glyph.TopRight;
    uv[4 * i + 3] = glyph.BottomRight;
}

void Finish(Engine::Mesh& mesh) {
    mesh.RecalculateNormals();
    mesh.RecalculateBounds();
}

}  // namespace

Ref<Engine::Mesh> BuildPlainTextMesh(const std::string& text, const Ref<Font>& font, int fontSize) {
    const size_t count = Engine::Text::ToCodePoints(text).size();
    std::vector<Vector3> vertices(4 * count);
    std::vector<Vector2> uv(4 * count);
    ForEachGlyph(text, font, fontSize, [&](size_t i, const Engine::Glyph& glyph, Vector2 pen) {
        const float left = pen.x + static_cast<float>(glyph.MinX);
        const float right = pen.x + static_cast<float>(glyph.MaxX);
        const float top = static_cast<float>(glyph.MaxY) - pen.y;
        const float bottom = static_cast<float>(glyph.MinY) - pen.y;
        vertices[4 * i] = {left, top, 0};
        vertices[4 * i + 1] = {left, bottom, 0};
        vertices[4 * i + 2] = {right, top, 0};
        vertices[4 * i + 3] = {right, bottom, 0};
        PutUv(uv, i, glyph);
    });
    std::vector<int> triangles;
    for (int corner = 0; corner < static_cast<int>(4 * count); corner += 4)
        for (const int i : {0, 3, 1, 0, 2, 3})
            triangles.push_back(corner + i);

    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(vertices));
    mesh->SetUv(std::move(uv));
    mesh->SetTriangles(std::move(triangles));
    Finish(*mesh);
    return mesh;
}

void UpdateTextMeshUV(Engine::Mesh& mesh, const std::string& text, const Ref<Font>& font,
                      int fontSize) {
    std::vector<Vector2> uv = mesh.Uv();
    ForEachGlyph(text, font, fontSize, [&](size_t i, const Engine::Glyph& glyph, Vector2) {
        if (4 * i + 3 < uv.size())
            PutUv(uv, i, glyph);
    });
    mesh.SetUv(std::move(uv));
    Finish(mesh);
}

void MakeCylindricalMesh(float angleDeg, float radius, Engine::Mesh& textMesh) {
    const float angle = angleDeg * std::numbers::pi_v<float> / 180;
    const float middle = textMesh.Bounds().center.y;
    std::vector<Vector3> vertices = textMesh.Vertices();
    for (Vector3& v : vertices) {
        const float a = angle + (v.y - middle) / radius;
        v = {v.x, std::sin(a) * radius, -std::cos(a) * radius};
    }
    textMesh.SetVertices(std::move(vertices));
    Finish(textMesh);
}

}  // namespace Corvane::Sky::POIMeshBuilder
