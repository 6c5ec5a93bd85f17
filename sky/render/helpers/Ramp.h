#pragma once

#include <functional>

#include "engine/core/Ref.h"
#include "engine/math/Gradient.h"
#include "engine/render/Texture2D.h"

/// Colours over 0 to 1 as a texture of 1 × 64 pixels, for shaders.
namespace Corvane::Sky::Ramp {

constexpr int Steps = 64;

/// Row i holds the colour at i / 64. Makes the texture when it is missing or of another size.
void Bake(Engine::Ref<Engine::Texture2D>& ramp, const std::function<Engine::Color(float)>& colour);
void Bake(Engine::Ref<Engine::Texture2D>& ramp, const Engine::Gradient& gradient);

}  // namespace Corvane::Sky::Ramp
