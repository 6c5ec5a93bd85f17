/*
 * Builds a pressable menu row from the words of an ActionRow. Init makes the list item first,
 * since the icon, text and button are all put into it, and leaves it inactive. The row and its
 * button get equal handlers from Click(), which pass the action to the controller. Derived rows
 * change the text or the picture through ShownText and AddIcon.
 */
#include "ui/menu/SimpleMenuItem.h"

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/texts/ExceptionText.h"
#include "ui/menu/IMenuBuilder.h"
#include "ui/menu/MenuUtils.h"

namespace Corvane::Interface::Menu {

namespace {

const std::string Icons = "Templates/Interface/Menu/Icons/";

}  // namespace

ActionRow ActionRow::Read(const Json& row) {
    // A missing word becomes empty, which Init takes as "leave this part out". Action and
    // parameter stay optional, so a missing parameter reaches the controller as missing, not as an
    // empty text.
    const auto word = [&](const char* key) { return MenuUtils::GetString(row, key).value_or(""); };
    return {.text = word("text"),
            .textColorTag = word("textColorTag"),
            .icon = word("icon"),
            .button = word("button"),
            .action = MenuUtils::GetString(row, "action"),
            .parameter = MenuUtils::GetString(row, "parameter")};
}

bool SimpleMenuItem::IsIconAvailable(const std::string& iconName) {
    return !iconName.empty() && Engine::Resources::Library().Contains(Icons + iconName);
}

void SimpleMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                          Engine::Node* parent) {
    // Must be set before Click() is called, which copies the pointer into the handlers.
    controller_ = &controller;
    item_ = builder.CreateWithFullPath<ListItem>("Templates/Interface/ListItem", parent, true);
    control_ = item_;
    if (!row_.textColorTag.empty())
        item_->SetTextColorTag(row_.textColorTag);
    if (!row_.icon.empty())
        AddIcon(builder);
    item_->SetText(ShownText());
    if (!row_.button.empty())
        AddButton(builder);
    item_->OnButtonClick.Set(Click());
    item_->GetNode()->SetActive(false);
}

std::string SimpleMenuItem::ShownText() const {
    return MenuUtils::Text(row_.text);
}

SpriteBase* SimpleMenuItem::AddIcon(IMenuBuilder& builder) {
    try {
        // First what may be missing: no empty room stays then.
        auto* sprite = builder.CreateWithFullPath<SpriteBase>(Icons + row_.icon, nullptr, true);
        auto* place = builder.CreateWithFullPath<Interface::Control>(Icons + "Icon", nullptr, true);
        sprite->GetNode()->SetParent(place->GetNode(), false);
        item_->SetLeft(place);
        return sprite;
    } catch (...) {
        // A row without its picture is still of use, so the error ends in the log and Init goes
        // on.
        Engine::Log::Error("LOADING ERROR: " + Icons + row_.icon +
                           " exception: " + CurrentExceptionText("\n"));
        return nullptr;
    }
}

void SimpleMenuItem::AddButton(IMenuBuilder& builder) {
    // Unlike a missing icon, a failure here is not caught and ends Init.
    auto* button = builder.CreateWithFullPath<Button>("Templates/Interface/Buttons/" + row_.button,
                                                      nullptr, true);
    button->OnButtonClick.Set(Click());
    item_->SetRight(button);
}

std::function<void(Button&)> SimpleMenuItem::Click() const {
    // Copies all it needs, so the handler does not refer to this item. The controller must live as
    // long as the row can be pressed.
    return [controller = controller_, action = row_.action, parameter = row_.parameter](Button&) {
        controller->PlayClick();
        controller->PerformAction(action.value_or(""), parameter);
    };
}

}  // namespace Corvane::Interface::Menu
