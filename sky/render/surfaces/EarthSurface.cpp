/*
 * Feeds the globe's shared material from two sides: UpdateMaterial writes the phase of the clouds
 * and passes the Moon on for the eclipse, while the night colour follows the coming draws through
 * a subscription held from OnEnable to OnDisable.
 */
#include "sky/render/surfaces/EarthSurface.h"

#include "engine/runtime/Time.h"
#include "sky/model/Objects.h"
#include "sky/model/VisualState.h"
#include "sky/render/surfaces/FlowPhase.h"

ENGINE_REGISTER(Corvane::Sky::EarthSurface, "Corvane.Sky.EarthSurface")

namespace Corvane::Sky {

void EarthSurface::Describe(Engine::ClassBuilder<EarthSurface>& c) {
    c.Field("cloudsSpeed", &EarthSurface::cloudsSpeed);
}

void EarthSurface::Init(BaseBody* body) {
    NewSolidSurface::Init(body);
    RegenerateShadowLut();
}

void EarthSurface::UpdateMaterial() {
    NewSolidSurface::UpdateMaterial();
    // SupportHiEarth may be unset, so it is tested before the call; without a yes the phase isn't
    // written.
    const auto& hiEarth = VisualState::Current().SupportHiEarth;
    if (auto* material = SharedMaterial(); material && hiEarth && hiEarth())
        material->SetVector("_AnimPhase", FlowPhase(Engine::Time::SinceSceneLoad(), cloudsSpeed));
    UpdateEclipse(Objects::moon());
}

void EarthSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    // Between sizes 0.1 and 0.45 t goes from 0 to 1, and c is full after an eighth of that. At
    // 0.275 t is 0.5 and c is 1, which gives {4, 2, 1, 0.5}.
    const float t = Engine::Math::InverseLerp(0.1f, 0.45f, info.verticalScreenSize);
    const float c = Engine::Math::Clamp01(8 * t);
    if (auto* material = SharedMaterial())
        material->SetVector("_NightColor", {4 * c, 2 * c, c, t});
}

void EarthSurface::OnEnable() {
    NewSolidSurface::OnEnable();
    if (baseBody) {
        willRender_ = baseBody->eventMainSurfaceWillRender.Add(
            [this](const BaseBody::WillRenderInfo& seen) { OnMainSurfaceWillRender(seen); });
    }
}

void EarthSurface::OnDisable() {
    NewSolidSurface::OnDisable();
    willRender_.Reset();
}

}  // namespace Corvane::Sky
