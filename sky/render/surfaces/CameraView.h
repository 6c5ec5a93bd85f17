#pragma once

#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

// What layers make of the camera that is about to draw.

namespace Corvane::Sky {

/// The layers of a star that is tiny on the screen are drawn larger, all by the same factor, so
/// that it never covers less than 0.015 of half the screen's height.
void UpdateFakeDistance(BaseSurface& layer, const BaseBody::WillRenderInfo& info,
                        Engine::Material* material);

/// Large glows are drawn in fewer pixels. For small ones that wouldn't pay.
void UpdateCoarseness(Engine::MeshRenderer& glow, const BaseBody::WillRenderInfo& info);

/// How the camera sees a main surface.
void FillRenderInfo(BaseBody::WillRenderInfo& info, const Engine::Camera& camera,
                    const Engine::Node& surface);

}  // namespace Corvane::Sky
