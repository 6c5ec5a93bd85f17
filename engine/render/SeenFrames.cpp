/*
 * Settles per frame whether drawing reaches the card. `Begin` decides from a wish left by `Show`
 * or from the run's options, and `End` opens drawing again.
 */
#include "engine/render/SeenFrames.h"

#include <utility>

#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"

namespace Engine::SeenFrames {

namespace {

struct State {
    bool skipsOthers = false;
    bool wanted = false;  // The coming frame
    bool drawing = true;  // Now
    bool lastDrawn = true;
};

State& TheState() {
    static auto& state = Application::PerRun<State>();
    return state;
}

bool EveryFrameIsSeen() {
    if (TheState().skipsOthers)
        return false;
    const Options& options = Runtime::Current()->GetOptions();
    return options.everyFrame || options.script.empty() || !options.frameTime ||
           (Window::Current() && Window::Current()->Visible());
}

}  // namespace

void SkipOthers() {
    TheState().skipsOthers = true;
}

void Show() {
    State& state = TheState();
    state.wanted = state.drawing = true;
    // Marked as drawn before the cameras run, so a second call in the same frame doesn't render
    // again.
    if (!std::exchange(state.lastDrawn, true))
        Camera::RenderEnabled();
}

void Begin() {
    State& state = TheState();
    // The exchange stands on the left so that it always runs; otherwise a wish would outlive a
    // frame that is seen anyway.
    state.drawing = state.lastDrawn = std::exchange(state.wanted, false) || EveryFrameIsSeen();
}

void End() {
    TheState().drawing = true;
}

bool Drawing() {
    return Graphics::HasContext() && TheState().drawing;
}

}  // namespace Engine::SeenFrames
