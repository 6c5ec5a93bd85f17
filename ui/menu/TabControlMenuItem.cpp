/*
 * Ties a ready-made template to one setting. Init builds the row and writes the name of a chosen
 * box to the setting; Update goes the other way and selects the box that the setting names. Init
 * must come first, since Update uses the tabs it found.
 */
#include "ui/menu/TabControlMenuItem.h"

#include "engine/core/Errors.h"
#include "engine/scene/Node.h"
#include "ui/menu/IMenuBuilder.h"

namespace Corvane::Interface::Menu {

void TabControlMenuItem::Init(IMenuController& controller, IMenuBuilder& builder,
                              Engine::Node* parent) {
    controller_ = &controller;
    const std::string path = "Templates/Interface/Settings/" + Name();
    control_ = builder.CreateWithFullPath<Interface::Control>(path, parent, true);
    height_ = control_->DesignSize.y;
    tabs_ = control_->GetNode()->GetInChildren<TabControl>(true);
    if (!tabs_)
        throw Engine::ArgumentError(path + " has no TabControl");
    // The handler keeps its own copy of the name, but only a reference to the controller, which
    // must outlive it.
    tabs_->OnElementSelected.Set([&controller, name = Name()](TabControl&, CheckBox& tab) {
        controller.PlayClick();
        controller.SetString(name, tab.Name());
    });
    control_->GetNode()->SetActive(false);
}

void TabControlMenuItem::Update(IMenuController& controller, Engine::Node* /*parent*/) {
    tabs_->SelectElement(controller.GetString(Name()));
}

}  // namespace Corvane::Interface::Menu
