/*
 * Turns the start of a single touch into a half-second glide of the neighbouring dot, by animating
 * the horizontal part of its offset.
 */
#include "foundation/demo/DemoPointerDot.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/scene/Node.h"
#include "foundation/demo/DemoDot.h"
#include "foundation/demo/DemoPage.h"

namespace Corvane {

ENGINE_REGISTER(DemoPointerDot, "Corvane.DemoPointerDot")

void DemoPointerDot::Describe(Engine::ClassBuilder<DemoPointerDot>&) {}

void DemoPointerDot::OnStart() {
    auto* dot = GetNode()->Get<DemoDot>();
    // Built here rather than with the component because it needs the dot's starting offset. The
    // setter keeps a plain pointer, so the dot must stay on the node.
    left_.emplace(
        dot->Offset.x, [dot](float left) { dot->Offset.x = left; }, this);
}

void DemoPointerDot::OnFrame() {
    const bool isTapped = Engine::Input::TouchCount() == 1 &&
                          Engine::Input::GetTouch(0).Phase == Engine::TouchPhase::Began;
    if (!isTapped)
        return;
    const float middle = GetNode()->Get<DemoDot>()->Size / 2;
    // Half the size is taken off to centre the dot on the finger: pixel 200 at 2 pixels per point
    // and size 12 gives 100 - 6 = 94.
    const float target = Engine::Input::PointerPosition().x / DemoPage::PixelsPerPoint() - middle;
    left_->ChangeValue(target, 0.5f, [target](bool arrived) {
        Engine::Log::Info(fmt::format("Dot to {:.0f}: {}", target,
                                      arrived ? "arrived" : "overtaken by the next tap"));
    });
}

}  // namespace Corvane
