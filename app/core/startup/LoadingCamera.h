#pragma once

#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2::LoadingScreen {

/// A splash that comes out of one template, camera and all.
class LoadingCamera : public Interface::Control {
    ENGINE_CLASS(LoadingCamera)
public:
    Engine::Ref<Interface::Sprite> logo, background;
    Engine::Ref<Engine::Camera> loadingCamera;

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Corvane::Kelvara2::LoadingScreen
