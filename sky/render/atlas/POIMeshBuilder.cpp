/*
 * Lays out text as a flat mesh and then bends it by moving its vertices, onto a sphere or round a
 * cylinder. Character i owns the vertices 4i to 4i + 3, drawable or not, which lets the texture
 * coordinates be replaced later without a new layout. Both ways of bending read the bounds of the
 * flat mesh, so these must be up to date beforehand, and each change ends by computing normals and
 * bounds again.
 */
#include "sky/render/atlas/POIMeshBuilder.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/Log.h"
#include "engine/text/CodePoints.h"
#include "engine/text/TextLayout.h"
#include "foundation/numbers/MathEx.h"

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
    // The glyphs must be requested before they are looked up below.
    font->RequestCharacters(text, fontSize);
    const Engine::TextLayout layout(text, {.Font = font, .FontSize = fontSize});
    const Vector2 size{layout.Width(), layout.Height()};
    const std::u32string characters = Engine::Text::ToCodePoints(text);
    // Characters without a glyph are passed over but still count, so i stays the place in the
    // text. Taking off half the size centres it: in a text of 200 by 40, a cursor at (0, 0)
    // becomes (-100, -20).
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

/// The span before it is cut at half the circumference.
float WantedHalfSpan(const FeatureData& data) {
    // The label's half width is a quarter of drawSize, and the cosine turns that arc into
    // longitudes: 0.4 at 60 degrees gives 0.4 / (4 * 0.5) = 0.2. The lower limit keeps the divisor
    // from reaching zero at a pole.
    const float latitude = data.lat * Engine::Math::DegToRad;
    return data.drawSize / (4 * std::max(std::abs(std::cos(latitude)), 0.001f));
}

}  // namespace

Ref<Engine::Mesh> BuildPlainTextMesh(const std::string& text, const Ref<Font>& font, int fontSize) {
    const size_t count = Engine::Text::ToCodePoints(text).size();
    std::vector<Vector3> vertices(4 * count);
    std::vector<Vector2> uv(4 * count);
    ForEachGlyph(text, font, fontSize, [&](size_t i, const Engine::Glyph& glyph, Vector2 pen) {
        const float left = pen.x + static_cast<float>(glyph.MinX);
        const float right = pen.x + static_cast<float>(glyph.MaxX);
        // The pen counts downwards and the glyph's box upwards, hence the minus.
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

// Expects the four corners per character of BuildPlainTextMesh. A mesh from NameMesh::Make has its
// squares widened, doubled and without blanks, so it doesn't fit.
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

// NameChoice places labels with this same height, so the mesh and its placement stay in step.
float HeightOf(const FeatureData& data) {
    return 0.015f + 0.01f * data.drawSize;
}

float HalfSpanOf(const FeatureData& data) {
    return std::min(WantedHalfSpan(data), std::numbers::pi_v<float> / 2);
}

// Needs a flat mesh and a drawSize above 0, as the spans are divided by each other.
void MakeSphericalMesh(const FeatureData& data, Engine::Mesh* textMesh) {
    if (!textMesh) {
        Engine::Log::Info("MESH IS NULL (" + data.name + ")");
        return;
    }
    const Engine::Bounds box = textMesh->Bounds();
    const Vector3 half = box.extents;
    if (!(half.x > 0 && half.y > 0))  // Only blanks, or no font has the letters.
        return;
    // shrunk is 1 unless the span was cut. Where twice the permitted span was wanted it is 2, and
    // the height is halved too, which keeps the letters' proportions.
    const float width = HalfSpanOf(data), shrunk = WantedHalfSpan(data) / width;
    const float height = data.drawSize / 4 * half.y / half.x / shrunk;
    const float radius = 1 + HeightOf(data);
    std::vector<Vector3> vertices = textMesh->Vertices();
    for (Vector3& v : vertices) {
        const Vector3 place = v - box.center;
        // The edges of the box land at exactly one half span to either side of the place's
        // longitude.
        const double lon = data.lon * MathLib::MathEx::Deg2Rad + width * place.x / half.x;
        const double lat = data.lat * MathLib::MathEx::Deg2Rad + height * place.y / half.y;
        v = Vector3(MathLib::MathEx::LonLatRadToDecart(lon, lat)) * radius;
    }
    textMesh->SetVertices(std::move(vertices));
    Finish(*textMesh);
}

Ref<Engine::Mesh> MakeMesh(const FeatureData& data, const Ref<Font>& font, int fontSize) {
    const auto mesh = BuildPlainTextMesh(data.name, font, fontSize);
    MakeSphericalMesh(data, mesh.Get());
    return mesh;
}

void RequestCharacters(const std::string& text, const Ref<Font>& font, int fontSize) {
    font->RequestCharacters(text, fontSize);
}

void MakeCylindricalMesh(float angleDeg, float radius, Engine::Mesh& textMesh) {
    const float angle = angleDeg * std::numbers::pi_v<float> / 180;
    const float middle = textMesh.Bounds().center.y;
    std::vector<Vector3> vertices = textMesh.Vertices();
    for (Vector3& v : vertices) {
        // Height along the text becomes arc length: 10 above the middle at a radius of 100 turns
        // by 0.1 radians. At angle 0 the middle lies at z = -radius.
        const float a = angle + (v.y - middle) / radius;
        v = {v.x, std::sin(a) * radius, -std::cos(a) * radius};
    }
    textMesh.SetVertices(std::move(vertices));
    Finish(textMesh);
}

}  // namespace Corvane::Sky::POIMeshBuilder
