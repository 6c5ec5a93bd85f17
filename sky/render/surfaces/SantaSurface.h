#pragma once

#include "engine/core/Classes.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Keeps the two trails of the sleigh as large as its model. Idle on other models.
class SantaSurface : public Engine::Component {
    ENGINE_CLASS(SantaSurface)
public:
    Engine::Ref<Engine::Node> santaModelSceneObject;
    Engine::Ref<Engine::MeshRenderer> santaModelRenderer;
    Engine::Ref<Engine::ParticleSystem> leftParticleSystem, rightParticleSystem;
    /// Cleared by views that show the model without trails.
    bool particlesEnabled = true;

    /// Finds the model below the node; false while there is none.
    bool Init();
    void UpdateParticlesEnabling();

    void OnStart() override;
    void OnFrame() override;

private:
    void SetParticles(float speed, float size);
};

}  // namespace Corvane::Sky
