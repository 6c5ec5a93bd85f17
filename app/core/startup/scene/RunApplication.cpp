#include "app/core/startup/scene/RunApplication.h"

#include "app/core/startup/StartFailure.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"

namespace Corvane::Initializer::Scene {

ENGINE_REGISTER(Corvane::Initializer::Scene::RunApplication,
                "Corvane.Initializer.Scene.RunApplication")

void RunApplication::Describe(Engine::ClassBuilder<RunApplication>& c) {
    c.Field("sceneToLoad", &RunApplication::sceneToLoad_)
        .Field("minLoadingTime", &RunApplication::minLoadingTime_)
        .Field("loadingControlSceneObject", &RunApplication::loadingControlNode_);
}

void RunApplication::OnCreate() {
    Engine::Scenes::SetBackgroundPriority(Engine::Scenes::Priority::High);
    Engine::Time::SetTargetFrameRate(10);
    Init();
}

void RunApplication::OnFrame() {
    if (IsLoading() || !IsReady())
        return;
    SetIsLoading(true);
    const auto load = [this] { StartRoutine(LoadScene(SceneToLoad())); };
    if (ILoadingControl* control = LoadingControl())
        control->Show(load);
    else
        load();
}

Engine::Routine RunApplication::LoadScene(std::string sceneName) {
    const double start = Engine::Time::RealSinceStart();
    Engine::Scenes::SceneLoad load = Engine::Scenes::LoadAdditive(sceneName);
    while (!load.IsDone()) {
        UpdateProgress(load.Progress());
        co_await Engine::EndOfFrame();
        // There it stays until the scene may come to life.
        if (load.Progress() >= 0.9f)
            load.AllowActivation();
        co_await Engine::NextFrame();
    }
    if (!load.Error().empty()) {
        Kelvara2::LoadingScreen::ShowStartFailure(load.Error());
        co_return;
    }
    const auto remaining = float(MinLoadingTime() - (Engine::Time::RealSinceStart() - start));
    if (remaining > 0)
        co_await Engine::Seconds(remaining);
    PerformTransition();
}

void RunApplication::UpdateProgress(float progress) {
    if (loadingControl_)
        loadingControl_->UpdateProgress(progress);
}

void RunApplication::PerformTransition() {
    Engine::Scenes::SetBackgroundPriority(Engine::Scenes::Priority::Normal);
    Engine::Time::SetTargetFrameRate(60);
    if (loadingControl_)
        loadingControl_->Hide([this] { DestroyScene(); });
    else
        DestroyScene();
}

void RunApplication::DestroyScene() {
    loadingControl_ = nullptr;
    Engine::Destroy(loadingControlNode_.Get());
    Engine::Destroy(GetNode());
}

ILoadingControl* RunApplication::LoadingControl() {
    if (!loadingControl_ && loadingControlNode_)
        loadingControl_ = loadingControlNode_->Get<ILoadingControl>();
    if (!loadingControl_)
        Engine::Log::Error("No implementation of ILoadingControl");
    return loadingControl_.Get();
}

}  // namespace Corvane::Initializer::Scene
