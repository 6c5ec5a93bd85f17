#pragma once

#include "ui/menu/MenuRow.h"

namespace Corvane::Interface::Menu {

/// The last line of a page. It takes all the room that the page leaves, so that it stands at the
/// lower edge.
class CopyrightMenuItem : public IMenuItem {
public:
    /// A text key; "%YEAR%" becomes the present year.
    explicit CopyrightMenuItem(std::string text) : text_(std::move(text)) {}

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& /*controller*/, Engine::Node* /*parent*/) override {}
    Interface::Control* Control() const override { return control_.Get(); }
    float Space() const override { return -1; }
    std::string Name() const override { return "Copyright"; }

private:
    std::string text_;
    Engine::Ref<Interface::Control> control_;
};

}  // namespace Corvane::Interface::Menu
