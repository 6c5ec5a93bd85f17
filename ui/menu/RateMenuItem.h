#pragma once

#include "ui/menu/MenuRow.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::Menu {

/// Five stars to rate the program with, and a button that sends them.
class RateMenuItem : public MenuRow {
public:
    RateMenuItem(std::string text, std::string textColorTag)
        : MenuRow(std::move(text)), textColorTag_(std::move(textColorTag)) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;

protected:
    float Height() const override { return 80; }

private:
    std::string textColorTag_;
    Engine::Ref<Button> submit_;
};

}  // namespace Corvane::Interface::Menu
