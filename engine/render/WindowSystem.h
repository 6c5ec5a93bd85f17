#pragma once

struct SDL_Window;

namespace Engine {

// What has to be said to the window system itself.

/// What a larger window gains is black until it is drawn, not white.
void BlackenWindow(SDL_Window* window);
/// In front of all others, with the keyboard, also out of the minimised state.
void RaiseWindow(SDL_Window* window);

}  // namespace Engine
