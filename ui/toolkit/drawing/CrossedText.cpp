/*
 * Keeps a strike-out line fitted to a text. A new text or character size refits the line at once,
 * while a size changed from elsewhere is noticed at the next layout, which also hands this
 * control's colour down to both children.
 */
#include "ui/toolkit/drawing/CrossedText.h"

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(CrossedText, "Corvane.Interface.CrossedText")

void CrossedText::Describe(Engine::ClassBuilder<CrossedText>&) {}

namespace {

constexpr float LineHeight = 1.2f;  // Of the character size

}  // namespace

// Looks again for a part as long as it is missing, so that text and size can be set before
// OnCreate has run.
void CrossedText::FindParts() const {
    if (const Engine::Node* node = text_ ? nullptr : GetNode()->Find("Text"))
        text_ = node->Get<SpriteText>();
    if (const Engine::Node* node = line_ ? nullptr : GetNode()->Find("Line"))
        line_ = node->Get<Sprite>();
}

void CrossedText::OnCreate() {
    Colored::OnCreate();
    FindParts();
    if (!text_)
        ControlExtensions::ReportMissing(*this, "Text");
    if (!line_)
        ControlExtensions::ReportMissing(*this, "Line");
}

const std::string& CrossedText::Text() const {
    static const std::string none;
    FindParts();
    return text_ ? text_->Text() : none;
}

void CrossedText::SetText(const std::string& text) {
    FindParts();
    if (!text_)
        return;
    text_->SetText(text);
    FitLine();
}

void CrossedText::FitLine() {
    // Needs text_. The size is remembered so that OnLayout can tell when the line is out of date.
    const float size = fittedSize_ = text_->BaseCharacterSize();
    const float width = text_->GetTextWidthForCharacterSize(text_->Text(), size);
    DesignSize.x = width;
    if (!line_)
        return;
    // The line is the diagonal of the text's box: a width of 32 at size 20 gives a height of 24, a
    // length of 40 and about 37 degrees. An empty text has no height, so the line lies flat.
    const float height = text_->Text().empty() ? 0 : LineHeight * size;
    const float angle = std::atan2(height, width);
    line_->GetNode()->SetLocalRotation(
        Engine::Quaternion::Euler(0, 0, angle * 180 / std::numbers::pi_v<float>));
    line_->DesignSize.x = std::hypot(width, height);
}

void CrossedText::SetCharacterSize(float size) {
    FindParts();
    if (!text_)
        return;
    text_->SetBaseCharacterSize(size);
    FitLine();
}

void CrossedText::OnLayout() {
    // Styles may have changed it meanwhile.
    if (text_ && text_->BaseCharacterSize() != fittedSize_)
        FitLine();
    TakeColor(text_.Get());
    TakeColor(line_.Get());
}

void CrossedText::TakeColor(Colored* child) const {
    if (!child || (child->color == color && child->colorTag == colorTag))
        return;
    // Colour and tag must both be in place before the styles are applied, because a tag replaces
    // the colour then.
    child->color = color;
    child->colorTag = colorTag;
    UIUtils::ApplyStyles(child->GetNode());
}

}  // namespace Corvane::Interface
