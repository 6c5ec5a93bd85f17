/*
 * Gives a model of prominences its own material, writes the colour to it each frame and sizes the
 * emitters below its node. The emitters are gathered once, at creation; a scale that was set
 * earlier is kept and applied then.
 */
#include "sky/render/effects/ProManager.h"

#include "engine/scene/Node.h"
#include "sky/render/effects/ProEmmiter.h"
#include "sky/render/effects/ProItem.h"

ENGINE_REGISTER(Corvane::Sky::ProManager, "Corvane.Sky.ProManager")

namespace Corvane::Sky {

void ProManager::Describe(Engine::ClassBuilder<ProManager>& c) {
    c.Field("color", &ProManager::color)
        .Field("material", &ProManager::material)
        .Field("textureWidth", &ProManager::textureWidth)
        .Field("curveVisibility", &ProManager::curveVisibility)
        .Field("alphaOverLifetime", &ProManager::alphaOverLifetime);
}

void ProManager::OnCreate() {
    if (material)
        material = Engine::Make<Engine::Material>(*material);
    texture =
        Engine::Make<Engine::Texture2D>(textureWidth, 1, Engine::TextureFormat::RGBA32, false);
    texture->SetFilter(Engine::FilterMode::Point);
    for (ProEmmiter* emitter : GetNode()->GetAllInChildren<ProEmmiter>(false))
        emmiters.emplace_back(emitter);
    // A scale set before this point met an empty list of emitters, so it is applied now.
    if (itemsScale_)
        SetItemsScale(*itemsScale_);
}

void ProManager::OnFrame() {
    if (material)
        material->SetColor("_Color", color);
}

void ProManager::SetItemsScale(float scale) {
    itemsScale_ = scale;
    for (const auto& emitter : emmiters) {
        if (emitter)
            emitter->GetNode()->SetLocalScale(Engine::Vector3::One * scale);
    }
}

void ProManager::UpdateItemProgress(const ProItem& item) const {
    // Takes currentLifeTime as the time left: 5 of 20 seconds give an age of 0.75. lifeTime must
    // not be 0.
    const float age = 1 - item.currentLifeTime / item.lifeTime;
    alphaOverLifetime.Evaluate(age);
    curveVisibility.Evaluate(age);
}

}  // namespace Corvane::Sky
