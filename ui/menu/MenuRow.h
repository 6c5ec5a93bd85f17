#pragma once

#include <string>

#include "ui/menu/IMenuController.h"
#include "ui/menu/IMenuItem.h"

namespace Corvane::Interface::Menu {

/// Base of the rows that have one control and the usual height.
class MenuRow : public IMenuItem {
public:
    explicit MenuRow(std::string name) : name_(std::move(name)) {}

    void Update(IMenuController& /*controller*/, Engine::Node* /*parent*/) override {}
    Interface::Control* Control() const override { return control_.Get(); }
    float Space() const override { return isVisible_ ? Height() : 0; }
    std::string Name() const override { return name_; }
    void SetIsVisible(bool visible) override { isVisible_ = visible; }

protected:
    /// While it is visible.
    virtual float Height() const { return controller_->DefaultItemHeight(); }

    IMenuController* controller_ = nullptr;  // From `Init` on
    Engine::Ref<Interface::Control> control_;

private:
    std::string name_;
    bool isVisible_ = true;
};

}  // namespace Corvane::Interface::Menu
