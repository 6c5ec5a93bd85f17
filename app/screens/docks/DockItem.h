#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Kelvara2 {

/// What a `Dock` shows in one of its places. The dock sets size and place, and says how to draw it.
class DockItem : public Interface::Control {
    ENGINE_CLASS(DockItem)

public:
    /// 1 at the selection, 0 for the dimmest.
    float selected = 0;
    /// Factor of brightness.
    float lightColorComponent = 1;
};

}  // namespace Corvane::Kelvara2
