// The option --frame-line N: every N frames one line says what frames cost.

#include <fmt/format.h>

#include <cstdio>
#include <utility>

#include "engine/render/CardTimer.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTarget.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Runtime.h"

namespace Engine {

namespace {

struct State {
    CardTimer card;
    int frames = 0;
    Graphics::Work sum;
};

// Made at first use and never destroyed, so no query is deleted while the program's statics are
// torn down.
State& TheState() {
    static State& state = *new State;
    return state;
}

void Print(int frames) {
    State& state = TheState();
    FrameTimes::Seconds times = FrameTimes::Take();
    double all = 0;
    for (double& time : times) {
        // Seconds of the whole interval become milliseconds of one frame: 0.6 s over 30 frames
        // gives 20.
        time *= 1000.0 / frames;
        all += time;
    }
    Graphics::Work& sum = state.sum;
    using namespace FrameTimes;
    // Cameras, draws and triangles are divided as whole numbers, so 45 cameras in 30 frames show
    // as 1. Variants are the interval's total, and targets are those alive now.
    fmt::print(
        "frame {:.2f} ms: steps {:.2f}, routines {:.2f}, culling {:.2f}, drawing {:.2f}, "
        "showing {:.2f}, waiting {:.2f}, card {:.2f} | {} cameras, {} draws, {} triangles, "
        "{} variants compiled, {:.2f} MB uploaded, {} targets\n",
        all, times[Steps], times[Routines], times[Culling], times[Drawing], times[Showing],
        times[Waiting], state.card.Take() * 1000, sum.cameras / frames, sum.draws / frames,
        sum.triangles / frames, sum.variants, static_cast<double>(sum.uploaded) / 1e6 / frames,
        RenderTarget::AliveCount());
    std::fflush(stdout);
    sum = {};
}

// Step 0: the last frame is complete.
void Count() {
    // Taken before the option is looked at: the counters must start from zero in each frame even
    // when no line is printed.
    const Graphics::Work work = std::exchange(Graphics::FrameWork(), {});
    const int interval = Runtime::Current()->GetOptions().frameLine.value_or(0);
    if (!interval)
        return;
    State& state = TheState();
    state.sum.cameras += work.cameras;
    state.sum.draws += work.draws;
    state.sum.triangles += work.triangles;
    state.sum.variants += work.variants;
    state.sum.uploaded += work.uploaded;
    if (++state.frames % interval == 0)
        Print(interval);
}

bool IsWanted() {
    return Runtime::Current()->GetOptions().frameLine.has_value();
}

// Its initializer hooks the functions into the frame before main code asks for them. The card's
// time spans from the Loads step to the Gui step; End does nothing if Begin didn't run.
[[maybe_unused]] const bool Joined = [] {
    Runtime::AtStep(FrameStep::Events, Count);
    Runtime::AtStep(FrameStep::Loads, [] {
        if (IsWanted())
            TheState().card.Begin();
    });
    Runtime::AtStep(FrameStep::Gui, [] { TheState().card.End(); });
    // Move assignment of a CardName swaps, so the old queries pass to the temporary and are
    // deleted with it.
    Application::OnReset([] { TheState() = {}; });
    return true;
}();

}  // namespace

}  // namespace Engine
