/*
 * Carries a scene from the splash to the main screen. OnCreate prepares services and splash, Run
 * asks for the permissions, and OnFrame polls for the archive and then loads the main scene. Step
 * counts what is done; when the count is full, OnFrame fades the splash and destroys this driver's
 * node. The static methods find the driver through Running.
 */
#include "app/core/startup/RunApplication.h"

#include <fmt/format.h>

#include <filesystem>

#include "app/core/startup/SplashFade.h"
#include "app/core/state/States.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/assets/Template.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "services/online/LocalizationExperimentMapper.h"

ENGINE_REGISTER(RunApplication, "RunApplication")

using Corvane::Kelvara2::States;
using Corvane::Kelvara2::LoadingScreen::LoadingCamera;

namespace {

constexpr const char* SplashTemplate = "LoadingScreen/LoadingCamera";

// Set in Run and emptied at the end of FadeOut; between the two IsActive is true.
Engine::Ref<RunApplication>& Running() {
    static auto& instance = Engine::Application::PerRun<Engine::Ref<RunApplication>>();
    return instance;
}

/// A broken installation: what is there says what went wrong.
void LogMissingSplash() {
    using Engine::Log::Error;
    const std::filesystem::path data = Engine::Application::DataPath();
    Error(fmt::format("RunApplication: the template {} is missing", SplashTemplate));
    Error(data.string());
    Error(Engine::Application::PersistentDataPath().string());
    // With an error code, a folder that can't be opened gives an empty list and no exception.
    std::error_code noFolder;
    for (const auto& entry : std::filesystem::directory_iterator(data, noFolder))
        Error((entry.is_directory() ? "subdir : " : "file : ") + entry.path().string());
}

}  // namespace

void RunApplication::Describe(Engine::ClassBuilder<RunApplication>& c) {
    c.Field("cameraDontClear", &RunApplication::cameraDontClear_);
}

// With the usual two steps, the archive brings the count to 1 and the main screen to 2, which
// starts the fade. AddStepsCount must be called before that, since a higher total doesn't stop a
// fade that has begun.
void RunApplication::Step() {
    RunApplication* loader = Running().Get();
    if (loader && ++loader->currentStep_ == loader->stepsCount_)
        loader->alphaLaunch_ = true;
}

bool RunApplication::IsActive() {
    return bool(Running());
}

void RunApplication::OnCreate() {
    Engine::Culture::SetCurrent(Engine::Culture::Invariant());
    Paths::InitEngineApplicationPaths();
    Corvane::Dispatcher::Instance()->Ensure();
    Corvane::Service::LocalizationExperimentMapper::Install();
    MakeSplash();
    Engine::Bridge::Current().SocialSdk().Init(
        [] { Engine::Bridge::Current().SocialSdk().ActivateApp(); });
    // Only the two upright positions are ruled out; automatic rotation then chooses among the
    // rest.
    Engine::Screen::AllowedRotations() = {.portrait = false, .portraitUpsideDown = false};
    Engine::Screen::SetOrientation(Engine::ScreenOrientation::AutoRotation);
    States::Load();
}

void RunApplication::MakeSplash() {
    Engine::Node* splash =
        Engine::Instantiate(Engine::Resources::Load<Engine::Template>(SplashTemplate));
    if (!splash) {
        LogMissingSplash();
        // loadingCam_ stays null, and FadeOut allows for that: it still counts down and ends the
        // driver.
        return;
    }
    splash->SetName("LoadingCamera");
    loadingCam_ = splash->Get<LoadingCamera>();
}

void RunApplication::OnStart() {
    StartRoutine(Run());
}

Engine::Routine RunApplication::Run() {
    Engine::Log::Info("RunApplication Start");
    // A Step reported before this line finds no driver and isn't counted.
    Running() = this;
    Engine::Scenes::SetBackgroundPriority(Engine::Scenes::Priority::BelowNormal);
    Engine::Time::SetTargetFrameRate(10);
    co_await access_.Obtain();
}

void RunApplication::OnFrame() {
    // The flag lets the step and the load happen once, and ends the polling.
    if (!loading_ && access_.Update()) {
        loading_ = true;
        Step();
        StartRoutine(LoadMainScene());
    }
    if (alphaLaunch_)
        FadeOut();
}

Engine::Routine RunApplication::LoadMainScene() {
    // Lets the current frame finish before the load begins.
    co_await Engine::EndOfFrame();
    Engine::Scenes::LoadAdditive("Main").AllowActivation();
}

void RunApplication::FadeOut() {
    Corvane::Kelvara2::LoadingScreen::StepSplashFade(splashAlpha_);
    if (loadingCam_) {
        if (!cameraDontClear_ && loadingCam_->loadingCamera)
            loadingCam_->loadingCamera->SetClear(Engine::ClearMode::DepthOnly);
        for (const auto& picture : {loadingCam_->logo, loadingCam_->background})
            if (picture)
                picture->alpha = splashAlpha_;
    }
    if (splashAlpha_ > 0)
        return;
    if (loadingCam_)
        loadingCam_->GetNode()->SetActive(false);
    // Running is emptied first, so that Step and IsActive no longer find a driver that is going
    // away. Destroying the node destroys this object too, so no member may be used after it.
    Running() = nullptr;
    Engine::DestroyNow(GetNode());
}
