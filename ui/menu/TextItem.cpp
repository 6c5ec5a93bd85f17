/*
 * Makes a row that only shows a text, looked up once in the constructor and given a fixed size in
 * Init.
 */
#include "ui/menu/TextItem.h"

#include "ui/menu/MenuUtils.h"

namespace Corvane::Interface::Menu {

TextItem::TextItem(std::string name, const std::string& text)
    : TextRow(std::move(name)), text_(text.empty() ? "" : MenuUtils::Text(text)) {}

void TextItem::Init(IMenuController& /*controller*/, IMenuBuilder& builder, Engine::Node* parent) {
    constexpr float CharacterSize = 15;  // points
    // MakeRow comes first: it sets the control that Text() returns.
    MakeRow(builder, parent).SetMouseControl(false);
    Text().colorTag = ColorKey();
    Text().characterSizeTag.clear();
    Text().SetBaseCharacterSize(CharacterSize);
}

}  // namespace Corvane::Interface::Menu
