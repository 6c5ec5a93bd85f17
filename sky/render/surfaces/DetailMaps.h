#pragma once

#include "resources/loader/LodResourceLoaderObject.h"

namespace Corvane::Sky {

/// The two detail maps of plain stars, in the size for a level of detail.
LodResourceLoaderObject::TextureParams StarDetailMaps(int lod);

/// Moves them against each other.
void DriftDetailMaps(Engine::Material& material, float speed);

}  // namespace Corvane::Sky
