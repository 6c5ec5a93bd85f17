#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Kelvara2 {

/// Makes presses of a directional pad out of swipes, for screens that a remote control drives. The
/// main screen may hand its gestures to another control instead.
class MouseToDPadControl : public Interface::Control {
    ENGINE_CLASS(MouseToDPadControl)
public:
    /// Gets the gestures as if it were touched itself; null: swipes become presses.
    Engine::Ref<Interface::Control> actionRetranslator;

    void OnStart() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    /// Only devices whose touch pad has no buttons: corners and middle of the lower edge are Back,
    /// Play and Menu.
    void OnClick(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMoveRight(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMove2(const Interface::Fingers& pos, const Interface::Fingers& deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;

private:
    /// How far a finger has to go for one press, in pixels.
    Engine::Vector2 Threshold() const;
    /// Presses as often as the way since the last press is worth, and answers whether it did.
    bool Press(Engine::Vector2 threshold, bool onlyOnce);

    Engine::Vector2 screenSize_;
    Engine::Vector2 currentMoveDelta_;  // since the last press
    bool dpadMoved_ = false;            // during this touch
};

}  // namespace Corvane::Kelvara2
