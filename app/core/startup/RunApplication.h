#pragma once

#include "app/core/startup/ExpansionFileAccess.h"
#include "app/core/startup/LoadingCamera.h"
#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"

/// A loading driver for a scene without the service initializer: it does the start-up work itself.
/// Its splash fades when two steps are done: the archive with large content is there, and the main
/// screen has been set up. A scene holds either this driver or the other one.
class RunApplication : public Engine::Component {
    ENGINE_CLASS(RunApplication)
public:
    /// The main screen reports that it is ready. Does nothing without a loader.
    static void Step();
    static bool IsActive();
    /// Makes the splash wait for more steps.
    void AddStepsCount(int count) { stepsCount_ += count; }

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void MakeSplash();
    Engine::Routine Run();
    Engine::Routine LoadMainScene();
    void FadeOut();

    int stepsCount_ = 2;
    int currentStep_ = 0;
    Corvane::Initializer::ExpansionFileAccess access_;
    Engine::Ref<Corvane::Kelvara2::LoadingScreen::LoadingCamera> loadingCam_;
    float splashAlpha_ = 1;
    bool alphaLaunch_ = false;
    bool cameraDontClear_ = false;  // the splash's camera goes on clearing the picture
    bool loading_ = false;
};
