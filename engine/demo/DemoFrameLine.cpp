/*
 * Draws a box along the lower edge with the window's size and a smoothed frame time.
 */
#include "engine/demo/DemoFrameLine.h"

#include "engine/gui/Gui.h"
#include "engine/math/Math.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"

namespace Engine {

ENGINE_REGISTER(DemoFrameLine, "DemoFrameLine")

void DemoFrameLine::Describe(ClassBuilder<DemoFrameLine>&) {}

void DemoFrameLine::OnGui() {
    // Each call moves 5% towards the latest frame: 16 ms and a frame of 36 give 17. The first call
    // starts from the frame itself, not from 0.
    time_ = Math::Lerp(time_ > 0 ? time_ : Time::Delta(), Time::Delta(), 0.05f);
    const auto width = static_cast<float>(Screen::Width());
    const auto height = static_cast<float>(Screen::Height());
    Gui::Box({0, height - 20, width, 20},
             fmt::format("{} × {} · {:.1f} ms a frame", Screen::Width(), Screen::Height(),
                         time_ * 1000));
}

}  // namespace Engine
