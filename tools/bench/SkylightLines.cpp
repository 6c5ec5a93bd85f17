/*
 * Measures the lines of trajectories in two ways. The first builds single lines for a few bodies
 * from five distances and counts the positions each build asks for. The second loads the live
 * scene, takes the per-frame update of the lines out of the scene's hands and calls it under a
 * clock, for growing numbers of lines and two speeds of time. Each way has its own runtime, and
 * the first is gone before the second starts.
 */
#include <fmt/format.h>

#include <chrono>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/trajectories/TrajectoryControlles.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/lines/LineMesh.h"
#include "sky/render/lines/SolarTrajectoryObject.h"
#include "sky/render/trajectories/TrajectoryManager.h"
#include "sky/studio/BodyViewer.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"
#include "tools/bench/SkylightParts.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::Vector3D;
using Sky::Objects;
using Sky::TrajectoryManager;

namespace {

Engine::Options WithoutPictures() {
    Engine::Options options;
    options.frameTime = 0.02;
    options.offline = true;
    options.size = {1280, 720};
    return options;
}

// Passes each request on to the real trajectory and counts it. The count is never set back here,
// so a reader has to take it before further builds add to it.
class CountedWay : public Sky::SolarTrajectoryObject {
public:
    using SolarTrajectoryObject::SolarTrajectoryObject;
    Vector3D TrajectoryPosition(double JD, bool scaled) override {
        ++calls;
        return SolarTrajectoryObject::TrajectoryPosition(JD, scaled);
    }
    int calls = 0;
};

void MeasureBuild(Sky::SolarObject& body) {
    Sky::BodyViewer viewer(body);
    viewer.Show(2461101);
    const double nearest = body.baseObject->Radius * 20;
    const double farthest = body.TrajectoryObject->TrajectorySize(2461101, false) * 5;
    for (int zoom = 0; zoom < 5; ++zoom) {
        // The five distances grow by a constant factor, from 20 radii of the body to 5 sizes of
        // its trajectory. If the farthest were 10,000 times the nearest, they would be 1, 10, 100,
        // 1,000 and 10,000 times it. The divisor has to be 4.0, as whole numbers would give 0 for
        // all but the last.
        const double distance = nearest * std::pow(farthest / nearest, zoom / 4.0);
        // The viewer stands on the y axis and looks down along it, so the second direction can't
        // be the usual up; forward takes its place.
        viewer.Stand({0, distance, 0},
                     MathLib::QuaternionD::LookRotation(Vector3D::down, Vector3D::forward));
        // New for each distance, so the count starts at zero and the line holds no samples from
        // the distance before.
        CountedWay way(body);
        Sky::Trajectory line("Line", 0.75f);
        line.ShowTrajectory(&way, viewer, false);
        // Copied now, because the timed builds below go on counting.
        const int calls = way.calls;
        const double time = Benchmark::MicrosecondsPerCall(
            [&](int) { line.ShowTrajectory(&way, viewer, false); }, 0.05);
        fmt::print("{:<12}{:>12.3g}{:>10}{:>10}{:>14.1f}\n", body.name, distance,
                   line.Positions().Count(), calls, time);
    }
}

void MeasureBuilds() {
    Engine::Runtime runtime(WithoutPictures());
    Objects::Instance().FillSolarObjects();
    // Makes the path "Sky/Trajectories", the one under which LiveLines finds these nodes in the
    // loaded scene.
    Engine::Node::Create("Trajectories", Engine::Node::Create("Sky"));
    fmt::print("\n{:<12}{:>12}{:>10}{:>10}{:>14}\n", "one line", "distance", "samples", "places",
               "microseconds");
    for (const Sky::SolarObject* known : Objects::Instance().solarObjects) {
        // The list holds pointers to const, but the body must be given a trajectory.
        auto& body = const_cast<Sky::SolarObject&>(*known);
        if (body.name != "Earth" && body.name != "Moon" && body.name != "1P/Halley")
            continue;
        // Must be in place before MeasureBuild, which reads the size of the trajectory through it.
        body.TrajectoryObject = std::make_unique<Sky::SolarTrajectoryObject>(body);
        MeasureBuild(body);
    }
}

/// The live scene from outside, whose lines are stepped by hand.
class LiveLines {
public:
    LiveLines() {
        // The folders are set before the scene is loaded, so that it works in the temporary ones
        // from the start.
        Engine::Application::SetFolders({.data = folder_ / "data", .config = folder_ / "config"});
        Engine::Scenes::Load("Main");
        runtime_.Step();
        SkyCore::BreakInitialFlight();
        SkyCore::selection->SetSelectedObject(Objects::earth());
        // These steps run while the controls are still enabled, so the scene settles after the
        // selection with its lines updated as usual.
        for (int i = 0; i < 400; ++i)
            runtime_.Step();
        controls_ = Engine::Node::FindGlobal("Sky/Trajectories")->Get<TrajectoryControlles>();
        // Otherwise runtime_.Step() would update the lines too, outside the clock, and Measure
        // would do the work a second time.
        controls_->SetEnabled(false);
    }
    /// Planets and moons come first, then whatever else moves.
    void ShowAtLeast(size_t count) {
        auto& lines = TrajectoryManager::Instance();
        // The number of lines is asked again before each object, so showing stops once `count` is
        // reached. Lines from earlier calls stay and count as well, which is why the caller's
        // counts rise. With too few objects there are fewer lines, and Measure prints the real
        // number.
        const auto show = [&](const auto& objects) {
            for (auto* object : objects)
                if (lines.GetTrajectoryObjects(*SkyCore::skyViewer).size() < count)
                    TrajectoryControlles::ShowObjectTrajectory(*object);
        };
        show(Objects::Instance().solarObjects);
        show(Objects::Instance().missionObjects);
        show(Objects::Instance().satellitesObj);
    }
    void Measure(double speed) {
        constexpr int Frames = 200;
        KelvaraTimeManager::Instance().SetJDspeed(speed);
        double seconds = 0;
        size_t allocations = 0;
        // The 60 frames below zero let the new speed take effect and aren't counted. The sums
        // cover the 200 frames from 0 on, which is what they are divided by.
        for (int i = -60; i < Frames; ++i) {
            runtime_.Step();
            const size_t before = Benchmark::Allocations();
            const auto start = std::chrono::steady_clock::now();
            controls_->OnFrame();
            if (i < 0)
                continue;
            seconds +=
                std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
            allocations += Benchmark::Allocations() - before;
        }
        const auto sources =
            TrajectoryManager::Instance().GetTrajectoryObjects(*SkyCore::skyViewer);
        // A line may exist and still be fully transparent; only those with an alpha above zero
        // count as seen.
        const auto seen = std::count_if(sources.begin(), sources.end(), [](auto* source) {
            return TrajectoryManager::Instance()
                       .GetTrajectory(source, SkyCore::skyViewer.Get())
                       ->Alpha() > 0;
        });
        fmt::print("{:>5} lines, {:>3} seen, {:>4} days a second{:>14.1f}{:>14.1f}\n",
                   sources.size(), seen, speed, seconds * 1e6 / Frames,
                   double(allocations) / Frames);
    }

private:
    // The order of the members matters: the folder is made before the runtime and removed after
    // it.
    const TemporaryFolder folder_;
    Engine::Runtime runtime_{WithoutPictures()};
    Engine::Ref<TrajectoryControlles> controls_;
};

}  // namespace

void MeasureLineCosts() {
    MeasureBuilds();
    fmt::print("\n{:<41}{:>14}{:>14}\n", "live scene, a frame", "microseconds", "allocations");
    LiveLines scene;
    for (const size_t count : {size_t(0), size_t(100), size_t(400)}) {
        scene.ShowAtLeast(count);
        for (const double speed : {0.1, 8.0})
            scene.Measure(speed);
    }
}
