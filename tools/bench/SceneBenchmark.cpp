/*
 * Breaks the frame of the main scene down into its three heavy components and prints time and
 * allocations for each situation: at rest, at high time speed, in a flight and in the orrery. The
 * Scene class switches those components off and calls their OnFrame itself after every step of the
 * runtime, which lets it put a clock round each. Run builds a new Scene for each number of added
 * spacecraft and takes it through the situations in a fixed order, each starting where the last
 * one ended.
 */
#include <fmt/format.h>

#include <algorithm>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Benchmark::Milliseconds;

namespace {

/// The main scene, with its components stepped by hand so that each can be measured.
class Scene {
public:
    // The missions are added before the scene is loaded, so that the loading already meets them
    // and the start time includes them.
    explicit Scene(int copiesOfSpacecraft) {
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        auto& missions = Sky::MissionDataProvider::Instance().AllMissions();
        // The mission with this id must be in the data, since the copy is taken straight from the
        // entry found.
        const auto stereo = std::ranges::find(missions, 200604701, &Sky::MissionData::id);
        // A copy by value is needed, because adding to the list may move its entries and leave the
        // iterator behind.
        Sky::MissionData copy = *stereo;  // It flies round the Sun for ever.
        for (int i = 0; i < copiesOfSpacecraft; ++i) {
            // Gives each copy an id of its own: 300000000, 300000001 and so on.
            copy.id = 300000000 + i;
            missions.push_back(copy);
        }
        // The first step belongs to the start, as it does work that loading alone leaves undone.
        start_ = Milliseconds([&] {
            Engine::Scenes::Load("Main");
            runtime_.Step();
        });
        SkyCore::BreakInitialFlight();
        Select("Sun");
        core_ = SkyCore::Instance;
        camera_ = SkyCore::skyViewer->cameraManager;
        solar_ = SkyCore::solar;
        // Switched off, the components are no longer run by the runtime's step. Otherwise each
        // would run twice a frame.
        for (const auto& component : {core_, camera_, solar_})
            component->SetEnabled(false);
    }

    double StartTime() const { return start_; }

    void Select(const char* tag) {
        SkyCore::selection->SetSelectedObject(Sky::Objects::Instance().SolarObjectByTag(tag));
    }
    // Lets frames pass without measuring them, to bring the scene into the state wanted next.
    void Fly(int frames) {
        while (frames-- > 0)
            Frame();
    }

    // Prints means over the given number of frames, which must be above 0. The components run in
    // the same order as in Frame.
    void Measure(const std::string& what, int frames) {
        double core = 0, camera = 0, solar = 0;
        size_t allocations = 0;
        for (int i = 0; i < frames; ++i) {
            // The rest of the scene runs here, outside the clocks and before the allocations are
            // counted.
            runtime_.Step();
            const size_t before = Benchmark::Allocations();
            core += Milliseconds([&] { core_->OnFrame(); });
            camera += Milliseconds([&] { camera_->OnFrame(); });
            solar += Milliseconds([&] { solar_->OnFrame(); });
            allocations += Benchmark::Allocations() - before;
        }
        // Turns a sum of milliseconds into microseconds a frame: 6 ms over 300 frames are 20 µs.
        const double perFrame = 1000.0 / frames;
        fmt::print("  {:<32}{:>12.1f}{:>12.1f}{:>12.1f}{:>14.1f}\n", what, core * perFrame,
                   camera * perFrame, solar * perFrame, double(allocations) / frames);
    }

private:
    static Engine::Options Fixed() {
        Engine::Options options;
        options.frameTime = 0.02;
        options.offline = true;
        options.size = {1280, 720};
        return options;
    }
    void Frame() {
        runtime_.Step();
        core_->OnFrame();
        camera_->OnFrame();
        solar_->OnFrame();
    }

    // The folder is declared before the runtime and so outlives it, while the references to the
    // components are released before the runtime ends.
    const TemporaryFolder folder_;
    Engine::Runtime runtime_{Fixed()};
    double start_ = 0;
    Engine::Ref<Engine::Component> core_, camera_, solar_;
};

void Run() {
    fmt::print("{:<34}{:>12}{:>12}{:>12}{:>14}\n", "microseconds a frame", "SkyCore", "camera",
               "SolarScript", "allocations");
    for (const int copies : {0, 100, 200, 400}) {
        Scene scene(copies);
        fmt::print("{} more spacecraft; start {:.0f} ms\n", copies, scene.StartTime());
        // 600 frames of 0.02 s are 12 seconds for the scene to come to rest.
        scene.Fly(600);
        scene.Measure("at rest", 300);
        KelvaraTimeManager::Instance().SetProgress(1);
        scene.Measure("at the highest time speed", 300);
        KelvaraTimeManager::Instance().IsOptimal(true);
        // The new selection sets off the flight that the next 250 frames measure.
        scene.Select("Earth");
        scene.Measure("in a flight", 250);
        // More frames without a clock, so that the tap does not fall into the measured part of the
        // flight.
        scene.Fly(200);
        const Engine::Vector2 middle(float(Engine::Screen::Width()) / 2,
                                     float(Engine::Screen::Height()) / 2);
        // A single tap and not a mean, so this figure varies more than the others.
        fmt::print("  {:<32}{:>12.1f}\n", "a tap",
                   1000 * Milliseconds([&] { SkyCore::selection->Click(middle); }));
        IMainScreen::Current()->SetOrreryMode(true, true);
        scene.Measure("in the orrery", 300);
    }
}

const Benchmark::Group Live("scene", "the main scene's frame, taps, its start", Run);

}  // namespace
