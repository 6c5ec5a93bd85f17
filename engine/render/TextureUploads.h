#pragma once

#include <functional>

#include "engine/render/Texture2D.h"

/// Brings textures that were loaded in the background to the card, a part of them in each frame:
/// one large picture at once would hold the frame up. With a fixed frame time all goes at once.
namespace Engine::TextureUploads {

/// `done` runs once the whole texture is there, in step 1 of a frame; inside this call when there
/// is nothing to wait for. Main thread.
void Add(Ref<Texture2D> texture, std::function<void()> done);

}  // namespace Engine::TextureUploads
