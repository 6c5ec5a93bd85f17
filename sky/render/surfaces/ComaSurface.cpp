/*
 * Shows a haze whose strength follows the comet's distance from the Sun. UpdateMaterial takes the
 * density, switches the renderer by it and multiplies it with the fades into one opacity. The
 * callbacks around a render only choose the coarseness and the place in the queue.
 */
#include "sky/render/surfaces/ComaSurface.h"

#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/render/surfaces/CameraView.h"

ENGINE_REGISTER(Corvane::Sky::ComaSurface, "Corvane.Sky.ComaSurface")

namespace Corvane::Sky {

void ComaSurface::Describe(Engine::ClassBuilder<ComaSurface>&) {}

float ComaSurface::Density(double distance) {
    // Dense from 1 AU on; beyond 2.5 AU water ice hardly evaporates.
    constexpr double AU = SolarObject::MaxCometTailDistance;
    // At 1.75 AU the share is 0.5 and the density 0.25. Without the clamp the square would rise
    // again beyond 2.5 AU.
    const auto share = Engine::Math::Clamp01(float((2.5 - distance / AU) / 1.5));
    return share * share;
}

void ComaSurface::UpdateMaterial() {
    IBodyProvider& body = *baseBody->bodyObject;
    const auto material = meshRenderer->OwnMaterial();
    // Outside the sky it would cover what stands beside the comet.
    const float density =
        body.IsInScene() ? Density((body.Position() - Objects::sun()->position).magnitude()) : 0;
    // StepFade below runs even while the renderer is off, so a fade goes on meanwhile.
    meshRenderer->SetEnabled(density > 0);
    // Turned into the node's own space, so that the node's rotation is accounted for.
    const Engine::Vector3 light =
        GetNode()->InverseTransformDirection(static_cast<Engine::Vector3>(body.LightDirection()));
    material->SetVector("_LightDir", {light.x, light.y, light.z, 0});
    material->SetFloat("_Opacity", density * StepFade() * opacity * solarObject()->ExternalAlpha());
}

void ComaSurface::UpdateFadeColor(const Engine::Color& color) {
    meshRenderer->OwnMaterial()->SetColor("_FadeColor", color);
}

void ComaSurface::OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) {
    UpdateCoarseness(*meshRenderer, info);
}

void ComaSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // Before the nucleus, which covers it
    meshRenderer->OwnMaterial()->SetRenderQueue(10 * info.order + 2000);
}

}  // namespace Corvane::Sky
