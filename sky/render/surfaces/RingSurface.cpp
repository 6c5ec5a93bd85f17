/*
 * Draws a planet's rings through the loading and material path of SolidSurface, with a shadow
 * strip that is turned and stretched afresh at each material update. Show and Hide merely start an
 * animation of the opacity; UpdateMaterial moves it on, so a fade advances just as often as the
 * material is updated. The node stays active during a fade-out and is switched off from the
 * animation's end.
 */
#include "sky/render/surfaces/RingSurface.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "sky/model/SolarObject.h"

ENGINE_REGISTER(Corvane::Sky::RingSurface, "Corvane.Sky.RingSurface")

namespace Corvane::Sky {

using Engine::Quaternion;
using Engine::Vector3;

void RingSurface::Describe(Engine::ClassBuilder<RingSurface>& c) {
    c.Field("animationTime", &RingSurface::animationTime);
}

void RingSurface::Init(BaseBody* body) {
    SolidSurface::Init(body);
    // From 1 to 1 in no time: the rings start at full opacity, without a fade.
    anim.StartAnimation(1, 1, MathLib::Curve::NonLinear, 0);
}

void RingSurface::ConfigureLoader() {
    LodResourceLoaderObject& resources = *lodLoader();
    resources.NeededLOD = [this] { return baseBody->LODNumber(); };
    resources.MaterialLoaded = [this](int lod) { LoadingComplete(lod); };
    const std::string tag = solarObject()->tag();
    // Both paths are appended to what is there, so a second call would add the tag twice.
    resources.texturesPath += "/" + tag;
    resources.meshPath += "/" + tag + "Rings";
    resources.materialTextureNameParams = [](int) {
        auto shadow = std::make_shared<LodMaterialTextureLoadParams>();
        shadow->Name = "PlanetRings/Shadow";
        return LodResourceLoaderObject::TextureParams{{"Shadow", std::move(shadow)}};
    };
}

void RingSurface::UpdateMaterial() {
    SolidSurface::UpdateMaterial();
    Engine::Material* material = SharedMaterial();
    if (!material)
        return;
    PlaceShadow(*material);
    if (anim.Processing()) {
        Engine::Color color = material->MainColor();
        color.a *= anim.Update(Engine::Time::Delta());
        material->SetMainColor(color);
    }
}

void RingSurface::PlaceShadow(Engine::Material& material) {
    IBodyProvider& body = *baseBody->bodyObject;
    // The light is measured in the body's frame, so the turn left by the previous call has to go
    // first.
    GetNode()->SetRotation(static_cast<Quaternion>(body.Rotation()));
    const Vector3 light =
        GetNode()->InverseTransformPoint(static_cast<Vector3>(body.LightPosition()));
    const float height = std::abs(light.y);
    // With the light over the pole there is no shadow on the ring; its length stays a number.
    const float along = std::max(std::hypot(light.x, light.z), height * 1e-3f);
    // Light along +z gives 0 + 180 = 180 degrees, light along +x gives 90 + 180 = 270.
    const float turn = std::atan2(light.x, light.z) * Engine::Math::RadToDeg + 180;
    GetNode()->SetLocalRotation(Quaternion::Euler(0, turn, 0));
    // A height of 0.2 over a length of 1 gives 0.3; light in the ring's plane gives 0, raised to
    // 0.1.
    material.SetTextureScale("_ShadowTex", {1, std::max(0.1f, height / along * 1.5f)});
    // The frame in which the shader wants it has just changed.
    UpdateLightDir(body.LightDirection());
}

void RingSurface::Show() {
    const bool isThere = GetNode()->ActiveSelf() && !anim.Processing();
    OnShowDone();
    if (isThere)
        return;
    GetNode()->SetActive(true);
    // A fade-out may still be running, and its end would switch off the node that is being shown.
    anim.OnFinish = nullptr;
    anim.StartAnimation(1, anim.Current(), MathLib::Curve::NonLinear, animationTime);
    UpdateTransformation();
}

void RingSurface::Hide() {
    // Without a material nothing would move the animation on.
    if ((!GetNode()->ActiveSelf() && !anim.Processing()) || !IsReady()) {
        SolidSurface::Hide();
        return;
    }
    OnShowDone();
    anim.OnFinish = [this] { GetNode()->SetActive(false); };
    // Starting from the current share lets a half-finished fade-in turn back without a jump.
    anim.StartAnimation(0, anim.Current(), MathLib::Curve::NonLinear, animationTime);
}

}  // namespace Corvane::Sky
