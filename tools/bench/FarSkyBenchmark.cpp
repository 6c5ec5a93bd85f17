/*
 * Measures what constellations and deep-sky objects add to the main scene: at its start, in
 * frames, in a star graph and in memory. Scene loads the whole app off screen and moves the view
 * to an object; MeasureFrames then gives the cost of a frame. Run builds three scenes one after
 * the other and hands the last to the measurements. Their order matters, as each leaves its
 * selection and switches to the next and the visit to all objects fills memory.
 */
#include <fmt/format.h>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Constellation.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/Objects.h"
#include "sky/render/stars/StarGraph.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "tools/bench/SkylightParts.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Benchmark::Milliseconds;
using Sky::Objects;

namespace {

class Scene {
public:
    explicit Scene(bool withFarSky) {
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        start_ = Milliseconds([&] {
            Engine::Scenes::Load("Main");
            // Switched off after loading but before the first step, so the timed start still
            // includes loading these nodes but not their first frame.
            if (!withFarSky)
                Engine::Node::FindGlobal("Sky/FarSky")->SetActive(false);
            runtime_.Step();
        });
        // Ends the opening flight outside the timed part, so that it neither counts as start nor
        // moves the view during later measurements.
        SkyCore::BreakInitialFlight();
    }

    double StartTime() const { return start_; }

    /// Jumps there, and waits until everything has loaded and faded in.
    void Visit(Sky::SkyObject& object, int frames) {
        SkyCore::skyViewer->cameraManager->NoAnimation = true;
        SkyCore::selection->SetSelectedObject(&object);
        for (int i = 0; i < frames; ++i)
            runtime_.Step();
    }
    // The tag must belong to a known object, since the result is dereferenced. 150 frames of 0.02
    // are 3 seconds of the scene's time.
    void Visit(const char* tag) { Visit(*Objects::Instance().SkyObjectByTag(tag), 150); }

    FrameCost Cost() { return MeasureFrames(runtime_); }

    void Step(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }

private:
    static Engine::Options OffScreen() {
        Engine::Options options;
        options.display = Engine::DisplayMode::Offscreen;
        options.size = {1280, 720};
        options.frameTime = 0.02;
        options.offline = options.silent = true;
        return options;
    }

    // Declared before the runtime, so the folder outlasts it. `start_` comes last and is filled in
    // the constructor's body.
    const TemporaryFolder folder_;
    Engine::Runtime runtime_{OffScreen()};
    double start_ = 0;
};

void Print(const std::string& what, const FrameCost& cost) {
    fmt::print("{:<44}{:>12.2f}{:>10.2f}{:>14.1f}\n", what, cost.processor, cost.card,
               cost.allocations);
    // Shows each row at once, even when the output goes to a pipe or a file, as the next one takes
    // a while.
    std::fflush(stdout);
}

// Tells the listeners about the mode together with the selected object. The cast gives null when
// that object has no information to show, or when nothing is selected.
void ShowInfo(const char* mode) {
    SceneLinks::Current().InfoModeChanged.Raise(
        mode, dynamic_cast<Sky::IInfoObject*>(SkyCore::selection->SelectedObject()));
}

/// Both in turns, so that a busy machine treats them alike.
void MeasureFigures(Scene& scene) {
    constexpr int Rounds = 5;
    scene.Visit("Ori");
    FrameCost best[2];
    // Even rounds have the figures off, odd ones on, and the cheapest round of each kind is kept.
    // The first two wait 200 frames for things to load and fade, later ones 60, and are stored
    // without comparison, as `best` holds no measurement yet. The last round, i = 9, leaves the
    // figures switched on for what follows.
    for (int i = 0; i < 2 * Rounds; ++i) {
        States::isStarsSelectable = i % 2 != 0;
        scene.Step(i < 2 ? 200 : 60);
        const FrameCost cost = scene.Cost();
        FrameCost& least = best[i % 2];
        if (i < 2 || cost.processor < least.processor)
            least = cost;
    }
    Print("the sky at Orion, switched off", best[0]);
    Print("the same with figures, lights and names", best[1]);
}

void MeasureDeepSky(Scene& scene) {
    // M42 comes last because it stays selected, and ShowInfo below opens the information of the
    // selected object.
    for (const char* tag : {"M31", "M13", "M42"}) {
        scene.Visit(tag);
        Print(tag, scene.Cost());
    }
    ShowInfo("GenInfo");
    scene.Step(150);
    Print("M42 while its information is open", scene.Cost());
    ShowInfo("");
}

void MeasureGraph() {
    // It may be switched off.
    const Engine::Node& sky = *Engine::Node::FindGlobal("Sky/FarSky");
    auto& graph = *sky.GetInChildren<Sky::StarGraph>(true);
    const auto& constellations = Objects::Instance().constellations;
    // Takes the constellations in turn, so that the mean covers small and large figures. The list
    // must not be empty, as its size is the divisor.
    fmt::print("\nmaking a star graph: {:.0f} microseconds\n",
               Benchmark::MicrosecondsPerCall(
                   [&](int i) { graph.Set(*constellations[size_t(i) % constellations.size()]); }));
}

void MeasureMemory(Scene& scene) {
    // Forgets the earlier peak, so `before` is about what the scene holds now, and the later call
    // without `forget` returns the highest point reached during the visits.
    const double before = Benchmark::PeakMemory(true);
    for (Sky::SkyObject* object : Objects::Instance().map[Sky::SkyObjectType::DeepSpace])
        scene.Visit(*object, 20);
    fmt::print("memory: {:.0f} MB, after visiting all {} deep-sky objects {:.0f} MB\n", before,
               Objects::Instance().deepSpaceObjects.size(), Benchmark::PeakMemory());
}

void Run() {
    Scene(true);  // The first one also reads files that the system then knows.
    // The temporary scene is gone at the end of this statement, so the next one starts with no
    // other runtime beside it.
    const double without = Scene(false).StartTime();
    Scene scene(true);
    fmt::print("start: {:.0f} ms, without what is far {:.0f} ms\n\n", scene.StartTime(), without);
    fmt::print("{:<44}{:>12}{:>10}{:>14}\n", "milliseconds a frame of 1280x720", "processor",
               "card", "allocations");
    MeasureFigures(scene);
    MeasureDeepSky(scene);
    MeasureGraph();
    MeasureMemory(scene);
}

const Benchmark::Group FarSky("farsky", "constellations, galaxies, clusters and nebulae", Run);

}  // namespace
