#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "sky/render/hires/Obj.h"
#include "sky/render/hires/ObjTextureManager.h"
#include "sky/render/hires/ObjTileManager.h"

namespace Corvane::Sky::HiRes {

/// A sphere of tiles: the ground, or clouds a little above it.
class Obj6Layer : public Engine::Component {
    ENGINE_CLASS(Obj6Layer)
public:
    std::array<Obj*, 6> objArray{};  // by the faces' numbers
    std::string shaderString;
    std::vector<std::string> texType;  // names of textures in materials, and of folders
    std::unique_ptr<ObjTileManager> tileManager;
    std::unique_ptr<ObjTextureManager> textureManager;

    void Init();
    /// About the pole, in degrees.
    void SetAngleRot(float degrees);
    /// Each whole face has its pictures.
    bool IsLayerReady() const;

    void OnDestroy() override;
};

}  // namespace Corvane::Sky::HiRes
