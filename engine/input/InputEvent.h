#pragma once

#include <string>
#include <variant>

#include "engine/input/Key.h"
#include "engine/math/Vector2.h"

/// What devices and scripts report. Positions are pixels from the lower left of the screen.
namespace Engine::InputEvents {

struct Modifiers {
    bool shift = false;
    bool control = false;
};

struct PointerMoved {
    Vector2 position;
};
/// Button 0 is the left one, 1 the right one.
struct ButtonPressed {
    int button;
    Vector2 position;
    Modifiers modifiers;
    int clicks = 1;  // 2: the second of a double click.
};
struct ButtonReleased {
    int button;
    Vector2 position;
};
/// Notches of the mouse's wheel, away from the person positive.
struct WheelTurned {
    Vector2 position;
    float steps;
};

struct FingerPressed {
    int finger;
    Vector2 position;
};
struct FingerMoved {
    int finger;
    Vector2 position;
};
struct FingerReleased {
    int finger;
    Vector2 position;
};

struct KeyPressed {
    Key key;
    Modifiers modifiers;
    bool repeated = false;
};
struct KeyReleased {
    Key key;
};
/// Characters as the keyboard and its input method make them.
struct TextTyped {
    std::string text;
};
/// Characters that the input method is still working on.
struct TextComposed {
    std::string text;
};

/// −1…1, right and up positive.
struct StickMoved {
    int gamepad;
    Vector2 position;
};
struct PadPressed {
    int gamepad;
    Vector2 direction;
};
struct GamepadLost {
    int gamepad;
};

struct FocusLost {};

using Any = std::variant<PointerMoved, ButtonPressed, ButtonReleased, WheelTurned, FingerPressed,
                         FingerMoved, FingerReleased, KeyPressed, KeyReleased, TextTyped,
                         TextComposed, StickMoved, PadPressed, GamepadLost, FocusLost>;

}  // namespace Engine::InputEvents
