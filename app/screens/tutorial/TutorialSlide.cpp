#include "app/screens/tutorial/TutorialSlide.h"

#include <algorithm>

#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::Control;

ENGINE_REGISTER(Corvane::Kelvara2::TutorialSlide, "Corvane.Kelvara2.TutorialSlide")
void TutorialSlide::Describe(Engine::ClassBuilder<TutorialSlide>& c) {
    c.Field("Title", &TutorialSlide::Title)
        .Field("Text", &TutorialSlide::Text)
        .Field("Image", &TutorialSlide::Image)
        .Field("TitleIcon", &TutorialSlide::TitleIcon)
        .Field("Content", &TutorialSlide::Content)
        .Field("Header", &TutorialSlide::Header);
}

namespace {

float BordersY(const Control& control) {
    return control.BorderMin.y + control.BorderMax.y;
}

}  // namespace

void TutorialSlide::OnLayout() {
    constexpr float TextBorder = 10;  // points
    Text->DesignSize.x = Size(true).x - 2 * TextBorder;
    Text->SetExpectedWidth(Text->DesignSize.x);
    TitleIcon->DesignSize = TitleIcon->ScaledUVSize() / 2;
    LayoutHeader();
    KeepTogether();
    Content->DesignSize.y = Size(true).y - Header->DesignSize.y - BordersY(*Header);
    // Very low windows have room for the text alone.
    Header->alpha = Text->DesignSize.y + BordersY(*Text) > Content->DesignSize.y ? 0 : 1;
    LayoutImage();
}

/// High windows leave their room above the title and below the text.
void TutorialSlide::KeepTogether() {
    constexpr float Height = 390, TitleBorder = 12, TextBorder = 4;  // points
    const float spare = std::max(Size(true).y - Height, 0.0f) / 2;
    Header->BorderMax.y = TitleBorder + spare;
    Text->BorderMin.y = TextBorder + spare;
}

/// Above the text, and smaller where a window leaves no room.
void TutorialSlide::LayoutImage() {
    Image->BorderMin.y = Text->DesignSize.y + BordersY(*Text);
    Image->DesignSize = Image->ScaledUVSize() / 2;  // Drawn for two pixels a point.
    const float height = std::max(Content->DesignSize.y - Image->BorderMin.y, 0.0f);
    const Engine::Vector2 whole = Image->DesignSize;
    if (whole.x > 0 && whole.y > 0)
        Image->DesignSize *= std::min({1.0f, height / whole.y, Size(true).x / whole.x});
}

void TutorialSlide::LayoutHeader() {
    if (Title->Text().empty())
        return;
    const bool hasIcon = TitleIcon->GetNode()->ActiveInHierarchy();
    Title->BorderMin.x =
        hasIcon ? TitleIcon->DesignSize.x + TitleIcon->BorderMin.x + TitleIcon->BorderMax.x : 0;
    // A long title is written smaller.
    const float width =
        Title->GetTextWidthForCharacterSize(Title->Text(), Title->BaseCharacterSize());
    Title->DesignSize.x = Title->EvenSize(std::min(width, Text->DesignSize.x - Title->BorderMin.x));
    Header->DesignSize.x = Header->sufficient_size(false, true).x;
}

}  // namespace Corvane::Kelvara2
