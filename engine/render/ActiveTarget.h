#pragma once

#include "engine/core/Ref.h"
#include "engine/render/CardState.h"
#include "engine/render/RenderTarget.h"

/// Where drawing takes place now: behind `RenderTarget::SetActive` and the cameras.
namespace Engine::ActiveTarget {

struct State {
    Ref<RenderTarget> colour;  // Null: the screen
    Ref<RenderTarget> depth;   // Null: that of the colours
    CardState::Area viewport;
    bool viewportChosen = false;  // By the program, not with the target
};

const State& Get();
/// Everything as in `state`, also the viewport.
void Set(State state);
void ChooseViewport(const CardState::Area& area);

/// The whole of a target; null is the screen.
CardState::Area WholeOf(const RenderTarget* target);

/// Tells the card. Everything that draws, clears or reads back calls it first; with a context only.
void Bind();

/// Copies colours, depth and stencil of a state's viewport to a target of that size.
void Copy(const State& from, RenderTarget& to);

/// The picture that all cameras without a target draw into. Null without a context.
RenderTarget* Screen();
void SetScreen(Ref<RenderTarget> screen);

/// While it lives, a blit to `target` covers only `area`.
class ImageArea {
public:
    ImageArea(RenderTarget* target, const CardState::Area& area);
    ~ImageArea();
    ImageArea(const ImageArea&) = delete;
    ImageArea& operator=(const ImageArea&) = delete;

    static CardState::Area For(RenderTarget* target);

private:
    static inline ImageArea* current_ = nullptr;
    ImageArea* outer_;
    RenderTarget* target_;
    CardState::Area area_;
};

}  // namespace Engine::ActiveTarget
