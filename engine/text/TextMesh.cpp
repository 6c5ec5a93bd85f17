#include "engine/text/TextMesh.h"

#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "engine/text/GlyphQuads.h"

namespace Engine {

ENGINE_REGISTER(TextMesh, "TextMesh")

void TextMesh::Describe(ClassBuilder<TextMesh>& c) {
    c.Field("text", &TextMesh::Text, &TextMesh::SetText)
        .Field("font", &TextMesh::Font, &TextMesh::SetFont)
        .Field("fontSize", &TextMesh::FontSize, &TextMesh::SetFontSize)
        .Field("fontStyle", &TextMesh::FontStyle, &TextMesh::SetFontStyle)
        .Field("characterSize", &TextMesh::CharacterSize, &TextMesh::SetCharacterSize)
        .Field("lineSpacing", &TextMesh::LineSpacing, &TextMesh::SetLineSpacing)
        .Field("anchor", &TextMesh::Anchor, &TextMesh::SetAnchor)
        .Field("alignment", &TextMesh::Alignment, &TextMesh::SetAlignment)
        .Field("richText", &TextMesh::RichText, &TextMesh::SetRichText)
        .Field("color", &TextMesh::Color, &TextMesh::SetColor);
}

namespace {

constexpr float PixelSize = 0.1f;  // Units a pixel at a character size of 1.

/// Texts that use more glyphs than the texture holds would renew one another for ever.
constexpr int MostPasses = 4;

struct Lists {
    std::vector<TextMesh*> enabled;
    std::vector<Ref<TextMesh>> changed;
};

Lists& All() {
    static Lists& lists = *new Lists;
    return lists;
}

const Subscription updated = Camera::BeforeDrawing().Add(&TextMesh::UpdateAll);

template <class T>
T& GetOrAdd(Node& node) {
    T* present = node.Get<T>();
    return present ? *present : *node.Add<T>();
}

float ShareOf(Alignment anchor) {
    return anchor == Alignment::MiddleLeft ? 0 : anchor == Alignment::MiddleCenter ? 0.5f : 1;
}

}  // namespace

template <class T>
void TextMesh::Set(T& member, T value) {
    if (member == value)
        return;
    member = std::move(value);
    Changed(Change::Everything);
}

void TextMesh::SetText(std::string text) {
    Set(text_, std::move(text));
}
void TextMesh::SetFont(Ref<Engine::Font> font) {
    Set(style_.Font, std::move(font));
}
void TextMesh::SetFontSize(int size) {
    Set(style_.FontSize, size);
}
void TextMesh::SetFontStyle(Engine::FontStyle style) {
    Set(style_.Style, style);
}
void TextMesh::SetCharacterSize(float size) {
    Set(characterSize_, size);
}
void TextMesh::SetLineSpacing(float spacing) {
    Set(lineSpacing_, spacing);
}
void TextMesh::SetAnchor(Engine::Alignment anchor) {
    Set(anchor_, anchor);
}
void TextMesh::SetAlignment(Engine::Alignment alignment) {
    Set(style_.Align, alignment);
}
void TextMesh::SetRichText(bool richText) {
    Set(style_.RichText, richText);
}
void TextMesh::SetTagScale(float scale) {
    Set(style_.TagScale, scale);
}

void TextMesh::SetColor(const Engine::Color& color) {
    if (color == color_)
        return;
    color_ = color;
    Changed(Change::Colors);
}

void TextMesh::Changed(Change change) {
    if (change_ == Change::None && IsActiveAndEnabled())
        All().changed.push_back(this);
    change_ = std::max(change_, change);
}

void TextMesh::OnEnable() {
    All().enabled.push_back(this);
    if (change_ != Change::None)
        All().changed.push_back(this);
}

void TextMesh::OnDisable() {
    std::erase(All().enabled, this);
    // Glyph textures may change until it is back.
    change_ = Change::Everything;
}

void TextMesh::RenewAll(Engine::Font* font) {
    for (TextMesh* text : All().enabled) {
        if (text->Font() == font)
            text->Changed(Change::Everything);
    }
}

const Subscription TextMesh::renewed_ = Font::TextureRebuilt().Add(&TextMesh::RenewAll);

void TextMesh::UpdateAll() {
    for (int pass = 0; !All().changed.empty(); ++pass) {
        for (const Ref<TextMesh>& text : std::exchange(All().changed, {})) {
            if (text && text->IsActiveAndEnabled())
                text->Update();
        }
        if (pass == MostPasses) {
            Log::Error("TextMesh: the texts in use have more glyphs than a texture holds");
            All().changed.clear();
        }
    }
    Font::SendGlyphs();
}

void TextMesh::Update() {
    const Change change = std::exchange(change_, Change::None);
    if (change == Change::None)
        return;
    auto& renderer = GetOrAdd<MeshRenderer>(*GetNode());
    // The last font's material makes room for that of the new one.
    if (const Ref<Material> present = renderer.SharedMaterial();
        Font() && (!present || (present == material_ && Font()->DefaultMaterial() != material_))) {
        material_ = Font()->DefaultMaterial();
        renderer.SetSharedMaterial(material_);
    }
    auto& filter = GetOrAdd<MeshFilter>(*GetNode());
    if (!filter.SharedMesh())
        filter.SetOwnMesh(Make<Mesh>());
    const Ref<Mesh> mesh = filter.OwnMesh();
    if (change == Change::Everything)
        BuildMesh(*mesh);
    BuildColors(*mesh);
}

void TextMesh::BuildMesh(Mesh& mesh) {
    glyphColors_.clear();
    std::vector<Vector3> vertices;
    std::vector<Vector2> uv;
    std::vector<int> triangles;

    const TextLayout layout(text_, style_);
    const float lineHeight = std::round(layout.LineHeight() * lineSpacing_);
    const float left = -std::round(layout.Size().x * ShareOf(anchor_));
    const float top = std::round(lineHeight * static_cast<float>(layout.LineCount()) / 2);
    const float scale = characterSize_ * PixelSize;
    for (const GlyphQuad& quad : MakeGlyphQuads(layout, style_, lineHeight)) {
        const float x1 = (left + quad.area.xMin()) * scale;
        const float x2 = (left + quad.area.xMax()) * scale;
        const float y1 = (top + quad.area.yMin()) * scale;
        const float y2 = (top + quad.area.yMax()) * scale;
        const int first = static_cast<int>(vertices.size());
        vertices.insert(vertices.end(), {{x1, y1, 0}, {x1, y2, 0}, {x2, y1, 0}, {x2, y2, 0}});
        uv.insert(uv.end(), {quad.glyph.BottomLeft, quad.glyph.TopLeft, quad.glyph.BottomRight,
                             quad.glyph.TopRight});
        for (const int corner : {0, 1, 2, 2, 1, 3})
            triangles.push_back(first + corner);
        glyphColors_.push_back(quad.color);
    }
    mesh.SetVertices(std::move(vertices));
    mesh.SetUv(std::move(uv));
    mesh.SetTriangles(std::move(triangles));
    mesh.RecalculateBounds();
}

void TextMesh::BuildColors(Mesh& mesh) {
    const Color32 own = Color32::FromColor(color_);
    std::vector<Color32> colors;
    colors.reserve(glyphColors_.size() * 4);
    for (const std::optional<Color32>& tag : glyphColors_) {
        Color32 color = own;
        if (tag)
            color = Color32::FromColor(tag->ToColor() * Engine::Color{1, 1, 1, color_.a});
        colors.insert(colors.end(), 4, color);
    }
    mesh.SetColors(std::move(colors));
}

void TextMesh::OnWillRender(Camera&) {
    for (const Ref<Material>& material : GetNode()->Get<MeshRenderer>()->SharedMaterials()) {
        if (material && Font() && !material->MainTexture())
            material->SetMainTexture(Font()->GlyphTexture());
    }
}

}  // namespace Engine
