#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"
#include "ui/toolkit/alerts/IPanelAnimation.h"

namespace Corvane::Interface {

/// The alert on the same node fades in and out.
class AlertFade : public Engine::Component, public IPanelAnimation {
    ENGINE_CLASS(AlertFade)

public:
    void Init(Engine::Vector2 /*alertBoxSize*/) override {}
    void UpdateAnimationState(float newState) override;
    bool IsInitComplete() const override { return true; }
};

}  // namespace Corvane::Interface
