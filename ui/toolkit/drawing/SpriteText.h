#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/render/MeshRenderer.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMesh.h"
#include "ui/toolkit/drawing/Colored.h"
#include "ui/toolkit/drawing/SpriteFontDefinition.h"
#include "ui/toolkit/drawing/TagProcessing.h"
#include "ui/toolkit/drawing/TextFitting.h"

namespace Corvane::Interface {

enum class HorizontalAlignment { Left, Center, Right };

enum class TruncateMode {
    Truncate,  ///< shrinks, wraps and cuts the text
    Resize,    ///< the control gets the size of the text
    DoNothing  ///< the text may stand over
};

/// A link was clicked.
struct OpenHrefEventsArg {
    std::string Href;
};

/// Every text of the interface: labels, captions, rows, paragraphs. Sizes are points.
///
/// A text that doesn't fit its control is first drawn smaller, down to the smallest character size,
/// then cut with "...". It wraps when `multiline` is set. With rich text, style tags are drawn,
/// their sizes in points too, and links can be clicked.
///
/// `SetText` draws at once, with the size that the last layout gave the control; the next layout
/// puts it right. Fields that are written plainly count from the next change of text or size on,
/// `MarkForLayout` brings it about.
class SpriteText : public Colored {
    ENGINE_CLASS(SpriteText)

public:
    /// The text must fit the control's height. Off: the design height follows the text.
    bool HasVerticalLimit = true;
    /// The design height follows the text also with a vertical limit.
    bool ShouldResizeToFit = false;
    /// Wraps at the control's width.
    bool multiline = false;
    /// Only measured: no wrapping, no tags; the control gets the size of the text.
    bool IsSimple = false;
    Interface::TruncateMode TruncateMode = Interface::TruncateMode::Truncate;
    int tabSize = 4;
    /// The style that sets the character size.
    std::string characterSizeTag;

    /// A link was clicked.
    Engine::Event<SpriteText&, const OpenHrefEventsArg&> OpenHref;

    // --- Text ---

    virtual const std::string& Text() const { return text_; }
    /// Takes the text as it is: references to string tables count only in templates.
    virtual void SetText(const std::string& text);
    /// What is drawn: with line breaks, without link tags, perhaps cut.
    const std::string& DisplayString() const { return displayString_; }
    bool RichText() const { return richText_; }
    void SetRichText(bool richText);
    const std::vector<HrefInfo>& Hrefs() const { return hrefs_; }

    // --- Look ---

    /// The size wanted; the text may be drawn smaller. Counts from the next layout on.
    float BaseCharacterSize() const { return characterSize_; }
    void SetBaseCharacterSize(float size);
    /// The size in use.
    float RealCharacterSize() const { return realCharacterSize_; }
    void SetRealCharacterSize(float size);
    /// 0: the text never shrinks.
    float MinCharacterSize() const { return minCharacterSize_; }
    void SetMinCharacterSize(float size) { minCharacterSize_ = size; }

    Interface::HorizontalAlignment HorizontalAlignment() const { return horizontalAlignment_; }
    void SetHorizontalAlignment(Interface::HorizontalAlignment alignment);
    void SetAnchor(const std::array<anchor, 2>& anchors);
    const Engine::Ref<SpriteFontDefinition>& Font() const { return font_; }
    void SetFont(Engine::Ref<SpriteFontDefinition> font);
    void SetColor(const Engine::Color& newColor);
    /// That of the font, which all texts share, until somebody sets another one. A property
    /// "_Alpha" of the material follows the text's alpha.
    Engine::Ref<Engine::Material> TextMaterial();
    void SetTextMaterial(Engine::Ref<Engine::Material> material);

    // --- Sizes ---

    /// Of the drawn text.
    float RealTextWidth() const { return realTextWidth_; }
    float RealTextHeight() const { return realTextHeight_; }
    /// To fit instead of the control's own; 0: the control's.
    void SetExpectedWidth(float width);
    void SetExpectedWidthAndHeight(float width, float height);
    /// In one line, at the size in use.
    float GetTextWidth(const std::string& str);
    float GetTextWidthForCharacterSize(const std::string& str, float size);
    /// Wrapped at `fixedWidth`, if that isn't 0 and the text is multi-line. Zero without a font.
    Engine::Vector2 GetTextSizeSimple(const std::string& str, float fixedWidth);

    // --- Parts ---

    /// The child "TextMeshObject" that draws the text; made when it is missing.
    Engine::Node& TextMeshSceneObject();
    Engine::TextMesh& TextMesh();
    /// What the text is measured with at present.
    Engine::TextStyle TextLayoutStyle();

    /// Takes over text, size and look.
    virtual void Copy(const SpriteText& other);
    /// Lays the text out anew, if something has changed since the last time.
    void LayoutText();
    /// The next layout processes the text again.
    void MarkForLayout() { textNeedsLayout_ = true; }

    /// "%%KEY%%" or "%%KEY*TABLE%%" becomes that entry of a string table, and what stands around it
    /// is dropped. Any other text stays as it is.
    static std::string LocalizeString(const std::string& str);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnClick(Engine::Vector2 pos) override;
    bool AnswersClick(Engine::Vector2 pos) const override { return FindHref(pos) != nullptr; }
    void OnLayout() override;

protected:
    virtual void Init();
    virtual void OnOpenHref(const std::string& href);

    /// Gives the drawn text and its look to the text mesh.
    void UpdateMesh();
    void UpdateColor();
    void ProcessString2(const std::string& str);

private:
    /// Changes the size in use unless it would go below the smallest one.
    void ResetCharacterSize();
    void UseFont();
    Engine::MeshRenderer& Renderer();
    void PlaceMesh();
    /// Pixels that the control has for the text.
    TextRoom Room() const;
    /// Measured heights times this are those of the text mesh.
    float LineFactor();
    void ProcessSimple(const std::string& str);
    void ProcessFitting(const std::string& str);
    /// The text is measured at ever smaller sizes until it fits.
    void ShrinkToFit(const std::u32string& text, const TextRoom& room);
    void FindHrefFrames(const FittedText& fitted, const Engine::TextLayout& drawn);
    const HrefInfo* FindHref(Engine::Vector2 pos) const;
    void HrefHitTest(Engine::Vector2 pos);
    /// From the upper left corner of the drawn text, y downwards.
    Engine::Vector2 ScreenToLocal(Engine::Vector2 pos) const;

    std::string text_ = "Hello World";
    std::string oldText_;         // As last processed
    bool isTemplateText_ = true;  // Nobody has set one yet.
    std::string displayString_;
    Engine::Ref<SpriteFontDefinition> font_;
    Interface::HorizontalAlignment horizontalAlignment_ = Interface::HorizontalAlignment::Left;
    bool richText_ = false;
    float characterSize_ = 1;
    float realCharacterSize_ = 1;
    float minCharacterSize_ = 0;
    float expectedWidth_ = 0;
    float expectedHeight_ = 0;
    float realTextWidth_ = 0;
    float realTextHeight_ = 0;
    Engine::Vector2 drawnSize_;  // Pixels
    std::vector<HrefInfo> hrefs_;
    bool explicitAlpha_ = false;  // The material has "_Alpha".
    bool stringContentChanged_ = true;
    bool textNeedsLayout_ = false;
    Engine::Vector2 prevSize_;  // Of the control at the last layout of the text, in points
    float prevPixelScale_ = 0;
    std::string tabSpaces_ = "\t";
    Engine::Ref<Engine::Node> textMeshSceneObject_;
    Engine::Ref<Engine::TextMesh> textMesh_;
    Engine::Vector2 meshPlace_;
    Engine::Ref<Engine::Material> fontMaterial_;  // What the font gave to the text mesh
};

}  // namespace Corvane::Interface
