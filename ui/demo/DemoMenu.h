#pragma once

#include "ui/toolkit/controls/PanelManager.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// The start page: a list of the other pages. It fades away while one of them comes.
class DemoMenu : public ListControl {
    ENGINE_CLASS(DemoMenu)

public:
    int ItemCount(int section) override;
    Control* CreateItem(int section, int index) override;
    float GetItemSpace(int section, int index) override;

    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<PanelManager> panels_;
    Engine::Subscription back_;
};

}  // namespace Corvane::Interface
