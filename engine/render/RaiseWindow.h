#pragma once

struct SDL_Window;

namespace Engine {

/// In front of all others, with the keyboard, also out of the minimised state.
void RaiseWindow(SDL_Window* window);

}  // namespace Engine
