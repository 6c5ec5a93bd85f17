/*
 * Remembers which shape the pointer has and passes changes on to SDL. The state is kept even
 * without a visible window, so Shown always answers with the last shape asked for.
 */
#include "engine/input/Pointer.h"

#include <SDL_mouse.h>

#include "engine/render/Window.h"
#include "engine/runtime/Application.h"

namespace Engine::Pointer {

namespace {

struct State {
    SDL_Cursor* hand = nullptr;  // The system frees it with the window.
    Shape shown = Shape::Arrow;
};

State& Current() {
    static auto& state = Application::PerRun<State>();
    return state;
}

}  // namespace

Shape Shown() {
    return Current().shown;
}

void Show(Shape shape) {
    State& state = Current();
    if (state.shown == shape)
        return;
    state.shown = shape;
    if (!Window::Current() || !Window::Current()->Visible())
        return;
    if (!state.hand)
        state.hand = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_HAND);
    // If SDL couldn't make the hand, the default cursor stays.
    SDL_SetCursor(shape == Shape::Hand && state.hand ? state.hand : SDL_GetDefaultCursor());
}

}  // namespace Engine::Pointer
