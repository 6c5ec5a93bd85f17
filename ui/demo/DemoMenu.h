#pragma once

#include "ui/toolkit/alerts/AlertManager.h"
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
    void GoBack();
    static bool Covers(const Panel& panel);

    Engine::Ref<PanelManager> panels_;
    Engine::Ref<AlertManager> alerts_;
    Engine::Ref<Control> page_;  // All of the start page
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface
