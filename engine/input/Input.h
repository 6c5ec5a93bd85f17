#pragma once

#include <string_view>

#include "engine/input/Key.h"
#include "engine/math/Vector2.h"

namespace Engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

/// A finger on the screen.
struct Touch {
    int Id = 0;
    Vector2 Position;       // Pixels from the lower left.
    Vector2 DeltaPosition;  // Since the last frame.
    float DeltaTime = 0;
    TouchPhase Phase = TouchPhase::Began;
    float Pressure = 1;
    float MaxPressure = 1;
};

/// What fingers, mouse, keys and gamepads do in this frame; it doesn't change until the next one.
///
/// A mouse behaves like a finger: its left button is the first one. Dragging with Ctrl is a pinch
/// of two fingers. A press that was over before the frame began still shows for one frame.
namespace Input {

int TouchCount();
const Touch& GetTouch(int i);
/// No device here reports it.
bool PressureSupported();

/// The first finger's, or that of the mouse. Pixels from the lower left.
Vector2 PointerPosition();
/// 0: held while there is a finger, also in its last frame. 1: the mouse's right button.
bool Button(int number);

/// Notches by which the wheel was turned in this frame, away from the person positive; touchpads
/// give parts of them. Page Up and Page Down turn it, too. None while a finger or a button is down.
float Wheel();

/// Any but the arrow keys, which push the axes.
bool AnyKey();
bool AnyKeyDown();
/// Went down, or came up, in this frame.
bool KeyDown(Key key);
bool KeyUp(Key key);
bool KeyHeld(Key key);

/// "Horizontal" or "Vertical": stick and directional pad of the gamepads, −1…1, 0 near the middle;
/// arrow keys push more gently.
float RawAxis(std::string_view name);

}  // namespace Input

}  // namespace Engine
