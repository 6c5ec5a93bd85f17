/*
 * Starts the main scene in a temporary folder and steps it frame by frame, for benchmarks to
 * measure. The constructor fixes the options, loads the scene, breaks off the first flight and
 * lets twelve seconds pass, which is 600 frames at the default 0.02. After that, Step and Wait
 * move time on, and PerFrame asks for each of its frames to be shown and times it.
 */
#pragma once

#include "app/core/scene/SkyCore.h"
#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/assets/Scenes.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

/// The main scene of the whole program, at rest.
class MainScene {
public:
    explicit MainScene(Engine::DisplayMode display = Engine::DisplayMode::None,
                       double frameTime = 0.02)
        : frameTime_(frameTime), runtime_(Fixed(display)) {
        Localization::Install();
        Engine::SeenFrames::SkipOthers();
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
    /// Without drawing.
    void Wait(double seconds) { Step(int(seconds / frameTime_)); }
    /// Microseconds of a frame that is drawn.
    double PerFrame(int frames) {
        double time = 0;
        for (int i = 0; i < frames; ++i) {
            Engine::SeenFrames::Show();
            time += Benchmark::Milliseconds([&] { Step(1); });
        }
        // Turns milliseconds into microseconds: 200 frames that take 900 ms together give 4500.
        // Needs at least one frame.
        return 1000 * time / frames;
    }

    Engine::Ref<InterfaceScript> screen;

private:
    Engine::Options Fixed(Engine::DisplayMode display) const {
        Engine::Application::SetFolders(
            {.data = folder_ / "data", .cache = folder_ / "cache", .config = folder_ / "config"});
        Engine::Options options;
        options.display = display;
        options.frameTime = frameTime_;
        options.offline = true;
        options.size = {1280, 720};
        return options;
    }

    // The order of these members counts: Fixed reads the folder and the frame time while runtime_
    // is being initialised.
    const TemporaryFolder folder_;
    double frameTime_;
    Engine::Runtime runtime_;
};

}  // namespace Corvane::Kelvara2
