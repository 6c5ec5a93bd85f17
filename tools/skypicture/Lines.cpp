/*
 * Measures how far the drawn orbit lines pass from their bodies, in pixels. MeasureLines starts an
 * engine without a display and gives one body after another to WatchBody, which calls Watch for
 * the combinations of speed, sizes and distance; the results are merged upwards, and the largest
 * error decides the exit code. Clock, sizes and lines are singletons shared by all runs, so Watch
 * sets them anew each time. PrintLines reports the same error for the lines of a picture that is
 * already there.
 */
#include "tools/skypicture/Lines.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/lines/LineMesh.h"
#include "sky/render/lines/SolarTrajectoryObject.h"
#include "sky/render/trajectories/TrajectoryManager.h"
#include "sky/studio/DrawnLine.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;

namespace {

// The largest error that still passes.
constexpr double Visible = 0.5;  // pixels
// One second at the frame time of Quiet, so a speed in days a second is also roughly the days that
// a run covers.
constexpr int FramesEach = 60;
// 0 stops the clock, and 1 / 86400 of a day each second is real time.
constexpr double Speeds[] = {0, 1.0 / 86400, 0.1, 1, 8, 100, 1500};  // days a second
constexpr int Places = 4;  // from close by to the whole orbit in view

// Opening goes from the real sizes to the orrery during a run, so that the line has to follow
// while the scale changes.
enum class Sizes { Real, Orrery, Opening };

// The error is in pixels and stays 0 when nothing was measured. Frames are those in which the line
// was visible; rings are the ones among them that were drawn as a ring and not measured.
struct Result {
    double worst = 0;
    int builds = 0;
    int frames = 0;
    int rings = 0;

    // The error is a maximum and the rest are sums, so results can be merged in any order.
    void Add(const Result& other) {
        worst = std::max(worst, other.worst);
        builds += other.builds;
        frames += other.frames;
        rings += other.rings;
    }
};

Engine::Options Quiet() {
    Engine::Options options;
    options.display = Engine::DisplayMode::None;
    options.size = {1280, 720};
    options.frameTime = 1.0 / 60;
    options.offline = options.silent = true;
    return options;
}

/// From a body that fills a tenth of the picture's height to its whole orbit.
double DistanceOf(int place, BodyViewer& viewer, SolarObject& body, double JD) {
    const double near = viewer.SurfaceRadius(body) / (0.1 * viewer.Tan());
    // One and a half times the orbit's size, which leaves a margin around it.
    const double far = body.TrajectoryObject->TrajectorySize(JD, true) * 1.5 / viewer.Tan();
    // Steps by equal factors: when far is 1000 times near, the 4 places are at 1, 10, 100 and 1000
    // times near. For an orbit smaller than that first view the maximum gives 1, and all places
    // fall together at near.
    return near * std::pow(std::max(far / near, 1.0), double(place) / (Places - 1));
}

/// 1 is the orrery.
void SetSizes(float progress) {
    Objects::Instance().SetFakeSizeProgress(progress);
}

Result Watch(BodyViewer& viewer, SolarObject& body, double JD, int place, double speed,
             Sizes sizes) {
    TimeManager& clock = TimeManager::Instance();
    TrajectoryManager& lines = TrajectoryManager::Instance();
    // The run before may have ended in the orrery or on the way there. The multiplier is reset at
    // real sizes, so that runs start alike, and only then is the orrery set.
    SetSizes(0);
    Objects::Instance().ResetGlobalMultiplier(true);
    SetSizes(sizes == Sizes::Orrery ? 1 : 0);
    clock.SetJD(JD);
    clock.SetJDspeed(speed);
    Result result;
    // The line must have been shown for this viewer before, as WatchBody does; the answer isn't
    // checked for null.
    const Trajectory& line = *lines.GetTrajectory(body.TrajectoryObject.get(), &viewer);
    const int before = line.Builds();
    const Vector3D from = Vector3D(0.4, 0.8, -0.5).normalized();
    for (int i = 0; i < FramesEach; ++i) {
        Engine::Runtime::Current()->Step();
        if (sizes == Sizes::Opening)
            SetSizes(float(i) / FramesEach);
        // The order counts: the clock gives the date, the viewer's place gives the zero point, the
        // positions need both, and the lines follow the positions. Otherwise a line would be
        // compared with a body from another frame.
        clock.Update();
        viewer.Stand(from * DistanceOf(place, viewer, body, JD),
                     MathLib::QuaternionD::LookRotation(-from, Vector3D::up));
        Objects::Instance().UpdateRealPositions(clock.JD(), true);
        Objects::Instance().UpdatePositions(viewer.ZeroPoint(), clock.JD(), true);
        lines.Update(false);
        // An invisible line is neither counted nor measured. Written this way, the test skips an
        // alpha that isn't a number as well.
        if (!(line.Alpha() > 0))
            continue;
        const DrawnLine drawn(*line.Line());
        ++result.frames;
        if (drawn.isRing)
            ++result.rings;
        else
            result.worst = std::max(result.worst, drawn.DistanceTo(body.position, viewer));
    }
    // Builds() keeps counting over the line's life, so only the difference belongs to this run.
    result.builds = line.Builds() - before;
    return result;
}

SolarObject* Find(std::string_view name) {
    const auto& all = Objects::Instance().solarObjects;
    const auto found = std::find_if(all.begin(), all.end(),
                                    [&](const SolarObject* body) { return body->name == name; });
    return found == all.end() ? nullptr : *found;
}

/// Prints a row for each speed; answers the worst.
double WatchBody(SolarObject& body, double JD) {
    BodyViewer viewer(body);
    viewer.fieldOfView = 30;
    TimeManager::Instance().SetJD(JD);
    TrajectoryManager::Instance().ShowTrajectory(body.TrajectoryObject.get(), viewer, body.name,
                                                 0.75f, Engine::Color::White, Engine::Color::White);
    // The result is dropped, so this run has no part in the figures printed.
    Watch(viewer, body, JD, 0, 0, Sizes::Real);  // Until it has faded in
    const bool isCraft = body.type() == SkyObjectType::Mission;
    double worst = 0;
    for (double speed : Speeds) {
        Result all;
        std::string parts;
        for (const auto& [sizes, name] :
             {std::pair(Sizes::Real, "real"), std::pair(Sizes::Orrery, "orrery"),
              std::pair(Sizes::Opening, "opening")}) {
            if (isCraft && sizes != Sizes::Real)
                continue;  // Spacecraft aren't shown in the orrery.
            // Collects the places of one kind of sizes for its own column; all of them together
            // give the counts at the end of the row.
            Result result;
            for (int place = 0; place < Places; ++place)
                result.Add(Watch(viewer, body, JD, place, speed, sizes));
            parts += fmt::format("  {} {:.2f}", name, result.worst);
            all.Add(result);
        }
        fmt::print("{:<10}{:>11.5f} days/s{} px, built {} times in {} frames{}\n", body.name, speed,
                   parts, all.builds, all.frames,
                   all.rings ? fmt::format(", {} as a ring", all.rings) : "");
        worst = std::max(worst, all.worst);
    }
    // The last run may have left the sizes almost at the orrery's, at 59 / 60, and they are shared
    // with whatever comes next.
    SetSizes(0);
    // Lines are kept for each viewer, and this one ends with the function.
    TrajectoryManager::Forget(static_cast<const IViewer&>(viewer));
    return worst;
}

}  // namespace

void PrintLines(BodyPicture& picture) {
    TrajectoryManager& lines = TrajectoryManager::Instance();
    for (ITrajectoryObject* source : lines.GetTrajectoryObjects(picture.Viewer())) {
        const Trajectory& line = *lines.GetTrajectory(source, &picture.Viewer());
        // A trajectory can be without a line, and then there is nothing to measure.
        if (!line.Line())
            continue;
        // A source of another type would end this with std::bad_cast, since the cast is to a
        // reference.
        SolarObject& body = *dynamic_cast<SolarTrajectoryObject&>(*source).solar;
        fmt::print("line: {}, {} samples, scale {:g}, alpha {:.2f}, off by {:.2f} px\n", body.name,
                   line.Positions().Count(), line.SampleScale(), line.Alpha(),
                   DrawnLine(*line.Line()).DistanceTo(body.position, picture.Viewer()));
    }
}

int MeasureLines() {
    constexpr double JD = 2461101;  // 1 March 2026
    // Comes first, because Watch steps the current runtime.
    Engine::Runtime runtime(Quiet());
    InstallTrajectoryHooks();
    Objects& objects = Objects::Instance();
    objects.FillSolarObjects();
    objects.FillMissionsFromProvider(MissionDataProvider::Instance());
    Engine::Node::Create("Trajectories", Engine::Node::Create("Sky"));

    // As the scene does: it goes round the Sun, not round the middle between it and Charon.
    if (SolarObject* pluto = Find("Pluto"))
        pluto->TrajectoryObject->SetTrajectoryParent(Objects::sun()->baseObject.get());

    // Pairs compare their first members first, so std::max keeps the largest error together with
    // its name: 0.3 for Io beats 0.2 for the Moon.
    std::pair<double, std::string> worst{0, "none"};
    const auto watch = [&](SolarObject* body, double date) {
        // A name that isn't found is passed over without a message.
        if (body)
            worst = std::max(worst, {WatchBody(*body, date), body->name});
    };
    for (const char* name :
         {"Mercury", "Earth", "Moon", "Mars", "Io", "Jupiter", "Pluto", "1P/Halley"})
        watch(Find(name), JD);
    // Cassini's mission ended in 2017, before the date used for the others, so it is watched
    // halfway between its launch and its end.
    if (MissionSolarObject* craft = objects.MissionByName("Cassini"))
        watch(craft, (craft->LaunchJD() + craft->StopJD()) / 2);
    fmt::print("worst: {}, off by {:.2f} px\n", worst.second, worst.first);
    // Exactly 0.5 still passes.
    return worst.first > Visible ? 1 : 0;
}
