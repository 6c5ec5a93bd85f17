#pragma once

#include <cstdint>

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"

namespace Corvane::Sky::SkyRegions {

/// Gives the squares of a star field that surrounds its node a submesh for each region of the sky,
/// so that only what a camera sees has to be drawn. A mesh that has them is left alone. Returns how
/// far the nearest star is from the node.
float Split(Engine::Mesh& field);

/// One bit for each region that the camera sees, for a field round the node; the camera may stand
/// among the stars. `margin` is how far a star reaches, as a share of half the picture.
uint64_t SeenBy(const Engine::Camera& camera, const Engine::Node& node, float nearest,
                float margin);

/// Draws these regions with the material, and no others.
void Show(Engine::MeshRenderer& field, const Engine::Ref<Engine::Material>& material,
          uint64_t regions);

}  // namespace Corvane::Sky::SkyRegions
