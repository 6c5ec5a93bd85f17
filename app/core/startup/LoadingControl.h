#pragma once

#include "app/core/startup/scene/ILoadingControl.h"
#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2::LoadingScreen {

/// The splash: a picture and a message, drawn by a camera of their own above all others.
class LoadingControl : public Interface::Control, public Initializer::Scene::ILoadingControl {
    ENGINE_CLASS(LoadingControl)
public:
    void Show(Completion completion) override { showCompletion_ = std::move(completion); }
    /// Fades out over what the main scene draws.
    void Hide(Completion completion) override;
    void UpdateProgress(float) override {}

    void OnFrame() override;
    void Layout(Control* parent) override;

private:
    static constexpr float FadeTime = 1;  // seconds

    void FadeOut();
    void HidePicture();

    Engine::Ref<Engine::Camera> loadingCamera_;
    Engine::Ref<Interface::SpriteText> message_;
    Completion showCompletion_, hideCompletion_;
    bool alphaLaunch_ = false;
    float splashAlpha_ = 1;
    float timeToFade_ = FadeTime;
};

}  // namespace Corvane::Kelvara2::LoadingScreen
