#pragma once

#include <functional>

#include "engine/core/Ref.h"
#include "engine/render/Texture2D.h"

namespace Corvane::Sky::HiRes {

/// A picture that a tile has loaded and that its descendants show, too, until they have their own.
struct TextureWithCounter {
    Engine::Ref<Engine::Texture2D> tex;  // None once freed
    int counter = 0;                     // How many tiles show it
    int level = -1;                      // Of the tile that loaded it
    std::function<void(const Engine::Ref<Engine::Texture2D>&)> freeDelegate;

    /// The last one frees the picture.
    void RemoveReference() {
        if (--counter > 0 || !tex)
            return;
        if (freeDelegate)
            freeDelegate(tex);
        tex = nullptr;
    }
};

}  // namespace Corvane::Sky::HiRes
