#pragma once

#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// A list on its side: pictures of planets and moons.
class DemoStrip : public ListControl {
    ENGINE_CLASS(DemoStrip)

public:
    DemoStrip() { Dimension = 0; }

    int ItemCount(int section) override;
    Control* CreateItem(int section, int index) override;
    float GetItemSpace(int section, int index) override;
};

}  // namespace Corvane::Interface
