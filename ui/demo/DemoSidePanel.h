#pragma once

#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Interface {

/// A panel of the demonstration with a button that closes it. One whose anchor is neither left,
/// right nor both comes down from above.
class DemoSidePanel : public Panel {
    ENGINE_CLASS(DemoSidePanel)

public:
    void UpdateAppearanceProgress(float progress) override;

    void OnCreate() override;
};

}  // namespace Corvane::Interface
