/*
 * Sets the orthographic size to half the screen's height in every frame, so that the scale also
 * holds after the screen has changed: 1080 rows give 540.
 */
#include "app/core/camera/HudCameraScript.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

namespace Corvane::Tessarin {

ENGINE_REGISTER(Corvane::Tessarin::HudCameraScript, "Corvane.Tessarin.HudCameraScript")

void HudCameraScript::Describe(Engine::ClassBuilder<HudCameraScript>&) {}

void HudCameraScript::OnCreate() {
    hudCamera_ = GetNode()->Get<Engine::Camera>();
}

void HudCameraScript::OnFrame() {
    if (hudCamera_)
        hudCamera_->SetOrthographicSize(float(Engine::Screen::Height()) * 0.5f);
}

}  // namespace Corvane::Tessarin
