/*
 * Measures what each part of the night sky adds to the cost of a frame. Each case builds its own
 * off-screen runtime and picture, adds one thing and hands the runtime to MeasureFrames, which the
 * other parts of the group can use too. Run measures an empty picture first and subtracts its cost
 * from every row of its table. Effects and lines follow with tables of their own, which show full
 * costs.
 */
#include <fmt/format.h>

#include <chrono>

#include "app/core/belt/Belt.h"
#include "app/core/scene/SkyCore.h"
#include "engine/render/CardTimer.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/VisualState.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/render/stars/StarsScript.h"
#include "sky/studio/BodyPicture.h"
#include "tools/bench/Benchmark.h"
#include "tools/bench/SkylightParts.h"

using namespace Corvane;
using namespace Corvane::Sky;

FrameCost MeasureFrames(Engine::Runtime& runtime) {
    // Work that is done once, such as building what a case has just added, falls into these steps
    // and stays out of the mean.
    for (int i = 0; i < 5; ++i)
        runtime.Step();
    Engine::CardTimer timer;
    // The result is dropped on purpose: it holds the times of the steps above, and the next Take
    // should cover only the counted frames.
    Engine::FrameTimes::Take();
    const size_t allocations = Benchmark::Allocations();
    const auto start = std::chrono::steady_clock::now();
    int frames = 0;
    // Runs for at least 8 frames and at least 600 ms. Frames of 2 ms give some 300 of them, while
    // frames of 100 ms stop after 8, at 800 ms.
    for (; frames < 8 || std::chrono::steady_clock::now() - start < std::chrono::milliseconds(600);
         ++frames) {
        timer.Begin();
        runtime.Step();
        timer.End();
    }
    // Read before the times are taken, so that nothing allocated from here on is counted.
    const double taken = double(Benchmark::Allocations() - allocations);
    const auto times = Engine::FrameTimes::Take();
    using namespace Engine::FrameTimes;
    // The three phases are sums in seconds over all frames, hence the division. The card timer's
    // figure is used as one for a single frame and only turned into milliseconds.
    return {(times[Steps] + times[Culling] + times[Drawing]) * 1000 / frames, timer.Take() * 1000,
            taken / frames};
}

namespace {

/// What is added to an empty picture.
struct Row {
    std::string name;
    std::function<void(BodyPicture&)> add;
};

Engine::Options OffScreen() {
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    // Run prints this size in its heading, so the two have to change together.
    options.size = {1280, 720};
    options.frameTime = 0.02;
    options.offline = options.silent = true;
    return options;
}

FrameCost Measure(const Row& row) {
    // A new runtime for each row keeps what one row added out of the next. The picture is declared
    // after it and so is destroyed first.
    Engine::Runtime runtime(OffScreen());
    Objects::Instance().FillSolarObjects();
    BodyPicture picture(*Objects::earth(), 2451545);
    picture.LookAtSky(5.6, 0);
    row.add(picture);
    return MeasureFrames(runtime);
}

/// The Sun, as large as it gets, with one of its layers.
FrameCost MeasureSun(const std::string& layer, int coronaSize) {
    Engine::Runtime runtime(OffScreen());
    // The size is captured by value because the function stays in VisualState after this call has
    // returned. It is set before the picture is made, so that the corona is built with it.
    VisualState::Current().StarCoronaResolution = [coronaSize] { return coronaSize; };
    Objects::Instance().FillSolarObjects();
    BodyPicture picture(*Objects::sun(), 2451545);
    picture.LookFrom({0, 0, 1}, picture.DistanceToFill(0.9));
    picture.Prepare();
    // Leaves one of the four layers on: with "Halo" the other three go dark. A name that isn't in
    // the list would switch off all four. The comparison is by content, as `layer` is a
    // std::string.
    for (const char* other : {"Sun2", "Corona", "Prominences", "Halo"})
        if (layer != other)
            picture.BodyNode().surfaceBody->GetSurface(other)->GetNode()->SetActive(false);
    return MeasureFrames(runtime);
}

/// With the chunks that are left at this brightness parameter
void AddStars(BodyPicture& picture, float parameter) {
    picture.ShowStars();
    // One step while the script is still enabled, so that it can set up its stars before it is
    // switched off.
    Engine::Runtime::Current()->Step();
    picture.Stars()->SetEnabled(false);  // It would choose the parameter itself.
    picture.Stars()->SetStarParameters(parameter, 0);
}

void AddBelt(int count) {
    Engine::Node* node = Engine::Node::CreateDetached("Belt");
    node->Add<Engine::MeshRenderer>()->SetSharedMaterials(
        {Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/BeltPoints")),
         Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/BeltStones"))});
    // The count is set while the node is still detached, so the belt enters the scene with it and
    // not with its default.
    node->Add<Kelvara2::Belt>()->N = count;
    Engine::Node::Attach({node}, *Engine::Node::Create("Top")->GetScene());
}

const std::vector<Row>& Rows() {
    static const std::vector<Row> rows{
        {"stars, 8 chunks", [](BodyPicture& p) { AddStars(p, 0.5f); }},
        {"stars, 3 chunks", [](BodyPicture& p) { AddStars(p, 1); }},
        {"stars, none drawn",
         [](BodyPicture& p) {
             // The same parameter as in the row above, so the difference between the two rows is
             // the cost of drawing the three chunks.
             AddStars(p, 1);
             for (const auto& chunk : p.Stars()->stars)
                 chunk->SetAlpha(0);
         }},
        {"Milky Way", [](BodyPicture& p) { p.ShowMilkyWay(Kelvara2::SkyCore::GalaRotation()); }},
        {"belt of 2,000", [](BodyPicture&) { AddBelt(2000); }},
        {"belt of 20,000", [](BodyPicture&) { AddBelt(20000); }},
        {"belt of 200,000", [](BodyPicture&) { AddBelt(200000); }}};
    return rows;
}

void Run() {
    const FrameCost empty = Measure({"empty", [](BodyPicture&) {}});
    fmt::print("milliseconds a frame of 1280x720, more than an empty one ({:.3f} and {:.3f})\n\n",
               empty.processor, empty.card);
    fmt::print("{:<24}{:>12}{:>10}{:>14}\n", "", "processor", "card", "allocations");
    // Prints differences, so a case that costs next to nothing can come out slightly below zero.
    const auto print = [&](const std::string& name, const FrameCost& cost) {
        fmt::print("{:<24}{:>12.3f}{:>10.3f}{:>14.1f}\n", name, cost.processor - empty.processor,
                   cost.card - empty.card, cost.allocations - empty.allocations);
        // A row takes more than half a second; flushing shows it at once even when the output goes
        // to a file or a pipe.
        std::fflush(stdout);
    };
    for (const Row& row : Rows())
        print(row.name, Measure(row));
    // The corona is missing here because its cost is measured by resolution in the loop below.
    for (const char* layer : {"Sun2", "Prominences", "Halo"})
        print(fmt::format("Sun, {}", layer), MeasureSun(layer, 512));
    for (const int size : {256, 1024})
        print(fmt::format("Sun, Corona of {}", size), MeasureSun("Corona", size));
    MeasureEffectCosts();
    MeasureLineCosts();
}

const Benchmark::Group Skylight("skylight", "stars, the Milky Way, belts, the Sun, glow, lines",
                                Run);

}  // namespace
