/*
 * Builds a row from a text and fits it to its list. MakeRow must run before Update or Space,
 * because both use the text control it finds. From then on Update wraps to the present width, and
 * builds the text anew only when the colour behind ColorKey differs from the one last used.
 */
#include "ui/menu/TextRow.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/runtime/Screen.h"
#include "ui/menu/IMenuBuilder.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface::Menu {

namespace {

constexpr float RoomAroundText = 20;  // points, above and below together

}  // namespace

std::string TextRow::ColorToHex(const Engine::Color& color, bool withAlpha) {
    // Rounds to the nearest whole number: 0.2 gives 51, written as "33".
    const auto channel = [](float value) { return std::lrint(value * 255); };
    const std::string rgb =
        fmt::format("{:02x}{:02x}{:02x}", channel(color.r), channel(color.g), channel(color.b));
    return withAlpha ? rgb + fmt::format("{:02x}", channel(color.a)) : rgb;
}

std::string TextRow::Colored(const std::string& text, const std::string& hexColor) {
    return fmt::format("<color=#{}>{}</color>", hexColor, text);
}

ListItem& TextRow::MakeRow(IMenuBuilder& builder, Engine::Node* parent) {
    row_ = builder.CreateWithFullPath<ListItem>("Templates/Interface/ListItemSimple", parent, true);
    row_->GetNode()->SetActive(false);
    UIUtils::ApplyStyles(row_->GetNode());
    text_ = &ControlExtensions::NeedChild<SpriteText>(*row_, "Text");
    text_->multiline = true;
    text_->HasVerticalLimit = false;
    text_->SetRichText(true);
    // BuildText may read Color(), so the colour is set before the text is built, here and in
    // Update.
    color_ = Styles::Instance().ColorByKey(ColorKey());
    text_->SetText(BuildText());
    Wrap(parent);
    return *row_;
}

void TextRow::Update(IMenuController& /*controller*/, Engine::Node* parent) {
    Wrap(parent);
    const Engine::Color color = Styles::Instance().ColorByKey(ColorKey());
    if (color == color_)
        return;
    color_ = color;
    text_->SetText(BuildText());
}

// Without a usable list the screen counts: 1280 pixels at a scale of 2 are 640 points.
float TextRow::ListWidth(const Engine::Node* list, const Interface::Control& row) {
    const auto* control = Interface::Control::GetComponent(list);
    return control && control->size.x > 0  // It may not have been laid out yet.
               ? control->Size(true).x
               : static_cast<float>(Engine::Screen::Width()) / row.PixelScale();
}

void TextRow::Wrap(const Engine::Node* parent) const {
    text_->SetExpectedWidth(ListWidth(parent, *text_) - 2 * text_->BorderMin.x);
}

float TextRow::Space() const {
    if (!isVisible_)
        return 0;
    // The list's width may have changed since the last Update, and the height depends on where the
    // lines break.
    Wrap(row_->GetNode()->Parent());
    return text_->DesignSize.y + RoomAroundText;
}

}  // namespace Corvane::Interface::Menu
