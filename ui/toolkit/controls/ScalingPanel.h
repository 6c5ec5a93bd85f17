#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Lays its children out in `InitialSize` and stretches the node to the space it got. Fingers meet
/// the children where they would be without the stretching.
class ScalingPanel : public Control {
    ENGINE_CLASS(ScalingPanel)

public:
    Engine::Vector2 Size(bool inPoints) const override;
    void OnLayout() override;
};

}  // namespace Corvane::Interface
