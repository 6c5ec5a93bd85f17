#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Rect.h"
#include "engine/render/Texture2D.h"

namespace Engine {

/// A rectangle of a texture, in pixels from the lower left. "Textures/Flares#ring" is the one that
/// Flares.sprites.json names "ring"; a plain texture path is a sprite of the whole picture.
class Sprite : public Asset {
public:
    Sprite(Ref<Texture2D> texture, const Engine::Rect& rect)
        : texture_(std::move(texture)), rect_(rect) {}

    const Ref<Texture2D>& Texture() const { return texture_; }
    const Engine::Rect& Rect() const { return rect_; }

private:
    Ref<Texture2D> texture_;
    Engine::Rect rect_;
};

}  // namespace Engine
