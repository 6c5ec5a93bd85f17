#pragma once

#include <optional>
#include <string>

namespace Engine {

/// Keys of the keyboard. The numbers are SDL's key codes, so keys that have no name here exist too:
/// see `KeyNamed`.
enum class Key : int {
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,  // Also the back key of a device and the back button of a mouse.
    Space = 32,
    Delete = 127,
    // clang-format off
    A = 'a', B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    // clang-format on
    Home = 0x4000004A,
    PageUp = 0x4000004B,
    End = 0x4000004D,
    PageDown = 0x4000004E,
    Right = 0x4000004F,
    Left = 0x40000050,
    Down = 0x40000051,
    Up = 0x40000052,
    KeypadEnter = 0x40000058,
    Menu = 0x40000076,
    LeftControl = 0x400000E0,
    LeftShift = 0x400000E1,
    RightControl = 0x400000E4,
    RightShift = 0x400000E5,
};

/// "Escape", "A", "F5", "Left Ctrl"; none when no key has the name.
std::optional<Key> KeyNamed(const std::string& name);

}  // namespace Engine
