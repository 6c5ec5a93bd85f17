/*
 * Draws a body as a sprite whose size is given in pixels, not in units of the scene. Scale and
 * colour are written every frame; with noPixelScale on, the scale is written again for each camera
 * just before it renders. The renderer is used unchecked and must be there.
 */
#include "sky/render/surfaces/SpriteSurface.h"

#include "engine/render/Camera.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "sky/model/SolarObject.h"

ENGINE_REGISTER(Corvane::Sky::SpriteSurface, "Corvane.Sky.SpriteSurface")

namespace Corvane::Sky {

void SpriteSurface::Describe(Engine::ClassBuilder<SpriteSurface>&) {}

// Returned by reference, so callers switch it by assigning; it is shared by all sprites and starts
// as false.
bool& SpriteSurface::noPixelScale() {
    static auto& on = Engine::Application::PerRun<bool>(false);
    return on;
}

void SpriteSurface::OnFrame() {
    BaseSurface::OnFrame();
    UpdateMaterial();
}

void SpriteSurface::UpdateMaterial() {
    const auto material = meshRenderer->OwnMaterial();
    SolarObject& object = *solarObject();
    // A share of the screen's height: 20 pixels on a screen 1000 high give 0.02.
    material->SetFloat(
        "_Scale", object.MinAllowablePixelSize() / static_cast<float>(Engine::Screen::Height()));
    Engine::Color color = mainColor;
    color.a *= opacity * object.ExternalAlpha();
    material->SetColor("_Color", color);
}

void SpriteSurface::OnWillRender(Engine::Camera& camera) {
    if (!noPixelScale())
        return;
    // The camera's own height counts here, since its target may differ from the screen in size.
    const float height =
        Utils::NotRoundedPixelScale(Utils::BigScale) * static_cast<float>(camera.PixelHeight());
    meshRenderer->OwnMaterial()->SetFloat("_Scale",
                                          solarObject()->MinAllowablePixelSize() / height);
}

void SpriteSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    // There is no offset within the body's ten numbers: order 3 gives 2030.
    meshRenderer->OwnMaterial()->SetRenderQueue(10 * info.order + 2000);
}

void SpriteSurface::OnEnable() {
    if (baseBody) {
        sorted_ = baseBody->eventTransparentSort.Add(
            [this](const BaseBody::TransparentOrderInfo& info) { OnTransparentSorted(info); });
    }
}

void SpriteSurface::OnDisable() {
    sorted_.Reset();
}

}  // namespace Corvane::Sky
