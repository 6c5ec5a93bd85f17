#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Keeps what lies in it from getting too wide on large screens.
class DemoColumn : public Control {
    ENGINE_CLASS(DemoColumn)

public:
    void OnLayout() override;

private:
    float widest_ = 560;  // Points
    float border_ = 0;    // Added to those of the children
};

}  // namespace Corvane::Interface
