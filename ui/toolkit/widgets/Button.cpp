/*
 * Shows one of two looks while a finger is down or up and passes touches on as events. `OnCreate`
 * has to run first, because it finds the looks and their controls, which `SetPressed` then
 * switches in opposite directions.
 */
#include "ui/toolkit/widgets/Button.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::Button, "Corvane.Interface.Button")
void Button::Describe(Engine::ClassBuilder<Button>& c) {
    c.Field("normal", &Button::normal).Field("pressed", &Button::pressed);
}

void Button::OnCreate() {
    Control::OnCreate();
    // A node that is already set wins over the child of that name.
    if (!normal)
        normal = GetNode()->Find("normal");
    if (!pressed)
        pressed = GetNode()->Find("pressed");
    normalControl_ = GetComponent(normal.Get());
    pressedControl_ = GetComponent(pressed.Get());
    SetPressed(false);
}

void Button::SetPressed(bool pressedState) {
    const auto show = [](const Engine::Ref<Control>& control, const Engine::Ref<Engine::Node>& node,
                         bool active) {
        // Control and node are tested one by one, as either may be missing.
        if (control)
            control->SetActive(active);
        if (node)
            node->SetActive(active);
    };
    show(normalControl_, normal, !pressedState);
    show(pressedControl_, pressed, pressedState);
}

void Button::SetButtonStates(Engine::Node* extNormal, Engine::Node* extPressed) {
    normal = extNormal;
    pressed = extPressed;
    if (extNormal)
        normalControl_ = GetComponent(extNormal);
    if (extPressed)
        pressedControl_ = GetComponent(extPressed);
    SetPressed(false);
}

void Button::OnBegin(Engine::Vector2) {
    if (isIdle)
        return;
    // The look changes before the event, so a listener that sets another one has the last word.
    SetPressed(true);
    OnButtonDown.Raise(*this);
}

void Button::OnEnd() {
    SetPressed(false);
    OnButtonUp.Raise(*this);
}

void Button::On3DTouch(Engine::Vector2, float pressure, float maxPressure) {
    // A pressure of exactly 1 is still dropped.
    if (pressure > 1)
        OnButton3DTouch.Raise(*this, pressure, maxPressure);
}

void Button::OnClick(Engine::Vector2) {
    if (!isIdle)
        OnButtonClick.Raise(*this);
}

void Button::OnLoseFocus() {
    // Only the look goes back; no `OnButtonUp` is raised here.
    SetPressed(false);
}

}  // namespace Corvane::Interface
