#pragma once

#include "ui/menu/MenuRow.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Interface::Menu {

/// A setting with a few values to choose from. The row is the template of its name below
/// "Settings/"; the names of the boxes in it are the values.
class TabControlMenuItem : public MenuRow {
public:
    using MenuRow::MenuRow;

    void Init(IMenuController& controller, IMenuBuilder& builder, Engine::Node* parent) override;
    void Update(IMenuController& controller, Engine::Node* parent) override;

protected:
    float Height() const override { return height_; }

private:
    float height_ = 0;
    Engine::Ref<TabControl> tabs_;
};

}  // namespace Corvane::Interface::Menu
