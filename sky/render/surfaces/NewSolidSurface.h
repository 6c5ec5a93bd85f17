#pragma once

#include "engine/math/Gradient.h"
#include "engine/render/Texture2D.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

class SolarObject;

/// A globe whose light is coloured by a ramp, from the night side to where the Sun stands overhead.
/// As a body's main surface it tells the other layers which camera is about to draw and when its
/// maps are there. Shadows of other bodies can fall on it.
class NewSolidSurface : public SolidSurface {
    ENGINE_CLASS(NewSolidSurface)
public:
    // Of the haze at the edge of the disc
    float Power = 3;
    float Density = 10;
    Engine::Color RimColor = Engine::Color::White;

    Engine::Gradient lightingColor;
    /// From the axis of a shadow to the edge of its penumbra.
    Engine::Gradient shadowColor;
    Engine::Ref<Engine::Texture2D> shadowLut;
    Engine::Ref<Engine::Texture2D> lightingLut;
    BaseBody::WillRenderInfo info;

    void RegenerateLightingLut();
    void RegenerateShadowLut();

    /// Lets the shadow that one body throws in the light of another fall on the materials, or takes
    /// it away when the first one isn't nearer to the light than this body.
    void WriteShadows(SolarObject& shadowObject, SolarObject& lightObject,
                      Helper::Materials materials);
    static void DisableShadows(Helper::Materials materials);

    void Init(BaseBody* body) override;
    void UpdateMaterial() override;
    void LoadingComplete(int lod) override;
    void OnWillRender(Engine::Camera& camera) override;

protected:
    /// The shadow on the loaded material; none while bodies are drawn larger than they are.
    void UpdateEclipse(SolarObject* shadowObject);
};

}  // namespace Corvane::Sky
