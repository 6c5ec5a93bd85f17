/*
 * Ties the Key enum to SDL, whose own table supplies the names of keys.
 */
#include "engine/input/Key.h"

#include <SDL_keyboard.h>

namespace Engine {

// Key.h spells the numbers out and needs no SDL header; a wrong one among these samples stops the
// build.
static_assert(static_cast<int>(Key::Menu) == SDLK_MENU && static_cast<int>(Key::Up) == SDLK_UP &&
              static_cast<int>(Key::RightShift) == SDLK_RSHIFT &&
              static_cast<int>(Key::Home) == SDLK_HOME &&
              static_cast<int>(Key::PageUp) == SDLK_PAGEUP &&
              static_cast<int>(Key::PageDown) == SDLK_PAGEDOWN &&
              static_cast<int>(Key::Z) == SDLK_z);

std::optional<Key> KeyNamed(const std::string& name) {
    const SDL_Keycode code = SDL_GetKeyFromName(name.c_str());
    return code == SDLK_UNKNOWN ? std::nullopt : std::optional(static_cast<Key>(code));
}

}  // namespace Engine
