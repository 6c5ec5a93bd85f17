#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"
#include "resources/loader/TemplateResourceLoaderObject.h"

namespace Corvane::Sky {

class SkyObject;

/// Draws the sleigh that flies round the observer: it spurts when it is selected, and its bells
/// take the place of the music.
class SantaSceneObject : public Engine::Component {
    ENGINE_CLASS(SantaSceneObject)
public:
    Engine::Ref<TemplateResourceLoaderObject> templateLoader;

    Engine::Color lastColor{0, 0, 0, 0}, lastParticleColor{0, 0, 0, 0};
    Engine::Ref<Engine::Node> santaModelSceneObject;
    Engine::Ref<Engine::MeshRenderer> santaModelRenderer;
    Engine::Ref<Engine::ParticleSystem> leftParticleSystem, rightParticleSystem;
    SkyObject* lastSelectedObject = nullptr;
    Engine::Ref<Engine::AudioSource> audioSource;
    MathLib::AnimatedFloat fade;  // of the music
    float lastVolume = 1;         // of the music, before the bells
    float baseEmissionRate = 0;

    void LoadingComplete(int lod);

    void OnCreate() override;
    void OnFrame() override;

private:
    void UpdateSanta();
    void UpdateColors(bool isSelected);
    void UpdateSound(bool isSelected, bool isNew);

    bool isMusicAway_ = false;
};

}  // namespace Corvane::Sky
