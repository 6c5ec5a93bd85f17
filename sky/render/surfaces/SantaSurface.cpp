/*
 * Looks below its node for the sleigh's model and, once it is there, sets the speed and size of
 * both particle trails in each frame. The search is repeated every frame until it succeeds, so the
 * model may be loaded later than this component starts.
 */
#include "sky/render/surfaces/SantaSurface.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"

ENGINE_REGISTER(Corvane::Sky::SantaSurface, "Corvane.Sky.SantaSurface")

namespace Corvane::Sky {

using Engine::ParticleSystem;

void SantaSurface::Describe(Engine::ClassBuilder<SantaSurface>& c) {
    c.Field("particlesEnabled", &SantaSurface::particlesEnabled);
}

// The model is stored last and only with both trails found, so a true result means that they can
// be used. The renderer may be null.
bool SantaSurface::Init() {
    if (santaModelSceneObject)
        return true;
    Engine::Node* model = Utils::FindChildRecursively(GetNode(), "santa_mid");
    if (!model)
        return false;
    const auto system = [&](const char* name) {
        Engine::Node* child = model->Find(name);
        return child ? child->Get<ParticleSystem>() : nullptr;
    };
    leftParticleSystem = system("Particle System Left");
    rightParticleSystem = system("Particle System Right");
    santaModelRenderer = model->Get<Engine::MeshRenderer>();
    if (leftParticleSystem && rightParticleSystem)
        santaModelSceneObject = model;
    return bool(santaModelSceneObject);
}

void SantaSurface::SetParticles(float speed, float size) {
    for (const auto& system : {leftParticleSystem, rightParticleSystem}) {
        system->StartSpeed = speed;
        system->StartSize = size;
    }
}

void SantaSurface::OnStart() {
    // Practically invisible until the first frame gives the trails their real size.
    if (Init())
        SetParticles(0, 1e-10f);
}

void SantaSurface::OnFrame() {
    if (!Init())
        return;
    // Follows the scale in the world, parents included: 0.5 gives a size of 0.05.
    SetParticles(0.02f, santaModelSceneObject->LossyScale().x * 0.1f);
    UpdateParticlesEnabling();
}

void SantaSurface::UpdateParticlesEnabling() {
    Engine::Node *left = leftParticleSystem->GetNode(), *right = rightParticleSystem->GetNode();
    // Both are compared, so one trail switched from elsewhere is also brought back into line.
    if (left->ActiveSelf() == particlesEnabled && right->ActiveSelf() == particlesEnabled)
        return;
    left->SetActive(particlesEnabled);
    right->SetActive(particlesEnabled);
}

}  // namespace Corvane::Sky
