#pragma once

#include "engine/runtime/Screen.h"

namespace Engine::Android {

/// Whether the program has the whole screen for itself.
class Fullscreen {
public:
    virtual ~Fullscreen() = default;

    virtual void SetFullscreen(bool fullscreen) { Screen::SetFullscreen(fullscreen); }
};

}  // namespace Engine::Android
