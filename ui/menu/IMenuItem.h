#pragma once

#include <string>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface::Menu {

class IMenuBuilder;
class IMenuController;

/// One row of the menu. `parent` is the node of the list that shows it; the row keeps its control
/// as long as its page lives.
class IMenuItem {
public:
    virtual ~IMenuItem() = default;

    /// Makes the row's control below `parent` and leaves it inactive. Called once, first of all.
    virtual void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) = 0;
    /// The row's page comes to be shown, or goes.
    virtual void Open() {}
    virtual void Close() {}
    /// In every frame of an open page, and when the row comes into view.
    virtual void Update(IMenuController& controller, Engine::Node* parent) = 0;

    virtual Interface::Control* Control() const = 0;
    /// Height in points. 0: the row takes no room; below 0: it fills what the page leaves.
    virtual float Space() const = 0;
    /// Under which the list asks the host about the row.
    virtual std::string Name() const = 0;
    /// Both are told before the row is measured or shown.
    virtual void SetIsEnabled(bool /*enabled*/) {}
    virtual void SetIsVisible(bool /*visible*/) {}
};

}  // namespace Corvane::Interface::Menu
