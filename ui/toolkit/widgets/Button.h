#pragma once

#include "engine/core/Event.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// What can be pressed. Shows one of two looks, the children "normal" and "pressed", and tells what
/// fingers do. Takes them only while `mouseControl` is set.
class Button : public Control {
    ENGINE_CLASS(Button)

public:
    Engine::Event<Button&> OnButtonClick;
    Engine::Event<Button&> OnButtonDown;
    Engine::Event<Button&> OnButtonUp;
    /// With the pressure and the greatest possible one.
    Engine::Event<Button&, float, float> OnButton3DTouch;

    /// The two looks; found by name when not set.
    Engine::Ref<Engine::Node> normal;
    Engine::Ref<Engine::Node> pressed;

    /// It takes the finger, so that nothing behind it does, and answers nothing.
    bool isIdle = false;

    /// Shows one of the looks. No event.
    void SetPressed(bool pressedState);
    /// Other looks for this button; null: none.
    void SetButtonStates(Engine::Node* extNormal, Engine::Node* extPressed);

    void OnCreate() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void On3DTouch(Engine::Vector2 pos, float pressure, float maxPressure) override;
    void OnClick(Engine::Vector2 pos) override;
    bool AnswersClick(Engine::Vector2) const override { return !isIdle; }
    void OnLoseFocus() override;

protected:
    Engine::Ref<Control> normalControl_;
    Engine::Ref<Control> pressedControl_;
};

}  // namespace Corvane::Interface
