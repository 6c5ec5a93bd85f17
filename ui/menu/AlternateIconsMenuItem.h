#pragma once

#include "ui/menu/SimpleMenuItem.h"

namespace Corvane::Interface::Menu {

/// An action row whose picture is the one that its parameter names, such as an icon of the program
/// to choose.
class AlternateIconsMenuItem : public SimpleMenuItem {
public:
    /// `comment` is a text key and may be empty.
    AlternateIconsMenuItem(ActionRow row, std::string comment)
        : SimpleMenuItem(std::move(row)), comment_(std::move(comment)) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;

protected:
    SpriteBase* AddIcon(IMenuBuilder& builder) override;

private:
    std::string comment_;
};

}  // namespace Corvane::Interface::Menu
