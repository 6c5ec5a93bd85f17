#include "engine/input/Input.h"

#include "engine/core/Errors.h"
#include "engine/input/InputState.h"

namespace Engine::Input {

namespace {

const InputState& State() {
    return InputState::Current();
}

}  // namespace

int TouchCount() {
    return static_cast<int>(State().Touches().size());
}

const Touch& GetTouch(int i) {
    if (i < 0 || i >= TouchCount())
        throw IndexError(fmt::format("Input: no touch {} of {}", i, TouchCount()));
    return State().Touches()[i];
}

bool PressureSupported() {
    return false;
}

Vector2 PointerPosition() {
    return State().PointerPosition();
}

bool Button(int number) {
    return State().Button(number);
}

float Wheel() {
    return State().Wheel();
}

bool AnyKey() {
    return State().AnyKey();
}

bool AnyKeyDown() {
    return State().AnyKeyDown();
}

bool KeyDown(Key key) {
    return State().KeyDown(key);
}

bool KeyUp(Key key) {
    return State().KeyUp(key);
}

bool KeyHeld(Key key) {
    return State().KeyHeld(key);
}

float RawAxis(std::string_view name) {
    const Vector2 axes = State().Axes();
    if (name == "Horizontal")
        return axes.x;
    if (name == "Vertical")
        return axes.y;
    throw ArgumentError(fmt::format("Input: no axis \"{}\"", name));
}

}  // namespace Engine::Input
