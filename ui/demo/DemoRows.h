#pragma once

#include <vector>

#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// A scrolling column of the controls below its child "Rows", each as high as its design.
class DemoRows : public ListControl {
    ENGINE_CLASS(DemoRows)

public:
    int ItemCount(int section) override;
    Control* CreateItem(int section, int index) override;
    /// Rows stay, and with them what people have set.
    bool WillItemDestroy(Control* ctrl, int section, int index) override;
    float GetItemSpace(int section, int index) override;

    void OnCreate() override;

private:
    std::vector<Engine::Ref<Control>> rows_;
};

}  // namespace Corvane::Interface
