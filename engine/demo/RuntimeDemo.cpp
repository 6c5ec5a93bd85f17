#include "engine/demo/RuntimeDemo.h"

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Scenes.h"
#include "engine/assets/TextAsset.h"
#include "engine/assets/UrlLoad.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/MainThread.h"
#include "engine/demo/DemoTrace.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Script.h"

namespace Engine {

ENGINE_REGISTER(RuntimeDemo, "Engine.RuntimeDemo")

void RuntimeDemo::Describe(ClassBuilder<RuntimeDemo>& c) {
    c.Field("_visitor", &RuntimeDemo::visitor_).Field("_addition", &RuntimeDemo::addition_);
    c.Field("_pauseSign", &RuntimeDemo::pauseSign_).Field("_endSign", &RuntimeDemo::endSign_);
}

void RuntimeDemo::OnStart() {
    StartRoutine(Lead());
}

Routine RuntimeDemo::Lead() {
    // The actors of the scene speak of their first two frames.
    co_await NextFrame();
    co_await NextFrame();
    co_await ShowWaits();
    co_await ShowCopies();
    co_await ShowSceneLoad();
    co_await ShowBundle();

    const int runs = Preferences::GetInt("RuntimeDemo.Runs") + 1;
    Preferences::SetInt("RuntimeDemo.Runs", runs);
    PrintTrace(fmt::format("Preference: this is run {}", runs));

    co_await ShowPermission();
    co_await ShowPause();
    endSign_->SetActive(true);
    if (!Script::Current())
        Application::Quit();
}

Routine RuntimeDemo::ShowWaits() {
    PrintTrace("Routine: waits for the next frame");
    co_await NextFrame();
    PrintTrace("Routine: waits for 0.1 seconds");
    co_await Seconds(0.1f);
    PrintTrace("Routine: waits for the end of the frame");
    co_await EndOfFrame();
    PrintTrace("Routine: waits until a later call was made");
    bool called = false;
    CallLater(0.1f, [&called] { called = true; });
    co_await Until([&called] { return called; });
    PrintTrace("Routine: ends, and the one that waited for it goes on");
}

Routine RuntimeDemo::ShowCopies() {
    PrintTrace("Copies: one from a template file, one of the living node");
    const Ref<Node> visitor = Instantiate(visitor_, GetNode());
    const Ref<Node> twin = Instantiate(visitor.Get(), GetNode());
    co_await NextFrame();
    PrintTrace("Copies: both are destroyed");
    Destroy(visitor.Get());
    DestroyNow(twin.Get());
    co_await NextFrame();
    PrintTrace(visitor || twin ? "Copies: still there" : "Copies: their handles read null");
}

Routine RuntimeDemo::ShowSceneLoad() {
    Scenes::SceneLoad load = Scenes::LoadAdditive(addition_);
    co_await Until([&load] { return load.Progress() >= 0.9f || load.IsDone(); });
    co_await NextFrame();
    PrintTrace(fmt::format("Scene: held back at {}", load.Progress()));
    load.AllowActivation();
    co_await Until([&load] { return load.IsDone(); });
    co_await NextFrame();
    PrintTrace("Scene: is unloaded");
    Scenes::Unload(addition_);
}

Routine RuntimeDemo::ShowBundle() {
    const std::filesystem::path file = Application::TemporaryCachePath() / "demo.bundle";
    Files::WriteAtomically(file, AssetBundle::Pack(Application::DataPath() / "resources/Demo"));
    const UrlLoad load = UrlLoad::Open("file://" + file.string());
    co_await load;
    const Ref<AssetBundle> bundle = load.Bundle();
    const Ref<TextAsset> greeting = co_await bundle->LoadAssetAsync<TextAsset>("Greeting");
    PrintTrace("Bundle: " + greeting->Text());
}

Routine RuntimeDemo::ShowPermission() {
    const AsyncSource<std::string> answer;
    Bridge::Current().Permissions().Request(
        {"android.permission.RECORD_AUDIO"}, 1, [answer](int, int result) {
            const char* thread = MainThread::IsCurrent() ? "the main" : "another";
            answer.Finish(fmt::format("result {} from {} thread", result, thread));
        });
    PrintTrace("Permission: " + co_await answer.Operation());
}

Routine RuntimeDemo::ShowPause() {
    resumed_ = false;
    pauseSign_->SetActive(true);
    if (!Script::Current()) {
        Runtime::Current()->SetPaused(true);
        Runtime::Current()->SetPaused(false);
    }
    co_await Until([this] { return resumed_; });
    pauseSign_->SetActive(false);
}

}  // namespace Engine
