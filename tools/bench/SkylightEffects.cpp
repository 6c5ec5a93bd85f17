/*
 * Measures full frame costs of a scene with nothing but a camera, at three picture sizes and with
 * three sets of effects. Each combination gets its own runtime, and MeasureFrames does the timing.
 * The choice between blur alone and blur with glow goes through a global switch, which each
 * measurement sets before it adds the effects and turns on again at the end.
 */
#include <fmt/format.h>

#include "app/core/state/States.h"
#include "app/demo/SceneEffects.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tools/bench/SkylightParts.h"

using namespace Corvane::Kelvara2;
using Engine::Camera;
using Engine::Node;

namespace {

enum class Way { Plain, Blur, Glow };

/// Milliseconds of processor and card, and allocations, for an empty picture.
void Measure(int width, int height, Way way) {
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {width, height};
    options.frameTime = 0.02;
    options.quality = 8;
    Engine::Runtime runtime(options);
    Camera& main = *Node::Create("Camera")->Add<Camera>();
    States::isVisualEffects = way == Way::Glow;
    if (way != Way::Plain)
        AddSceneEffects({&main});
    const FrameCost cost = MeasureFrames(runtime);
    // Indexed by the value of `way`, so the names must keep the order of the enumerators.
    constexpr const char* Names[] = {"no effects", "blur", "glow and blur"};
    fmt::print("{:<16}{:>12}{:>12.3f}{:>10.3f}{:>14.1f}\n", Names[int(way)],
               fmt::format("{}x{}", width, height), cost.processor, cost.card, cost.allocations);
    States::isVisualEffects = true;
}

}  // namespace

void MeasureEffectCosts() {
    fmt::print("\n{:<16}{:>12}{:>12}{:>10}{:>14}\n", "effects", "", "processor", "card",
               "allocations");
    // The first pair names the type, which the bare braces after it take on.
    for (const auto& [width, height] : {std::pair(960, 540), {1280, 720}, {1920, 1080}})
        for (const Way way : {Way::Plain, Way::Blur, Way::Glow})
            Measure(width, height, way);
}
