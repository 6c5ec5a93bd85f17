#pragma once

#include <optional>
#include <string>

#include "engine/core/JsonForward.h"
#include "ui/menu/MenuRow.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::Menu {

/// What an action row says and does.
struct ActionRow {
    std::string text;  // Key; also the row's name
    std::string textColorTag{};
    std::string icon{};    // Template below "Menu/Icons/"
    std::string button{};  // Template below "Buttons/"
    std::optional<std::string> action{};
    std::optional<std::string> parameter{};

    static ActionRow Read(const Json& row);
};

/// A row that does something when it is pressed, with a picture at its left and perhaps a button at
/// its right, which does the same.
class SimpleMenuItem : public MenuRow {
public:
    explicit SimpleMenuItem(ActionRow row) : MenuRow(row.text), row_(std::move(row)) {}

    static bool IsIconAvailable(const std::string& iconName);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;

protected:
    ListItem& Item() const { return *item_; }
    const ActionRow& Row() const { return row_; }
    virtual std::string ShownText() const;
    /// The picture itself; null when it can't be made.
    virtual SpriteBase* AddIcon(IMenuBuilder& builder);

private:
    void AddButton(IMenuBuilder& builder);
    std::function<void(Button&)> Click() const;

    ActionRow row_;
    Engine::Ref<ListItem> item_;
};

}  // namespace Corvane::Interface::Menu
