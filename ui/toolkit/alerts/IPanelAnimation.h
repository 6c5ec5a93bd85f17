#pragma once

#include "engine/math/Vector2.h"

namespace Corvane::Interface {

/// How an alert appears: a component on the alert's node.
class IPanelAnimation {
public:
    virtual ~IPanelAnimation() = default;

    /// Each time the box has another size, in points.
    virtual void Init(Engine::Vector2 alertBoxSize) = 0;
    /// 0 hidden, 1 shown.
    virtual void UpdateAnimationState(float newState) = 0;
    virtual bool IsInitComplete() const = 0;
};

}  // namespace Corvane::Interface
