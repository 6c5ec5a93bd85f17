/*
 * Fits the splash's camera to the screen and lays the control out again each frame, so a turned or
 * resized screen is followed.
 */
#include "app/core/startup/LoadingCamera.h"

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2::LoadingScreen {

ENGINE_REGISTER(Corvane::Kelvara2::LoadingScreen::LoadingCamera, "LoadingCamera")

void LoadingCamera::Describe(Engine::ClassBuilder<LoadingCamera>& c) {
    c.Field("logo", &LoadingCamera::logo)
        .Field("background", &LoadingCamera::background)
        .Field("loadingCamera", &LoadingCamera::loadingCamera);
}

void LoadingCamera::OnCreate() {
    Control::OnCreate();
    // A camera set in the template wins; otherwise the one on this node is used.
    if (!loadingCamera)
        loadingCamera = GetNode()->Get<Engine::Camera>();
}

void LoadingCamera::OnFrame() {
    if (loadingCamera) {
        // Whole-number division: a height of 1081 gives 540.
        loadingCamera->SetOrthographicSize(float(Engine::Screen::Height() / 2));
        loadingCamera->GetNode()->SetPosition({});
    }
    Layout(nullptr);
}

}  // namespace Corvane::Kelvara2::LoadingScreen
