/*
 * Colours and drifts the Sun's two-texture material and lays a crown disc between the globe and
 * the viewer. UpdateTransformation chooses through FadeCrown whether the crown should show and
 * places it while it is visible. UpdateMaterial advances that fade and writes the resulting alpha,
 * so both must keep running for the crown to appear or vanish. The surface itself is loaded by the
 * base class.
 */
#include "sky/render/surfaces/SunSurface.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "resources/loader/LodResourceLoaderHelper.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/render/helpers/Helper.h"
#include "sky/render/surfaces/DetailMaps.h"

ENGINE_REGISTER(Corvane::Sky::SunSurface, "Corvane.Sky.SunSurface")

namespace Corvane::Sky {

using Engine::Quaternion;
using Engine::Vector3;

void SunSurface::Describe(Engine::ClassBuilder<SunSurface>& c) {
    c.Field("glowTransform", &SunSurface::glowTransform).Field("Speed", &SunSurface::Speed);
}

float& SunSurface::sunIntensity() {
    // One value serves all instances, and callers read and write it through the returned
    // reference.
    static auto& intensity = Engine::Application::PerRun<float>(0);
    return intensity;
}

void SunSurface::Init(BaseBody* body) {
    SolidSurface::Init(body);
    gradientTexture = Engine::Resources::Load<Engine::Texture>("Textures/Gradient");
}

void SunSurface::ConfigureLoader() {
    SolidSurface::ConfigureLoader();
    // The function itself is handed over, not its result, so the maps can be chosen for whichever
    // level is loaded.
    lodLoader()->materialTextureNameParams = StarDetailMaps;
}

void SunSurface::UpdateMaterial() {
    auto* material = SharedMaterial();
    if (!material || !baseBody)
        return;
    Helper::SetKeywords(material, keywordsOn, keywordsOff);
    material->SetTexture("_LightTex", gradientTexture);
    DriftDetailMaps(*material, Speed);

    Engine::Color color = mainColor;
    color.a *= opacity;
    // In the scene the Sun dims while another object is the selected one. An opacity of 0.5 and a
    // fade of 0.4 turn alpha 1 into 0.2.
    if (baseBody->bodyObject->IsInScene() && InfoState::Current().skyObject != solarObject())
        color.a *= infoFade();
    material->SetColor("_Color", color);
    if (!glowTransform)
        return;
    // This moves the fade on by one frame's time, so an extra call within a frame makes it run
    // faster. The crown's alpha is multiplied on top of the globe's.
    color.a *= crownVisibility.Update(Engine::Time::Delta());
    if (const auto crown = glowTransform->Get<Engine::MeshRenderer>()->OwnMaterial())
        crown->SetColor("_Color", color);
}

void SunSurface::FadeCrown() {
    constexpr float FadeTime = 0.5f;
    // An opened Sun has none: its glow would lie before the opening.
    const bool isOpened = baseBody->HasSurface("Interior");
    const float target = sunIntensity() <= 0.001f && !isOpened ? 1 : 0;
    // Only a change of target starts an animation; otherwise each frame would restart it. It
    // starts from the current value, so a fade that turns round halfway doesn't jump.
    if (crownVisibility.target != target) {
        crownVisibility.StartAnimation(target, crownVisibility.Current(), MathLib::Curve::NonLinear,
                                       FadeTime);
    }
}

void SunSurface::UpdateTransformation() {
    SolidSurface::UpdateTransformation();
    if (!glowTransform || !baseBody)
        return;
    FadeCrown();
    // A crown that can't be seen needs no place. FadeCrown comes first, because otherwise a hidden
    // crown would return here and never be called back.
    if (crownVisibility.Current() <= 0)
        return;
    IBodyProvider& body = *baseBody->bodyObject;
    const float radius = static_cast<float>(body.SurfaceRadius());
    // What is shown for itself is lit from where it is seen.
    const auto viewer = static_cast<Vector3>(body.IsInScene() ? SkyCoreBase::Viewer()->Position()
                                                              : body.LightPosition());
    const Vector3 place = GetNode()->Position();
    PlaceObjectBeforeCamera(0.925f * radius, 0.4f * radius, viewer,
                            Vector3::Distance(viewer, place), place, *glowTransform);
}

void SunSurface::PlaceObjectBeforeCamera(float radius, float shift, const Vector3& cameraPosition,
                                         float cameraDistance, const Vector3& basePosition,
                                         Engine::Node& node) {
    if (cameraDistance <= 0)
        return;
    // The plane of the circle in which the camera's view touches the sphere, and its radius.
    const float plane = radius * radius / cameraDistance;
    // With radius 3 and distance 5 the plane lies 1.8 from the centre and the circle's radius is
    // 2.4. A shift of 1 brings the disc nearer to the camera, so it shrinks by 2.2 / 3.2 to 1.65,
    // and the scale is 1.65 / 3 = 0.55.
    const float circle = std::sqrt(radius * radius - plane * plane);
    const float scale =
        (cameraDistance - plane - shift) * circle / (cameraDistance - plane) / radius;
    // From inside the sphere, or right on it, there is no such circle: the root is of a negative
    // number or 0 is divided by 0. The node then keeps its last placement.
    if (std::isnan(scale)) {
        Engine::Log::Error("PlaceObjectBeforeCamera error (" + node.Name() + ")");
        return;
    }
    const Vector3 offset = (cameraPosition - basePosition).Normalized() * (plane + shift);
    node.SetLocalScale(Vector3::One * scale);
    node.SetPosition(basePosition + offset);
    // The quarter turn is applied first, so a disc that lies flat in its own XZ plane stands
    // across the line of sight.
    node.SetRotation(Quaternion::LookRotation(-offset) * Quaternion::AngleAxis(90, Vector3::Right));
}

void SunSurface::OnWillRender(Engine::Camera& camera) {
    auto* material = SharedMaterial();
    if (!material || !baseBody)
        return;
    const float share =
        baseBody->bodyObject->PixelSize() / static_cast<float>(camera.PixelHeight());
    // Set for each camera before it renders, as the share depends on that camera's height. Half
    // the height gives 3.5.
    material->SetFloat("_AAFactor", Engine::Math::Lerp(1, 6, share));
}

void SunSurface::OnEnable() {
    SolidSurface::OnEnable();
    UpdateMaterial();
}

}  // namespace Corvane::Sky
