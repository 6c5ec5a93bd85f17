#pragma once

#include "engine/render/RenderTarget.h"

/// Draws elsewhere for a while: each `Set` is followed by a `Reset`, which goes back to the target
/// before it. Main thread.
namespace ActiveRenderTexture {

/// Null is the screen.
void Set(Engine::RenderTarget* newTexture);
void Reset();

}  // namespace ActiveRenderTexture
