/*
 * Declares a control that overrides the gesture, wheel and focus operations of `Control` and keeps
 * a reference to another control. `HitTest` stays that of the base class, so the rectangle from
 * its own layout decides whether a finger meets it. `IsScrollable` and the two respond queries
 * keep their base answer, false, while `TakesWheel`, `ScrollMousePriority` and `ClickLimit` are
 * answered here.
 */
#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// Is hit with its own rectangle and hands the gesture to a control elsewhere in the tree.
class BridgeControl : public Control {
    ENGINE_CLASS(BridgeControl)

public:
    Engine::Ref<Control> destination;

    void OnStart() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;
    void OnClick(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMoveRight(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMove2(const Fingers& pos, const Fingers& deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnSlide2(const Fingers& pos, const Fingers& speed) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override;
    void OnLoseFocus() override;
    bool ScrollMousePriority() const override;
    float ClickLimit() const override;
};

}  // namespace Corvane::Interface
