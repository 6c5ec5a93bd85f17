#pragma once

#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"
#include "engine/text/TextLayout.h"

namespace Engine {

/// Draws a text through the `MeshFilter` and `MeshRenderer` of its node, which it adds when they
/// are missing. The glyphs stand where a `TextLayout` of the same font size puts them; with the
/// node at whole pixels and scale 1 they are sharp. Lines break at line feeds only.
///
/// The mesh is made anew before a camera draws, when something has changed. The renderer may have
/// any material: one without a texture of its own gets the font's glyphs.
class TextMesh : public Component {
    ENGINE_CLASS(TextMesh)

public:
    const std::string& Text() const { return text_; }
    void SetText(std::string text);

    const Ref<Engine::Font>& Font() const { return style_.Font; }
    /// The renderer gets the font's material unless it has one.
    void SetFont(Ref<Engine::Font> font);
    /// Pixels an em.
    int FontSize() const { return style_.FontSize; }
    void SetFontSize(int size);
    Engine::FontStyle FontStyle() const { return style_.Style; }
    void SetFontStyle(Engine::FontStyle style);
    /// 10: a pixel is one unit.
    float CharacterSize() const { return characterSize_; }
    void SetCharacterSize(float size);
    /// Share of the font's line height.
    float LineSpacing() const { return lineSpacing_; }
    void SetLineSpacing(float spacing);

    /// Which point of the text lies on the node.
    Engine::Alignment Anchor() const { return anchor_; }
    void SetAnchor(Engine::Alignment anchor);
    /// Of the lines among themselves.
    Engine::Alignment Alignment() const { return style_.Align; }
    void SetAlignment(Engine::Alignment alignment);

    bool RichText() const { return style_.RichText; }
    void SetRichText(bool richText);
    /// What sizes in tags are multiplied by.
    float TagScale() const { return style_.TagScale; }
    void SetTagScale(float scale);
    /// Colours of tags replace it, but for its alpha.
    Engine::Color Color() const { return color_; }
    void SetColor(const Engine::Color& color);

    /// Brings all meshes up to date. Cameras call it before they look for what they see.
    static void UpdateAll();

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnWillRender(Camera& camera) override;

private:
    enum class Change { None, Colors, Everything };

    template <class T>
    void Set(T& member, T value);
    void Changed(Change change);
    void Update();
    void BuildMesh(Mesh& mesh);
    void BuildColors(Mesh& mesh);
    static void RenewAll(Engine::Font* font);
    static const Subscription renewed_;

    std::string text_;
    TextStyle style_;
    float characterSize_ = 10;
    float lineSpacing_ = 1;
    Engine::Alignment anchor_ = Engine::Alignment::MiddleCenter;
    Engine::Color color_ = Engine::Color::White;

    Ref<Material> material_;  // The font's, if this gave it to the renderer.
    Change change_ = Change::Everything;
    std::vector<std::optional<Color32>> glyphColors_;  // None: the text's own.
};

}  // namespace Engine
