#pragma once

#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace Corvane {

/// What a renderer needs.
struct MeshAndMaterial {
    Engine::Ref<Engine::Mesh> Mesh;
    Engine::Ref<Engine::Material> Material;
};

}  // namespace Corvane
