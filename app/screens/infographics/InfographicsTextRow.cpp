/*
 * Wraps the two texts of a row to its width and works out the height they need. CalcHeight reads
 * the texts' current design sizes, so SetExpectedWidth belongs before it.
 */
#include "app/screens/infographics/InfographicsTextRow.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfographicsTextRow, "Corvane.Kelvara2.InfographicsTextRow")
void InfographicsTextRow::Describe(Engine::ClassBuilder<InfographicsTextRow>& c) {
    c.Field("key", &InfographicsTextRow::key_)
        .Field("value", &InfographicsTextRow::value_)
        .Field("leftSeparator", &InfographicsTextRow::leftSeparator_)
        .Field("rightSeparator", &InfographicsTextRow::rightSeparator_);
}

bool InfographicsTextRow::IsSeparatorVisible() const {
    // The left one answers for both, as SetSeparatorVisible switches them together.
    return leftSeparator_ && leftSeparator_->GetNode()->ActiveSelf();
}

void InfographicsTextRow::SetSeparatorVisible(bool isVisible) {
    for (const auto& separator : {leftSeparator_, rightSeparator_})
        if (separator && separator->GetNode()->ActiveSelf() != isVisible)
            separator->GetNode()->SetActive(isVisible);
}

void InfographicsTextRow::SetExpectedWidth(float width) {
    // The right cell starts from what the left one leaves, not from a second half, so that an odd
    // width isn't halved and cut twice.
    const float left = std::trunc(WholePixel(width / 2));
    const float right = std::trunc(WholePixel(width - left));
    const auto fit = [](const Engine::Ref<SpriteText>& text, float half) {
        if (text)
            text->SetExpectedWidth(half - 1 - text->BorderMax.x - text->BorderMin.x);
    };
    fit(key_, left);
    fit(value_, right);
}

float InfographicsTextRow::CalcHeight(float defaultHeight) const {
    const auto texts = GetNode()->GetAllInChildren<SpriteText>(true);
    if (texts.empty())
        return defaultHeight;
    const float line = std::trunc(texts.front()->GetTextSizeSimple("T", 0).y);
    float highest = 0;
    for (const SpriteText* text : texts)
        highest = std::max(highest, std::trunc(text->DesignSize.y));
    return std::max(defaultHeight, highest + defaultHeight - line);
}

}  // namespace Corvane::Kelvara2
