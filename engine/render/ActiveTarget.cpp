/*
 * Keeps one record for the whole program of where drawing goes. Set, ChooseViewport and SetScreen
 * only change that record; the card hears of it in Bind, which whoever draws must call afterwards.
 * Null colours stand for the screen picture, and framebuffer 0 takes over when there is no such
 * picture either.
 */
#include "engine/render/ActiveTarget.h"

#include <utility>

#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"

namespace Engine::ActiveTarget {

namespace {

struct Both {
    State active;
    Ref<RenderTarget> screen;
};

Both& TheState() {
    // Made on first use and never destroyed, so static objects elsewhere may use it while the
    // program starts or ends.
    static Both& state = *new Both;
    return state;
}

[[maybe_unused]] const bool Registered = [] {
    Application::OnReset([] { TheState() = {}; });
    return true;
}();

}  // namespace

const State& Get() {
    return TheState().active;
}

void Set(State state) {
    TheState().active = std::move(state);
}

void ChooseViewport(const CardState::Area& area) {
    TheState().active.viewport = area;
    TheState().active.viewportChosen = true;
}

CardState::Area WholeOf(const RenderTarget* target) {
    if (!target)
        target = Screen();
    return target ? CardState::Area{0, 0, target->Width(), target->Height()}
                  : CardState::Area{0, 0, Engine::Screen::Width(), Engine::Screen::Height()};
}

namespace {

uint32_t FramebufferOf(const State& state) {
    RenderTarget* colour = state.colour ? state.colour.Get() : Screen();
    return colour ? colour->Framebuffer(state.depth.Get()) : 0;
}

}  // namespace

void Bind() {
    const State& state = TheState().active;
    CardState::Current()->SetFramebuffer(FramebufferOf(state));
    CardState::Current()->SetViewport(state.viewport);
}

void Copy(const State& from, RenderTarget& to) {
    if (!SeenFrames::Drawing())
        return;
    const CardState::Area& area = from.viewport;
    // The corners are positions, not sizes: a viewport at 100, 50 of 200 × 100 is read up to 300,
    // 150. OpenGL allows depth and stencil in a blit only with GL_NEAREST.
    glBlitNamedFramebuffer(FramebufferOf(from), to.Framebuffer(nullptr), area.x, area.y,
                           area.x + area.width, area.y + area.height, 0, 0, to.Width(), to.Height(),
                           GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT,
                           GL_NEAREST);
}

RenderTarget* Screen() {
    return TheState().screen.Get();
}

void SetScreen(Ref<RenderTarget> screen) {
    TheState().screen = std::move(screen);
    // With colours of its own, the active state has a viewport that belongs to that target and
    // must stay.
    if (!TheState().active.colour)
        TheState().active.viewport = WholeOf(nullptr);
}

// Areas form a chain through outer_, so they must end in the reverse order of their making, as
// local variables do.
ImageArea::ImageArea(RenderTarget* target, const CardState::Area& area)
    : outer_(std::exchange(current_, this)), target_(target), area_(area) {}

ImageArea::~ImageArea() {
    current_ = outer_;
}

CardState::Area ImageArea::For(RenderTarget* target) {
    // Only the innermost area counts; a blit to another target covers the whole of it.
    return current_ && current_->target_ == target ? current_->area_ : WholeOf(target);
}

}  // namespace Engine::ActiveTarget
