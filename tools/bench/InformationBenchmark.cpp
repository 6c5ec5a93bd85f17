/*
 * Measures the information panel in the running main scene, and its texts and pictures without
 * that scene. The first three functions each build a MainScene, select an object through
 * SkyCore::selection and then time the panel or whole frames. The last two need only temporary
 * folders and a runtime. Every function owns its scene or runtime, which is gone before the next
 * one starts.
 */
#include <fmt/format.h>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/screens/info/InfoView.h"
#include "app/screens/infographics/InfographicsProvider.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "tools/bench/MainScene.h"
#include "ui/texts/Localization.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;

namespace {

void MeasurePreparation() {
    MainScene scene;
    auto* panel = scene.screen->panelManager->GetPanel<InfoView>(true);
    fmt::print("preparing the panel\n");
    for (const char* name : {"Sun", "Earth", "Voyager 2"}) {
        Sky::SkyObject* object = Sky::Objects::Instance().SkyObjectByAnyName(name);
        SkyCore::selection->SetSelectedObject(object);
        // The object is selected before the timing, so only Prepare counts. The mean is in
        // microseconds: 2500 is printed as 2.50 ms.
        const double time =
            Benchmark::MicrosecondsPerCall([&](int) { panel->Prepare(true, true); });
        fmt::print("{:>16}{:>10.2f} ms\n", name, time / 1000);
    }
}

void MeasureFrames() {
    constexpr int Frames = 200, Opening = 30;
    MainScene scene;
    SkyCore::selection->SetSelectedObject(Sky::Objects::earth());
    scene.Step(600);
    fmt::print("\na frame without pictures\n");
    fmt::print("{:>16}{:>10.0f} µs\n", "panel closed", scene.PerFrame(Frames));
    scene.screen->OpenInfo();
    // The 30 frames follow OpenInfo directly and cover the first 0.6 seconds of the opening. A
    // Step in between would use up part of the movement. Another 50 frames pass before the open
    // panel is timed.
    fmt::print("{:>16}{:>10.0f} µs\n", "on its way", scene.PerFrame(Opening));
    scene.Step(50);
    fmt::print("{:>16}{:>10.0f} µs\n", "open", scene.PerFrame(Frames));
}

/// Drawn, with the names of the layers.
void MeasureInterior() {
    constexpr int Frames = 20;
    MainScene scene(Engine::DisplayMode::Offscreen);
    SkyCore::selection->SetSelectedObject(Sky::Objects::earth());
    scene.Wait(12);
    scene.screen->OpenInfo();
    auto* panel = scene.screen->panelManager->GetPanel<InfoView>(true);
    scene.Wait(2);
    // The slider is closed and given two seconds, or 100 frames, so that its movement is in
    // neither of the two figures.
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
        // Outside the timing, which covers reading the texts and not the switch of language.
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
            // The answer comes through the callback, while the loop below keeps the runtime
            // stepping. The lambda writes to locals by reference, so the function must not leave
            // before isThere is set. A null result also ends the wait and gives a count of 0.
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
