/*
 * Fills rows whose text and comment follow the state of the controller. The constructors give each
 * row its name, icon, button and action; Update then asks TextNow and CommentNow and passes on
 * what they return. A derived row changes the source of its words by overriding these two.
 */
#include "ui/menu/StateMenuItem.h"

#include "ui/texts/Localization.h"

namespace Corvane::Interface::Menu {

namespace {

/// Without the picture where there is none: it is no fault.
ActionRow RowOf(const std::string& name) {
    // "Language" gives the action "OpenLanguage", and the icon "Language" if there is such a
    // template. An empty icon keeps AddIcon from being called and logging an error.
    return {.text = name,
            .icon = SimpleMenuItem::IsIconAvailable(name) ? name : "",
            .button = "ChildButton",
            .action = "Open" + name};
}

}  // namespace

void StateMenuItem::Update(IMenuController& controller, Engine::Node* /*parent*/) {
    // Set only when it differs, as this runs again and again with mostly the same words.
    if (const std::string text = TextNow(controller); Item().Text() != text)
        Item().SetText(text);
    if (const std::string comment = CommentNow(controller); Item().Comment() != comment)
        Item().SetComment(comment);
}

std::string StateMenuItem::TextNow(IMenuController& controller) const {
    return controller.GetString(Name());
}

std::string StateMenuItem::CommentNow(IMenuController& controller) const {
    return controller.GetString(Name() + "Comment");
}

LanguageMenuItem::LanguageMenuItem() : StateMenuItem(RowOf("Language")) {}

LocationMenuItem::LocationMenuItem() : StateMenuItem(RowOf("Location")) {}

ReminderMenuItem::ReminderMenuItem(const std::string& icon)
    : StateMenuItem(ActionRow{
          .text = "Reminder", .icon = icon, .button = "ChildButton", .action = "OpenReminder"}) {}

void ReminderMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                            Engine::Node* parent) {
    StateMenuItem::Init(controller, builder, parent);
    // Only after the base's Init, which makes the item.
    Item().SetCommentColorTag("cellDarkTextColor");
}

std::string ReminderMenuItem::TextNow(IMenuController& /*controller*/) const {
    return Localization::Localize("COMMON_ALERT", "common");
}

std::string ReminderMenuItem::CommentNow(IMenuController& controller) const {
    // Its key is not the name with "Comment" added, as in the base.
    return controller.GetString("ReminderAlert");
}

}  // namespace Corvane::Interface::Menu
