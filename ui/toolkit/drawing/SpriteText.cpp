/*
 * Draws a text through a text mesh on a child node. Setters mark the layout as due and several run
 * LayoutText at once; OnFrame picks up a text_ that was changed directly, OnLayout a new size or
 * pixel scale. ProcessString2 turns text_ into displayString_, sizes and links, and UpdateMesh
 * then hands the result to the mesh, so the two have to run in this order. Fitting works in
 * pixels, while realTextWidth_ and realTextHeight_ are in points. Clicks are converted into
 * coordinates of the drawn text to find the link under them.
 */
#include "ui/toolkit/drawing/SpriteText.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/CodePoints.h"
#include "foundation/device/LaterServices.h"

namespace Corvane::Interface {

using Engine::TextLayout;
using Engine::Vector2;
using Engine::Text::FromCodePoints;
using Engine::Text::ToCodePoints;

ENGINE_REGISTER(SpriteText, "Corvane.Interface.SpriteText")

void SpriteText::Describe(Engine::ClassBuilder<SpriteText>& c) {
    c.Field("_text", &SpriteText::text_)
        .Field("horizontalAlignment", &SpriteText::horizontalAlignment_)
        .Field("HasVerticalLimit", &SpriteText::HasVerticalLimit)
        .Field("_expectedWidth", &SpriteText::expectedWidth_)
        .Field("_expectedHeight", &SpriteText::expectedHeight_)
        .Field("tabSize", &SpriteText::tabSize)
        .Field("font", &SpriteText::font_)
        .Field("multiline", &SpriteText::multiline)
        .Field("ShouldResizeToFit", &SpriteText::ShouldResizeToFit)
        .Field("IsSimple", &SpriteText::IsSimple)
        .Field("TruncateMode", &SpriteText::TruncateMode)
        .Field("_minCharacterSize", &SpriteText::minCharacterSize_)
        .Field("characterSize", &SpriteText::characterSize_)
        .Field("characterSizeTag", &SpriteText::characterSizeTag)
        .Field("richText", &SpriteText::richText_);
}

namespace {

constexpr const char* MeshNodeName = "TextMeshObject";

/// The size at which a pixel of the text mesh is one of the screen.
constexpr float MeshCharacterSize = 10;

// Vertically this is the middle in each case, which ScreenToLocal counts on when it adds half the
// height.
Engine::Alignment ToEngine(HorizontalAlignment alignment) {
    switch (alignment) {
        case HorizontalAlignment::Center:
            return Engine::Alignment::MiddleCenter;
        case HorizontalAlignment::Right:
            return Engine::Alignment::MiddleRight;
        default:
            return Engine::Alignment::MiddleLeft;
    }
}

// The place of the mesh's origin across the text: 0 is the left edge, 1 the right. PlaceMesh and
// ScreenToLocal both use it and have to agree, or clicks would miss the links.
float ShareOf(HorizontalAlignment alignment) {
    return alignment == HorizontalAlignment::Center  ? 0.5f
           : alignment == HorizontalAlignment::Right ? 1.0f
                                                     : 0.0f;
}

constexpr float LargestSize = 1000;  // Pixels; larger characters have no use.

// Rounds down to whole pixels: 12.5 points at scale 1.5 are 18.75 and give 18. Tiny sizes give 1.
int PixelSize(float points, float pixelScale) {
    return static_cast<int>(std::clamp(std::floor(points * pixelScale), 1.0f, LargestSize));
}

// A tab becomes a fixed number of spaces, whatever column it stands in; with a tab size of 0 it
// vanishes.
std::u32string ReplaceTabs(std::u32string_view text, const std::string& spaces) {
    std::u32string replaced;
    for (const char32_t c : text) {
        if (c == U'\t')
            replaced.append(spaces.begin(), spaces.end());
        else
            replaced += c;
    }
    return replaced;
}

}  // namespace

// --- Life ---

void SpriteText::OnCreate() {
    Colored::OnCreate();
    // Init lays the text out with the working size, so that has to be set first.
    realCharacterSize_ = characterSize_;
    Init();
}

void SpriteText::Init() {
    tabSpaces_ = std::string(std::max(0, tabSize), ' ');
    // SetText clears isTemplateText_, so a template is localized once; a later Init takes text_ as
    // it stands.
    const std::string text = isTemplateText_ ? LocalizeString(text_) : text_;
    SetText(text);
}

void SpriteText::OnStart() {
    UpdateMesh();
}

void SpriteText::OnFrame() {
    // SetText keeps both equal, so a difference means that text_ was written in another way.
    if (text_ != oldText_)
        SetText(std::string(text_));
}

void SpriteText::OnLayout() {
    const Vector2 points = Size(true);
    // A simple text is laid out without regard to the control's size, so for it a new pixel scale
    // alone counts.
    const bool resized = prevPixelScale_ != PixelScale() || (!IsSimple && !(points == prevSize_));
    if (stringContentChanged_ || resized) {
        ResetCharacterSize();
        textNeedsLayout_ = true;
    }
    LayoutText();
    // The control may have moved without a new layout of the text, and the snapping to pixels
    // depends on its position.
    PlaceMesh();
    UpdateColor();
    stringContentChanged_ = false;
}

void SpriteText::LayoutText() {
    if (!textNeedsLayout_)
        return;
    ProcessString2(std::string(text_));
    UpdateMesh();
    textNeedsLayout_ = false;
    // Noted for the comparison in OnLayout, which would otherwise lay the text out again each
    // time.
    prevSize_ = Size(true);
    prevPixelScale_ = PixelScale();
}

// Takes over text, sizes, alignment and colours. Font, rich text, limits and TruncateMode stay
// those of this object, so the same string can be cut differently here.
void SpriteText::Copy(const SpriteText& other) {
    SetBaseCharacterSize(other.characterSize_);
    Anchor = other.Anchor;
    horizontalAlignment_ = other.horizontalAlignment_;
    tabSize = other.tabSize;
    tabSpaces_ = other.tabSpaces_;
    color = other.color;
    alpha = other.alpha;
    finalAlpha = other.finalAlpha;
    isTemplateText_ = false;
    ProcessString2(other.text_);
    UpdateMesh();
}

// --- Text ---

void SpriteText::SetText(const std::string& text) {
    isTemplateText_ = false;
    // Both are compared because OnFrame passes text_ itself: there oldText_ alone shows that
    // something is new.
    if (text_ == text && oldText_ == text)
        return;
    text_ = oldText_ = text;
    ResetCharacterSize();
    if (TruncateMode == Interface::TruncateMode::Truncate && !IsSimple) {
        ProcessString2(std::string(text_));
        UpdateMesh();
        // Truncation depends on the size of the control, which may change until the next layout;
        // this flag makes OnLayout fit the text once more.
        stringContentChanged_ = true;
    } else {
        textNeedsLayout_ = true;
        LayoutText();
    }
}

void SpriteText::SetRichText(bool richText) {
    if (richText_ == richText)
        return;
    richText_ = richText;
    textNeedsLayout_ = true;
    // A mesh made later gets the value in TextMesh(). The layout itself waits for OnLayout.
    if (textMesh_)
        textMesh_->SetRichText(richText);
}

// "%%title*menu%%" asks for "title" in the table "menu". The answer replaces the whole string,
// including what stands outside the marks; without two marks the string comes back unchanged.
std::string SpriteText::LocalizeString(const std::string& str) {
    constexpr std::string_view Mark = "%%";
    const size_t begin = str.find(Mark);
    const size_t end = begin == std::string::npos ? begin : str.find(Mark, begin + Mark.size());
    if (end == std::string::npos)
        return str;
    const std::string reference = str.substr(begin + Mark.size(), end - begin - Mark.size());
    const size_t star = reference.find('*');
    const std::string table = star == std::string::npos ? "" : reference.substr(star + 1);
    return LaterServices::Current().Localize(reference.substr(0, star), table);
}

// --- Look ---

void SpriteText::SetBaseCharacterSize(float size) {
    characterSize_ = size;
    SetRealCharacterSize(size);
}

void SpriteText::SetRealCharacterSize(float size) {
    // A size below the minimum is ignored, not raised to it. A new one is marked for the next
    // layout, not laid out here.
    if (size < minCharacterSize_ || size == realCharacterSize_)
        return;
    realCharacterSize_ = size;
    textNeedsLayout_ = true;
}

// Undoes what ShrinkToFit took away, so that the next fit starts from the set size and the text
// can grow again.
void SpriteText::ResetCharacterSize() {
    if (characterSize_ >= minCharacterSize_)
        realCharacterSize_ = characterSize_;
}

void SpriteText::SetHorizontalAlignment(Interface::HorizontalAlignment alignment) {
    if (horizontalAlignment_ == alignment)
        return;
    horizontalAlignment_ = alignment;
    textNeedsLayout_ = true;
    LayoutText();
}

void SpriteText::SetAnchor(const std::array<anchor, 2>& anchors) {
    Anchor = anchors;
    textNeedsLayout_ = true;
    LayoutText();
}

void SpriteText::SetFont(Engine::Ref<SpriteFontDefinition> font) {
    font_ = std::move(font);
    textNeedsLayout_ = true;
    LayoutText();
}

void SpriteText::SetColor(const Engine::Color& newColor) {
    // Reaches the mesh with the next UpdateColor, which OnLayout calls.
    color = newColor;
}

Engine::Ref<Engine::Material> SpriteText::TextMaterial() {
    // UseFont may put the font's material into the renderer, so it has to run before the question.
    UseFont();
    return Renderer().SharedMaterial();
}

void SpriteText::SetTextMaterial(Engine::Ref<Engine::Material> material) {
    Renderer().SetSharedMaterial(material);
    // A material with "_Alpha" gets the transparency as a value of its own besides the mesh
    // colour; UpdateColor keeps it current from here on.
    explicitAlpha_ = material && material->HasProperty("_Alpha");
    if (explicitAlpha_)
        material->SetFloat("_Alpha", ColorWithFinalAlpha().a);
}

// --- Sizes ---

void SpriteText::SetExpectedWidth(float width) {
    SetExpectedWidthAndHeight(width, expectedHeight_);
}

void SpriteText::SetExpectedWidthAndHeight(float width, float height) {
    if (expectedWidth_ == width && expectedHeight_ == height)
        return;
    expectedWidth_ = width;
    expectedHeight_ = height;
    ResetCharacterSize();
    textNeedsLayout_ = true;
    LayoutText();
}

float SpriteText::GetTextWidth(const std::string& str) {
    // For the present text this is the width from its last layout, which a truncated text may have
    // made smaller.
    return str == text_ ? realTextWidth_ : GetTextWidthForCharacterSize(str, realCharacterSize_);
}

float SpriteText::GetTextWidthForCharacterSize(const std::string& str, float size) {
    Engine::TextStyle style = TextLayoutStyle();
    // Rounded to whole pixels as in UpdateMesh, so that the width agrees with the drawn
    // characters.
    style.FontSize = PixelSize(size, PixelScale());
    return TextLayout(str, style).Size().x / PixelScale();
}

Vector2 SpriteText::GetTextSizeSimple(const std::string& str, float fixedWidth) {
    if (!font_)
        return {};
    Engine::TextStyle style = TextLayoutStyle();
    style.FixedWidth = fixedWidth * PixelScale();
    const Vector2 pixels = TextLayout(str, style).Size();
    // The layout does not know LineFactor, so the height is corrected here; then both go from
    // pixels to points.
    return Vector2{pixels.x, LineFactor() * pixels.y} / PixelScale();
}

// --- Parts ---

Engine::Node& SpriteText::TextMeshSceneObject() {
    // A node of this name that is already there is used before a new one is made.
    if (!textMeshSceneObject_)
        textMeshSceneObject_ = GetNode()->Find(MeshNodeName);
    if (!textMeshSceneObject_) {
        textMeshSceneObject_ = Engine::Node::Create(MeshNodeName, GetNode());
        textMeshSceneObject_->SetLayer(GetNode()->Layer());
    }
    return *textMeshSceneObject_;
}

Engine::TextMesh& SpriteText::TextMesh() {
    if (textMesh_)
        return *textMesh_;
    Engine::Node& node = TextMeshSceneObject();
    textMesh_ = node.Get<Engine::TextMesh>();
    if (!textMesh_)
        textMesh_ = node.Add<Engine::TextMesh>();
    textMesh_->SetRichText(richText_);
    return *textMesh_;
}

// The common start for measuring, with the same font size, tag scale and rich text setting that
// the mesh gets; if they differed, measured sizes would not match the drawing. Width and alignment
// are left to the callers.
Engine::TextStyle SpriteText::TextLayoutStyle() {
    Engine::TextStyle style;
    style.Font = font_ ? font_->font : nullptr;
    style.FontSize = PixelSize(realCharacterSize_, PixelScale());
    style.Style = TextMesh().FontStyle();
    style.RichText = richText_;
    style.TagScale = PixelScale();
    style.WordWrap = multiline;
    return style;
}

float SpriteText::LineFactor() {
    const float ownSpacing = TextMesh().LineSpacing();
    // Besides choosing the font's own spacing, this keeps a zero fontSize out of the division
    // below.
    if (!font_ || !font_->font || font_->lineSpacing <= 0 || font_->fontSize <= 0)
        return ownSpacing;
    const int size = PixelSize(realCharacterSize_, PixelScale());
    const float lineHeight = font_->font->LineHeight(size);
    if (lineHeight <= 0)
        return ownSpacing;
    // Compares the wanted line height with the font's, both relative to the character size. A
    // lineSpacing of 24 at fontSize 16 is 1.5, a font line of 24 at 20 pixels is 1.2, so the
    // factor is 1.25 times the mesh's own spacing.
    return font_->lineSpacing / static_cast<float>(font_->fontSize) /
           (lineHeight / static_cast<float>(size)) * ownSpacing;
}

// --- Drawing ---

void SpriteText::UseFont() {
    if (!font_ || TextMesh().Font() == font_->font)
        return;
    TextMesh().SetFont(font_->font);
    // One that somebody has set stays.
    Engine::MeshRenderer& renderer = Renderer();
    const Engine::Ref<Engine::Material> present = renderer.SharedMaterial();
    // fontMaterial_ is what was put in here last; comparing with it tells the font's material from
    // one set elsewhere.
    if (present && present != fontMaterial_)
        return;
    fontMaterial_ = font_->material();
    renderer.SetSharedMaterial(fontMaterial_);
}

Engine::MeshRenderer& SpriteText::Renderer() {
    Engine::Node& node = TextMeshSceneObject();
    auto* renderer = node.Get<Engine::MeshRenderer>();
    return renderer ? *renderer : *node.Add<Engine::MeshRenderer>();
}

void SpriteText::UpdateMesh() {
    PlaceMesh();
    Engine::TextMesh& mesh = TextMesh();
    mesh.SetText(displayString_);
    mesh.SetCharacterSize(MeshCharacterSize);
    mesh.SetFontSize(PixelSize(realCharacterSize_, PixelScale()));
    mesh.SetTagScale(PixelScale());
    mesh.SetAlignment(ToEngine(horizontalAlignment_));
    // The anchor is on the side of the alignment, because PlaceMesh puts the mesh's origin on that
    // edge of the control.
    mesh.SetAnchor(ToEngine(horizontalAlignment_));
    UseFont();
    UpdateColor();
}

void SpriteText::PlaceMesh() {
    // Between pixels letters would be blurred.
    const auto snap = [](float place, int screenSize) {
        // Positions count from the middle of the screen, which lies between pixels when the size
        // is odd. So the place is rounded from the screen's edge: with a width of 101, 10.2
        // becomes floor(61.2) - 50.5 = 10.5.
        const float half = static_cast<float>(screenSize) / 2;
        return std::floor(place + half + 0.5f) - half;
    };
    // For a control 200 wide this is -100, 0 or 100.
    const float edge = (ShareOf(horizontalAlignment_) - 0.5f) * size.x;
    const Vector2 place{snap(position.x + edge, Engine::Screen::Width()) - position.x,
                        snap(position.y, Engine::Screen::Height()) - position.y};
    if (place == meshPlace_)
        return;
    // ScreenToLocal subtracts this offset again.
    meshPlace_ = place;
    TextMeshSceneObject().SetLocalPosition({place.x, place.y, 0});
}

void SpriteText::UpdateColor() {
    const Engine::Color wanted = ColorWithFinalAlpha();
    Engine::TextMesh& mesh = TextMesh();
    if (mesh.Color() == wanted)
        return;
    finalColor = wanted;
    mesh.SetColor(wanted);
    if (!explicitAlpha_)
        return;
    if (const Engine::Ref<Engine::Material> material = TextMaterial())
        material->SetFloat("_Alpha", wanted.a);
}

// --- Processing ---

void SpriteText::ProcessString2(const std::string& str) {
    // Without a font there is nothing to measure with; results and text_ stay as they are until
    // SetFont starts another layout.
    if (!font_)
        return;
    realTextWidth_ = realTextHeight_ = 0;
    text_ = oldText_ = str;
    displayString_.clear();
    // Cleared before the return for an empty text, or links of the last one would still take
    // clicks.
    hrefs_.clear();
    drawnSize_ = {};
    if (str.empty())
        return;
    if (IsSimple || TruncateMode != Interface::TruncateMode::Truncate)
        ProcessSimple(str);
    else
        ProcessFitting(str);
}

void SpriteText::ProcessSimple(const std::string& str) {
    // This path leaves tabs as they are, looks for no links and sets no width limit.
    const Vector2 points = GetTextSizeSimple(str, 0);
    displayString_ = str;
    realTextWidth_ = points.x;
    realTextHeight_ = points.y;
    if (IsSimple || TruncateMode == Interface::TruncateMode::Resize)
        DesignSize = points;
}

TextRoom SpriteText::Room() const {
    TextRoom room;
    // An expected size is in points and has to be scaled, while size is in pixels already. An
    // expected size of 0 means that of the control.
    room.width = expectedWidth_ != 0 ? expectedWidth_ * PixelScale() : size.x;
    if (multiline && HasVerticalLimit)
        room.height = expectedHeight_ != 0 ? expectedHeight_ * PixelScale() : size.y;
    return room;
}

void SpriteText::ShrinkToFit(const std::u32string& text, const TextRoom& room) {
    // Above this PixelSize returns its upper limit anyway, so steps from there would change
    // nothing: at scale 2 the search starts at 500 or below.
    realCharacterSize_ = std::min(realCharacterSize_, std::floor(LargestSize / PixelScale()));
    for (;; realCharacterSize_ -= 1) {
        Engine::TextStyle style = TextLayoutStyle();
        style.FixedWidth = multiline ? room.width : 0;
        const TextLayout layout(text, style);
        // Wrapped lines are too wide only where a word is.
        const bool fits = !room.IsTooWide(layout.Width()) && !room.IsTooHigh(layout.Height());
        // With size 14 and minimum 12, the loop tries 14, 13 and 12 and then stops even if 12 is
        // too large; the rest is up to FitText. A minimum of 0 turns shrinking off.
        const bool canShrink = minCharacterSize_ > 0 && realCharacterSize_ > 1 &&
                               realCharacterSize_ - 1 >= minCharacterSize_;
        if (fits || !canShrink)
            return;
    }
}

void SpriteText::ProcessFitting(const std::string& str) {
    std::u32string text = ReplaceTabs(ToCodePoints(str), tabSpaces_);
    if (richText_) {
        // Tabs are replaced before this, so that the ranges in Hrefs refer to the very text that
        // FitText gets.
        TagProcessingResult tags = TagProcessing::Process(text);
        text = std::move(tags.StringWithoutNonEngineTags);
        hrefs_ = std::move(tags.Hrefs);
    }
    TextRoom room = Room();
    // Heights are measured without LineFactor, so the room is divided by it: 120 pixels at 1.25
    // become 96.
    room.height /= LineFactor();
    ShrinkToFit(text, room);

    // Taken anew, since ShrinkToFit may have changed realCharacterSize_.
    Engine::TextStyle style = TextLayoutStyle();
    style.FixedWidth = multiline ? room.width : 0;
    style.BreakWords = true;
    const FittedText fitted = FitText(text, style, room);
    displayString_ = FromCodePoints(fitted.display);

    // Laid out as the text mesh does it.
    style.WordWrap = false;
    style.FixedWidth = 0;
    style.Align = ToEngine(horizontalAlignment_);
    const TextLayout drawn(fitted.display, style);
    // Stays in pixels and unclipped, as ScreenToLocal needs it; realTextWidth_ is held to the
    // width of the room and converted to points.
    drawnSize_ = {drawn.Size().x, LineFactor() * drawn.Height()};
    const float width = room.width > 0 ? std::min(drawn.Width(), room.width) : drawn.Size().x;
    realTextWidth_ = width / PixelScale();
    realTextHeight_ = drawnSize_.y / PixelScale();
    // A vertical limit keeps the height of the control unless ShouldResizeToFit is set.
    if (!HasVerticalLimit || ShouldResizeToFit)
        DesignSize.y = realTextHeight_;
    if (!hrefs_.empty())
        FindHrefFrames(fitted, drawn);
}

// --- Links ---

void SpriteText::FindHrefFrames(const FittedText& fitted, const TextLayout& drawn) {
    // Gives a link one frame for each line it touches. fitted.source leads from a drawn character
    // back to the text before fitting, so a link that was cut gets shorter, and one that was cut
    // away has Length 0 and no frames.
    const float lineHeight = drawn.LineHeight() * LineFactor();
    for (HrefInfo& href : hrefs_) {
        int visible = 0;  // Drawn characters so far
        int line = -1;
        href.Length = 0;
        for (int i = 0; i < drawn.Length(); ++i) {
            if (drawn.IsTag(i))
                continue;
            // Counted before the range is tested, because Start also includes visible characters
            // outside the link.
            const int place = visible++;
            if (fitted.source[i] < href.First || fitted.source[i] >= href.End)
                continue;
            if (href.Length == 0)
                href.Start = place;
            href.Length = place + 1 - href.Start;
            // line starts at -1, so the first character of a link opens a frame before back() is
            // used below.
            if (drawn.LineOf(i) != line) {
                line = drawn.LineOf(i);
                href.Frames.push_back(
                    {drawn.Cursor(i).x, static_cast<float>(line) * lineHeight, 0, lineHeight});
            }
            href.Frames.back().width = drawn.Cursor(i + 1).x - href.Frames.back().x;
        }
    }
}

Vector2 SpriteText::ScreenToLocal(Vector2 pos) const {
    const float share = ShareOf(horizontalAlignment_);
    const Vector2 screen{static_cast<float>(Engine::Screen::Width()),
                         static_cast<float>(Engine::Screen::Height())};
    // pos counts from a corner of the screen, position from its middle.
    const Vector2 place = pos - screen / 2 - position - meshPlace_;
    // Moves the origin to the upper left corner of the text and turns y downwards, as the frames
    // have it. For a centred text of 100 by 40, the mesh's origin becomes (50, 20).
    return {place.x + share * drawnSize_.x, drawnSize_.y / 2 - place.y};
}

void SpriteText::OnClick(Vector2 pos) {
    Colored::OnClick(pos);
    if (!hrefs_.empty())
        HrefHitTest(pos);
}

const HrefInfo* SpriteText::FindHref(Vector2 pos) const {
    const Vector2 place = ScreenToLocal(pos);
    // Backwards, so that the later link wins where frames overlap.
    for (auto href = hrefs_.rbegin(); href != hrefs_.rend(); ++href) {
        for (const Engine::Rect& frame : href->Frames) {
            if (frame.Contains(place))
                return &*href;
        }
    }
    return nullptr;
}

void SpriteText::HrefHitTest(Vector2 pos) {
    // The handler gets a copy of the address, since it may set another text and thereby clear
    // hrefs_.
    if (const HrefInfo* href = FindHref(pos))
        OnOpenHref(std::string(href->Href));
}

void SpriteText::OnOpenHref(const std::string& href) {
    OpenHref.Raise(*this, {href});
}

}  // namespace Corvane::Interface
