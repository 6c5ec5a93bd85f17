#include "engine/demo/DemoText.h"

#include "engine/assets/Resources.h"
#include "engine/demo/DemoPage.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/CodePoints.h"

namespace Engine {

ENGINE_REGISTER(DemoText, "DemoText")

void DemoText::Describe(ClassBuilder<DemoText>& c) {
    c.Field("text", &DemoText::Text)
        .Field("fontSize", &DemoText::FontSize)
        .Field("under", &DemoText::Under);
}

namespace {

constexpr float Margin = 12;  // Points between texts, and at the window's edges

/// A text mesh breaks lines at line feeds only, so they go where the layout wraps.
std::string Wrap(const std::string& text, const TextStyle& style) {
    const TextLayout layout(text, style);
    const std::u32string characters = Text::ToCodePoints(text);
    std::u32string wrapped;
    for (int i = 0; i < layout.Length(); ++i) {
        const bool newLine = i > 0 && layout.LineOf(i) != layout.LineOf(i - 1);
        if (newLine && characters[i - 1] != U'\n')
            wrapped += U'\n';
        wrapped += characters[i];
    }
    return Text::FromCodePoints(wrapped);
}

}  // namespace

TextStyle DemoText::Style() const {
    const float scale = Screen::PixelsPerPoint();
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    style.FontSize = std::max(1, static_cast<int>(static_cast<float>(FontSize) * scale));
    style.RichText = true;
    style.WordWrap = true;
    style.FixedWidth =
        static_cast<float>(Screen::Width()) * (1 - Share.x) - (Offset.x + Margin) * scale;
    return style;
}

float DemoText::Top() const {
    return Under ? Under->Bottom() + Margin : Offset.y;
}

float DemoText::Bottom() const {
    return Top() + TextLayout(Text, Style()).Height() / Screen::PixelsPerPoint();
}

void DemoText::Arrange() {
    const TextStyle style = Style();
    auto* mesh = GetNode()->Get<TextMesh>();
    mesh->SetFont(style.Font);
    mesh->SetFontSize(style.FontSize);
    mesh->SetRichText(true);
    mesh->SetAnchor(Alignment::MiddleLeft);
    mesh->SetText(Wrap(Text, style));

    // The mesh hangs from the middle of its left side.
    Vector3 place = DemoPage::PlaceOf(Share, {Offset.x, Top()});
    place.y -= std::round(TextLayout(Text, style).Height() / 2);
    GetNode()->SetLocalPosition(place);
}

}  // namespace Engine
