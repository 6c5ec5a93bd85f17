#include "engine/gui/ScreenWebViews.h"

#include "engine/gui/ScreenInput.h"
#include "engine/gui/ScreenWebView.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"

namespace Engine {

using namespace InputEvents;

namespace {

const bool drawn = Runtime::AtStep(FrameStep::Gui, [] { ScreenWebViews::Current().Draw(); });

template <class... Handlers>
struct Overloaded : Handlers... {
    using Handlers::operator()...;
};

}  // namespace

ScreenWebViews& ScreenWebViews::Current() {
    return Application::Shared<ScreenWebViews>();
}

void ScreenWebViews::Add(ScreenWebView& view) {
    views_.push_back(&view);
    ScreenInput::Follow();
}

void ScreenWebViews::Remove(ScreenWebView& view) {
    std::erase(views_, &view);
    if (held_ == &view)
        held_ = nullptr;
}

bool ScreenWebViews::Take(const Any& event) {
    return std::visit(
        Overloaded{
            [&](const ButtonPressed& e) { return e.button == 0 && Press(Mouse, e.position); },
            [&](const FingerPressed& e) { return Press(e.finger, e.position); },
            [&](const PointerMoved& e) {
                Drag(Mouse, e.position);
                return false;
            },
            [&](const FingerMoved& e) { return Drag(e.finger, e.position); },
            [&](const ButtonReleased& e) { return e.button == 0 && Release(Mouse); },
            [&](const FingerReleased& e) { return Release(e.finger); },
            [&](const WheelTurned& e) {
                ScreenWebView* view = At(e.position);
                if (view)
                    view->Turn(e.steps);
                return view != nullptr;
            },
            [&](const FocusLost&) {
                held_ = nullptr;
                return false;
            },
            [](const auto&) { return false; },
        },
        event);
}

ScreenWebView* ScreenWebViews::At(Vector2 position) const {
    const auto hit = std::find_if(views_.rbegin(), views_.rend(), [&](ScreenWebView* view) {
        return view->visible_ && view->Area().Contains(position);
    });
    return hit == views_.rend() ? nullptr : *hit;
}

bool ScreenWebViews::Press(int pointer, Vector2 position) {
    ScreenWebView* view = At(position);
    if (!view)
        return false;
    if (held_)
        return true;  // A second finger does nothing, but isn't for what lies below either.
    held_ = view;
    pointer_ = pointer;
    view->Press(position);
    return true;
}

bool ScreenWebViews::Drag(int pointer, Vector2 position) {
    if (!held_ || pointer != pointer_)
        return false;
    held_->Drag(position);
    return true;
}

bool ScreenWebViews::Release(int pointer) {
    if (!held_ || pointer != pointer_)
        return false;
    std::exchange(held_, nullptr)->Release();
    return true;
}

void ScreenWebViews::Draw() {
    // By number: a page that was asked for may make or end views.
    for (size_t i = 0; i < views_.size(); ++i) {
        if (views_[i]->visible_)
            views_[i]->Draw();
    }
}

}  // namespace Engine
