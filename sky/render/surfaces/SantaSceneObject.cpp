/*
 * Loads the sleigh's model and then, frame by frame, copies position, rotation and scale from the
 * Santa object of the sky model onto the node. Nothing is drawn or sounded until LoadingComplete
 * has found the sleigh, both particle systems and the renderer. Selection is polled: each update
 * compares the selected object with that of the update before, and a change to the sleigh starts
 * its boost and the bells. While the bells have the stage the music is faded to silence, and its
 * volume returns when the selection leaves.
 */
#include "sky/render/surfaces/SantaSceneObject.h"

#include <utility>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/Santa.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/VisualState.h"

ENGINE_REGISTER(Corvane::Sky::SantaSceneObject, "Corvane.Sky.SantaSceneObject")

namespace Corvane::Sky {

using Engine::Color;
using Engine::ParticleSystem;

namespace {

constexpr float BoostSeconds = 5.5f;
constexpr float BellVolume = 0.3f;
constexpr float FadeSeconds = 0.5f;

}  // namespace

void SantaSceneObject::Describe(Engine::ClassBuilder<SantaSceneObject>& c) {
    c.FrameOrder(-690).Field("templateLoader", &SantaSceneObject::templateLoader);
}

void SantaSceneObject::OnCreate() {
    GetNode()->SetName("Santa");
    audioSource = GetNode()->Get<Engine::AudioSource>();
    if (!templateLoader)
        return;
    // Set before loading starts, so that it is in place whenever the model arrives.
    templateLoader->LoadingComplete = [this](int lod) { LoadingComplete(lod); };
    templateLoader->LoadResources();
}

void SantaSceneObject::LoadingComplete(int) {
    Engine::Node* model = templateLoader->LodSceneObject();
    if (!model)
        return;
    Utils::SetLayerRecursively(model, GetNode()->Layer());
    Engine::Node* sleigh = model->Find("santa_mid");
    if (!sleigh)
        return;
    const auto system = [&](const char* name) {
        Engine::Node* child = sleigh->Find(name);
        return child ? child->Get<ParticleSystem>() : nullptr;
    };
    leftParticleSystem = system("Particle System Left");
    rightParticleSystem = system("Particle System Right");
    santaModelRenderer = sleigh->Get<Engine::MeshRenderer>();
    if (!leftParticleSystem || !rightParticleSystem || !santaModelRenderer)
        return;
    // Set after the checks, because UpdateSanta takes it as the sign that the particle systems and
    // the renderer can be used without asking.
    santaModelSceneObject = sleigh;
    santaModelRenderer->SharedMaterial()->SetVector("_LightDir", {0, 0, 1, 0});
    // The left trail's rate stands for both; the boost is reckoned from it.
    baseEmissionRate = leftParticleSystem->EmissionRate;
    UpdateSanta();
}

void SantaSceneObject::OnFrame() {
    UpdateSanta();
}

void SantaSceneObject::UpdateSanta() {
    Santa* santa = Objects::Instance().santa;
    if (!santa || !santaModelSceneObject)
        return;
    Engine::Node& node = *GetNode();
    node.SetLocalPosition(Engine::Vector3(santa->position));
    node.SetLocalRotation(santa->rotation());
    node.SetLocalScale(santa->scale());

    SkyObject* selectedObject = SkyCoreBase::SelectedObject();
    // True for one update after a change, as the last object is stored further down, when boost
    // and sound have used it.
    const bool isSelected = selectedObject == santa, isNew = selectedObject != lastSelectedObject;
    UpdateColors(isSelected);
    // A boost that is still running is left alone, so selecting the sleigh again doesn't lengthen
    // it.
    if (isSelected && isNew && santa->boostTime <= 1e-6f)
        santa->boostTime = BoostSeconds;
    UpdateSound(isSelected, isNew);
    lastSelectedObject = selectedObject;

    if (santa->boost() > 0) {
        // With a base rate of 20, a boost of 1 gives (0.5 + 1) * 20 = 30 particles a second.
        const float rate = (santa->boost() * 0.5f + 1) * baseEmissionRate;
        for (const auto& system : {leftParticleSystem, rightParticleSystem}) {
            system->MaxParticles = int(rate);
            system->EmissionRate = rate;
        }
    }
}

void SantaSceneObject::UpdateColors(bool isSelected) {
    const float infoFade = InfoState::Current().infoFade;
    const auto& colorOf = VisualState::Current().GetColorByKey;
    Color color = colorOf ? colorOf("FilterColor", "") : Color::White;
    // A selected sleigh stays opaque while the information view fades the rest.
    color.a = isSelected ? 1 : infoFade;
    if (color != lastColor) {
        lastColor = color;
        santaModelRenderer->SharedMaterial()->SetColor("_Color", color);
    }
    // The trails fade even when the sleigh is selected. Unselected, they fade twice in alpha: a
    // fade of 0.5 gives half the colour but 0.5 * 0.5 = 0.25 alpha.
    const Color particles{color.r * infoFade, color.g * infoFade, color.b * infoFade,
                          color.a * infoFade};
    if (particles != lastParticleColor) {
        lastParticleColor = particles;
        leftParticleSystem->StartColor = rightParticleSystem->StartColor = particles;
    }
}

void SantaSceneObject::UpdateSound(bool isSelected, bool isNew) {
    // Moved on before the check for a source, and before a new selection can replace the fade.
    if (fade.Processing())
        Audio::SetVolume(fade.Update(Engine::Time::Delta()));
    if (!audioSource)
        return;
    // Without a function to ask, sounds count as on.
    if (isSelected && isNew && (!Audio::IsSoundsOn || Audio::IsSoundsOn())) {
        audioSource->SetVolume(BellVolume);
        audioSource->Play();
        // Has to be read before the fade begins, else a lowered volume would be restored later.
        lastVolume = Audio::Volume();
        isMusicAway_ = true;
        fade.StartAnimation(0, lastVolume, MathLib::Curve::NonLinear, FadeSeconds);
    } else if (!isSelected && std::exchange(isMusicAway_, false)) {
        audioSource->Stop();  // If the bells haven't ended by themselves.
        // Replaces a fade to silence that may still be running; its next step would pull the
        // restored volume down again.
        fade.StartAnimation(lastVolume, lastVolume, MathLib::Curve::NonLinear, 0);
        Audio::SetVolume(lastVolume);
    }
}

}  // namespace Corvane::Sky
