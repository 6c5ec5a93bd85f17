/*
 * Divides a row into two columns and tells how high it must be. OnCreate finds the child controls
 * that the other methods use, so it has to run first. The height follows from the texts, so a list
 * sets width and texts before it asks for it.
 */
#include "app/screens/info/TableRow.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(TableRow, "Corvane.Interface.TableRow")
void TableRow::Describe(Engine::ClassBuilder<TableRow>& c) {
    c.Field("leftRatio", &TableRow::leftRatio).Field("rowDistance", &TableRow::rowDistance);
}

void TableRow::OnCreate() {
    Control::OnCreate();
    using ControlExtensions::NeedChild;
    leftPart_ = &NeedChild<Control>(*this, "LeftPart");
    rightPart_ = &NeedChild<Control>(*this, "RightPart");
    left_ = &NeedChild<SpriteText>(*leftPart_, "Left");
    right_ = &NeedChild<SpriteText>(*rightPart_, "Right");
    leftBack_ = &NeedChild<Sprite9>(*leftPart_, "background");
    rightBack_ = &NeedChild<Sprite9>(*rightPart_, "background");
}

float TableRow::Height() const {
    // The taller text decides: 20 and 40 points with a distance of 14 give 54.
    return WholePixel(std::max(left_->DesignSize.y, right_->DesignSize.y) + rowDistance);
}

void TableRow::SetExpectedWidth(float width) {
    constexpr float HalfGap = 1;  // between the columns
    // Whole points for both columns. A width of 300 at a ratio of 0.45 gives 135 and 165; the
    // borders become 166 and 136, which leaves a gap of two points.
    const float leftWidth = std::trunc(WholePixel(leftRatio * width));
    const float rightWidth = std::trunc(WholePixel(width - leftWidth));
    leftPart_->BorderMax.x = rightWidth + HalfGap;
    rightPart_->BorderMin.x = leftWidth + HalfGap;
    const auto fit = [](SpriteText& text, float column) {
        // With borders of 5 on each side, a column of 135 leaves 124 for the text.
        text.SetExpectedWidth(column - HalfGap - text.BorderMin.x - text.BorderMax.x);
    };
    fit(*left_, leftWidth);
    fit(*right_, rightWidth);
}

void TableRow::SetTexts(const std::string& left, const std::string& right) {
    left_->SetText(left);
    right_->SetText(right);
}

void TableRow::Colorize(const Engine::Color& color) {
    leftBack_->color = rightBack_->color = color;
    UIUtils::ApplyStyles(GetNode());
}

}  // namespace Corvane::Interface
