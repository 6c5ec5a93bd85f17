#pragma once

#include "engine/core/Ref.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Draws a stack of slices into a texture of its own, each time its camera has drawn.
class TomographyCamera : public Engine::Component {
    ENGINE_CLASS(TomographyCamera)
public:
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::Mesh> mesh;
    Engine::Ref<Engine::RenderTarget> renderTexture;
    bool isReady = false;  // The texture holds a picture.

    void OnStart() override;
    void OnPreCull(Engine::Camera&) override;
    void OnPostRender(Engine::Camera&) override;
};

}  // namespace Corvane::Sky
