/*
 * Builds a text row that doesn't react to the mouse, with a coloured title above its text.
 */
#include "ui/menu/HowToItem.h"

namespace Corvane::Interface::Menu {

HowToItem::HowToItem(std::string name, std::string title, std::string text)
    : TextRow(std::move(name)), title_(std::move(title)), text_(std::move(text)) {}

void HowToItem::Init(IMenuController& /*controller*/, IMenuBuilder& builder, Engine::Node* parent) {
    MakeRow(builder, parent).SetMouseControl(false);
    Text().colorTag = "HowToTextColor";
}

std::string HowToItem::BuildText() const {
    // The line break comes only with a text, so a lone title has no empty line below.
    return Colored(title_, ColorToHex(Color())) + (text_.empty() ? "" : "\n" + text_);
}

}  // namespace Corvane::Interface::Menu
