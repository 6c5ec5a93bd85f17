#pragma once

#include "ui/menu/SimpleMenuItem.h"

namespace Corvane::Interface::Menu {

/// Base of rows that open a page for a setting, and say in a comment what it is at present.
class StateMenuItem : public SimpleMenuItem {
public:
    void Update(IMenuController& controller, Engine::Node* parent) override;

protected:
    using SimpleMenuItem::SimpleMenuItem;

    std::string ShownText() const override { return {}; }  // Comes with each frame.
    virtual std::string TextNow(IMenuController& controller) const;
    virtual std::string CommentNow(IMenuController& controller) const;
};

class LanguageMenuItem : public StateMenuItem {
public:
    LanguageMenuItem();
};

class LocationMenuItem : public StateMenuItem {
public:
    LocationMenuItem();
};

/// When the next notice comes.
class ReminderMenuItem : public StateMenuItem {
public:
    explicit ReminderMenuItem(const std::string& icon);

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;

protected:
    std::string TextNow(IMenuController& controller) const override;
    std::string CommentNow(IMenuController& controller) const override;
};

}  // namespace Corvane::Interface::Menu
