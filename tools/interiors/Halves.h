#pragma once

#include "engine/render/Mesh.h"
#include "tools/interiors/Picture.h"

namespace Corvane::Interiors {

/// The two halves of an opened body, in the frame of its globe. Bearings run from +z towards +x:
/// the fixed half fills 310° to 130°, the turning one the rest. Turned by 100° it leaves a wedge
/// open in the middle of which −z looks.
///
/// Submesh 0 is the skin, 1 the cut face at 130°, 2 of the fixed half the ball in the middle. A cut
/// face that stays inside the other half doesn't exist. The second texture coordinates hold the
/// layer's glow.
Engine::Ref<Engine::Mesh> FixedHalf(const Catalog::Interior& interior);
Engine::Ref<Engine::Mesh> TurningHalf(const Catalog::Interior& interior);

}  // namespace Corvane::Interiors
