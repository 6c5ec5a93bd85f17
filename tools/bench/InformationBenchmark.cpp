#include <fmt/format.h>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/screens/info/InfoView.h"
#include "app/screens/info_content/InfographicsProvider.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/menu_search_text/Localization.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

namespace {

/// The main scene at rest.
class Scene {
public:
    /// Drawn frames take long: let each be a long step.
    explicit Scene(Engine::DisplayMode display = Engine::DisplayMode::None, double frameTime = 0.02)
        : frameTime_(frameTime), runtime_(Fixed(display)) {
        Localization::Install();
        Engine::Scenes::Load("Main");
        Step(1);
        SkyCore::BreakInitialFlight();
        Wait(12);
        screen = Engine::Node::FindFirst<InterfaceScript>();
    }
    void Step(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }
    void Wait(double seconds) { Step(int(seconds / frameTime_)); }
    /// Microseconds.
    double PerFrame(int frames) {
        return 1000 * Benchmark::Milliseconds([&] { Step(frames); }) / frames;
    }

    Engine::Ref<InterfaceScript> screen;

private:
    Engine::Options Fixed(Engine::DisplayMode display) const {
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        Engine::Options options;
        options.display = display;
        options.frameTime = frameTime_;
        options.offline = true;
        options.size = {1280, 720};
        return options;
    }

    const TemporaryFolder folder_;
    double frameTime_;
    Engine::Runtime runtime_;
};

void MeasurePreparation() {
    Scene scene;
    auto* panel = scene.screen->panelManager->GetPanel<InfoView>(true);
    fmt::print("preparing the panel\n");
    for (const char* name : {"Sun", "Earth", "Voyager 2"}) {
        Sky::SkyObject* object = Sky::Objects::Instance().SkyObjectByAnyName(name);
        SkyCore::selection->SetSelectedObject(object);
        const double time =
            Benchmark::MicrosecondsPerCall([&](int) { panel->Prepare(true, true); });
        fmt::print("{:>16}{:>10.2f} ms\n", name, time / 1000);
    }
}

void MeasureFrames() {
    constexpr int Frames = 200, Opening = 30;
    Scene scene;
    SkyCore::selection->SetSelectedObject(Sky::Objects::earth());
    scene.Step(600);
    fmt::print("\na frame without pictures\n");
    fmt::print("{:>16}{:>10.0f} µs\n", "panel closed", scene.PerFrame(Frames));
    scene.screen->OpenInfo();
    fmt::print("{:>16}{:>10.0f} µs\n", "on its way", scene.PerFrame(Opening));
    scene.Step(50);
    fmt::print("{:>16}{:>10.0f} µs\n", "open", scene.PerFrame(Frames));
}

/// Drawn, with the names of the layers.
void MeasureInterior() {
    constexpr int Frames = 20;
    Scene scene(Engine::DisplayMode::Offscreen, 0.2);
    SkyCore::selection->SetSelectedObject(Sky::Objects::earth());
    scene.Wait(12);
    scene.screen->OpenInfo();
    auto* panel = scene.screen->panelManager->GetPanel<InfoView>(true);
    scene.Wait(2);
    panel->CloseSlider(false);
    scene.Wait(2);
    const double closed = scene.PerFrame(Frames);
    panel->OnButtonClick("MenuInterior");
    scene.Wait(6);
    const double opened = scene.PerFrame(Frames);
    fmt::print(
        "\na frame with the Earth on the screen\n{:>16}{:>10.1f} ms\n{:>16}{:>10.1f} ms, {:.2f} "
        "times as long\n",
        "closed", closed / 1000, "opened", opened / 1000, opened / closed);
}

void MeasureTexts() {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    const Engine::Runtime runtime{Engine::Options()};
    fmt::print("\nreading all texts about objects\n");
    for (const std::string& language : Localization::SupportedLanguages()) {
        Localization::SetActiveLanguage(language);
        const double time = Benchmark::Milliseconds([] { Localization::GetTranslations("info"); });
        fmt::print("{:>16}{:>10.1f} ms\n", language, time);
    }
}

/// From the question until the textures are there.
void MeasurePictures() {
    const TemporaryFolder folder;
    Engine::Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    Engine::Runtime runtime{Engine::Options()};
    Dispatcher::Instance()->Ensure();
    fmt::print("\nsix pictures of a planet\n");
    for (const float scale : {1.f, 3.f}) {
        size_t count = 0;
        const double time = Benchmark::Milliseconds([&] {
            bool isThere = false;
            InfographicsProvider::GetImagesAsync(
                "Mars", {"RADIUS", "GRAVITY", "TEMPERATURE", "ORBIT", "DAY", "AXIAL_TILT"}, scale,
                [&](const auto& pictures) {
                    isThere = true;
                    count = pictures ? pictures->size() : 0;
                });
            while (!isThere)
                runtime.Step();
        });
        fmt::print("{:>9} at {:>3}x{:>10.1f} ms\n", count, scale, time);
    }
}

const Benchmark::Group Group("information", "the information panel and its texts", [] {
    MeasurePreparation();
    MeasureFrames();
    MeasureInterior();
    MeasureTexts();
    MeasurePictures();
});

}  // namespace
