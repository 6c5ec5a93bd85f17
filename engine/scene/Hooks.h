#pragma once

#include <cstdint>
#include <type_traits>

namespace Engine {

class Camera;
class Component;
class RenderTarget;

/// Hooks that are called each frame or by the camera: only classes that override one are asked.
enum class Hook : std::uint16_t {
    Start = 1 << 0,
    Frame = 1 << 1,
    LateFrame = 1 << 2,
    Gui = 1 << 3,
    PreCull = 1 << 4,
    WillRender = 1 << 5,
    PreRender = 1 << 6,
    PostRender = 1 << 7,
    RenderImage = 1 << 8,
};

/// A set of `Hook`s.
using HookSet = std::uint16_t;

/// The hooks that T or one of its bases overrides, found at compile time.
template <class T>
constexpr HookSet HooksOf() {
    HookSet hooks = 0;
    // `&T::OnFrame` has the type of the class that declares the hook last. An override that can't
    // be named from here (private, or one of several overloads) is an override all the same.
#define ENGINE_HOOK(NAME, ...)                                                         \
    if constexpr (requires { &T::On##NAME; }) {                                        \
        if (!std::is_same_v<decltype(&T::On##NAME), void (Component::*)(__VA_ARGS__)>) \
            hooks |= HookSet(Hook::NAME);                                              \
    } else {                                                                           \
        hooks |= HookSet(Hook::NAME);                                                  \
    }
    ENGINE_HOOK(Start)
    ENGINE_HOOK(Frame)
    ENGINE_HOOK(LateFrame)
    ENGINE_HOOK(Gui)
    ENGINE_HOOK(PreCull, Camera&)
    ENGINE_HOOK(WillRender, Camera&)
    ENGINE_HOOK(PreRender, Camera&)
    ENGINE_HOOK(PostRender, Camera&)
    ENGINE_HOOK(RenderImage, RenderTarget*, RenderTarget*)
#undef ENGINE_HOOK
    return hooks;
}

}  // namespace Engine
