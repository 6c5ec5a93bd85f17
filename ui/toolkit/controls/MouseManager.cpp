/*
 * Turns pointer, finger, wheel and stick input into calls on the registered controls, one gesture
 * at a time. `Update` sees to sticks and the wheel, then feeds the step for one or two fingers, or
 * ends the gesture when no button is held. `OnBegin` picks the pressed control, the scrolled one
 * and a responder for each direction; moves may hand the gesture from the first to another;
 * `MouseEnd` sends click, slide and end in this order. All steps share one `State`, which a
 * handler may change during its call, so controls are passed on as copied references.
 */
#include "ui/toolkit/controls/MouseManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "ui/toolkit/controls/HitTester.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Interface::MouseManager {

using Engine::Node;
using Engine::Ref;
using Engine::Vector2;

namespace {

constexpr float AxisSpeed = 50;  // Pixels a frame when a stick is held all the way

/// The last two of a gesture; older ones are dropped.
template <class T>
class Samples {
public:
    // The third sample pushes the first one out: after a, b, c the two hold b and c, so their
    // difference is the latest step.
    void Add(const T& sample) {
        if (count_ == 2)
            items_[0] = items_[1];
        else
            ++count_;
        items_[count_ - 1] = sample;
    }
    void Clear() { count_ = 0; }
    int Count() const { return count_; }
    const T& operator[](int i) const { return items_[i]; }
    // Needs at least one sample, otherwise the index would be -1.
    const T& Newest() const { return items_[count_ - 1]; }

private:
    std::array<T, 2> items_{};
    int count_ = 0;
};

// The control references belong to one gesture and are emptied by `OnEnd`, except `focus`, which
// outlasts it.
struct State {
    HitTester controls;

    Ref<Control> current;
    Ref<Control> scrolled;
    Ref<Control> verticalResponder;
    Ref<Control> horizontalResponder;
    Ref<Control> focus;

    int touchCount = 0;  // Of these positions
    Samples<Vector2> mousePos;
    Samples<Fingers> mousePos2;
    Vector2 beginPos;
    // The farthest the pointer got in this gesture. A finger that goes 30 pixels away and comes
    // back still counts as moved by 30 and not as a click.
    float maxMoveDistance = 0;
    // Goes off when a second finger joins and comes back on only in `MouseEnd`.
    bool clickEnabled = true;
    // 0 means that no gesture of fingers or mouse is running; this decides whether `OnBegin` is
    // called.
    int previousTouchCount = 0;
    // Not zero while a stick or an arrow key is dragging.
    Vector2 previousDirection;
    float lastActivityTime = 0;
    bool active = true;
};

State& Current() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

bool IsZero(Vector2 v) {
    return v.x == 0 && v.y == 0;
}

// A node counts as below itself.
bool IsBelow(const Node* node, const Node* ancestor) {
    while (node && node != ancestor)
        node = node->Parent();
    return node != nullptr;
}

// A control whose operation fails must not hold up the gesture of all others.
template <class Call>
void Tell(const Ref<Control>& control, const char* operation, Call&& call) {
    if (!control)
        return;
    try {
        call(*control);
    } catch (...) {
        Engine::Log::CurrentException(control->GetNode()->Path() + ": " + operation);
    }
}

void Begin(const Ref<Control>& control, Vector2 pos) {
    Tell(control, "OnBegin", [&](Control& c) { c.OnBegin(pos); });
}

void End(const Ref<Control>& control) {
    Tell(control, "OnEnd", [](Control& c) { c.OnEnd(); });
}

/// The gesture goes over from the pressed control to one that takes drags.
void HandOver(const Ref<Control>& taker, Vector2 pos) {
    State& state = Current();
    const Ref<Control> next = taker;  // It may be one of the state's own.
    // The old control hears its end before the new one hears its beginning, so two controls never
    // hold the gesture together.
    End(state.current);
    state.current = next;
    Begin(state.current, pos);
    SetFocus(next.Get());
}

// The taker gets its moves from the first pixel on, while another control is still the pressed
// one. Once the distance reaches the pressed control's click limit, the gesture goes over, and
// that control can no longer be clicked by it.
void Move(const Ref<Control>& taker, Vector2 pos, Vector2 deltaPos, float moveDistance) {
    State& state = Current();
    Tell(taker, "OnMove", [&](Control& c) { c.OnMove(pos, deltaPos); });
    if (taker && state.current && taker != state.current &&
        moveDistance >= state.current->ClickLimit())
        HandOver(taker, pos);
}

void Slide(const Ref<Control>& taker, Vector2 pos, Vector2 deltaPos, float deltaTime) {
    Tell(taker, "OnSlide", [&](Control& c) { c.OnSlide(pos, deltaPos, deltaTime); });
}

// A way that is exactly diagonal is neither more vertical nor more horizontal.
bool IsMoreVertical(Vector2 way) {
    return std::abs(way.y) > std::abs(way.x);
}

bool IsMoreHorizontal(Vector2 way) {
    return std::abs(way.y) < std::abs(way.x);
}

// --- Hit test ---

/// The control itself, or the first scrollable one around it. A node without a control ends the
/// search.
Control* FindScrolled(Control* current) {
    if (current->IsScrollable())
        return current;
    for (Control* c = current->parent(); c; c = c->parent()) {
        if (c->MouseControl() && c->IsScrollable())
            return c;
    }
    // Without a scrollable control around it, the pressed one receives the drags itself.
    return current;
}

/// The control itself counts: a slider in a list keeps the drags of its own direction.
void FindResponders(const Control* current) {
    State& state = Current();
    // Goes from the inside out and keeps the first found, so the innermost control wins for each
    // direction. Nodes without a control are skipped here and don't end the search.
    for (const Node* node = current->GetNode(); node; node = node->Parent()) {
        Control* control = Control::GetComponent(node);
        if (!control || !control->MouseControl())
            continue;
        if (!state.verticalResponder && control->HasVerticalRespond())
            state.verticalResponder = control;
        if (!state.horizontalResponder && control->HasHorizontalRespond())
            state.horizontalResponder = control;
    }
}

/// Buttons above the sky let the wheel through to it, panels don't. A strip that scrolls sideways
/// leaves it to the list around it.
Control* FindWheelTaker(Vector2 pos) {
    // Looks at the hits from the nearest on. One that has neither a taker nor a panel above it
    // lets the search go on to the next.
    for (const Control* hit : Current().controls.At(pos)) {
        Control* sideways = nullptr;
        for (const Node* node = hit->GetNode(); node; node = node->Parent()) {
            Control* control = Control::GetComponent(node);
            if (control && control->MouseControl() && control->TakesWheel()) {
                if (!control->HasHorizontalRespond())
                    return control;
                // Remembers the innermost sideways strip in case no other taker is found further
                // out.
                sideways = sideways ? sideways : control;
            }
            if (sideways && !node->Parent())
                return sideways;
            // A panel ends the whole search, even with null, so the wheel doesn't reach what lies
            // behind it.
            if (dynamic_cast<Panel*>(control))
                return sideways;
        }
    }
    return nullptr;
}

// --- Steps of a frame ---

bool IsAnythingUsed() {
    return Engine::Input::TouchCount() > 0 || Engine::Input::Button(0) ||
           Engine::Input::Button(1) || Engine::Input::AnyKeyDown() || Engine::Input::AnyKey() ||
           Engine::Input::Wheel() != 0;
}

bool IsPushTaken(Vector2 pos, Vector2 axes) {
    const std::vector<Control*> hit = Current().controls.At(pos);
    // Starts at the nearest hit and asks outwards until a control takes the push or a node has no
    // control.
    for (Control* control = hit.empty() ? nullptr : hit.front(); control;
         control = control->parent())
        if (control->OnPush(axes))
            return true;
    return false;
}

/// A stick drags like a finger that was pressed in the middle of the screen, unless a control there
/// knows better. False: nothing to do.
bool DragByAxes() {
    State& state = Current();
    const Vector2 axes = {Engine::Input::RawAxis("Horizontal"), Engine::Input::RawAxis("Vertical")};
    if (!IsZero(axes)) {
        const Vector2 middle = Vector2(Engine::Screen::Width(), Engine::Screen::Height()) / 2;
        // The first frame of a push ends what was going on and presses the middle of the screen.
        // If a control takes the push, nothing is pressed, and the moves below find no receiver
        // until the release.
        if (IsZero(state.previousDirection)) {
            state.previousDirection = axes;
            OnEnd();
            if (!IsPushTaken(middle, axes))
                OnBegin(middle);
        }
        // A stick held halfway gives 25 pixels a frame.
        const Vector2 way = axes * AxisSpeed;
        OnMove(middle, way, std::max(state.maxMoveDistance, way.Length()));
        return true;
    }
    if (IsZero(state.previousDirection))
        return false;
    // The release is reported once; from the next frame on the direction is zero and there is
    // nothing to do.
    state.previousDirection = {};
    MouseEnd();
    return true;
}

/// Whoever comes or goes moves nothing: no finger has come from where another one was.
void CompareFingers() {
    State& state = Current();
    const int count = Engine::Input::TouchCount();
    // An equal count isn't enough: one finger may lift while another lands in the same frame, and
    // the new one shows by its phase.
    bool isSame = count == state.touchCount;
    for (int i = 0; i < count; ++i)
        isSame = isSame && Engine::Input::GetTouch(i).Phase != Engine::TouchPhase::Began;
    if (isSame)
        return;
    state.touchCount = count;
    state.clickEnabled = state.clickEnabled && count < 2;
    state.mousePos.Clear();
    state.mousePos2.Clear();
}

void UpdateOneFinger() {
    State& state = Current();
    const Vector2 pos = Engine::Input::PointerPosition();
    if (state.mousePos.Count() == 0 && state.current && !state.current->HitTest(pos))
        OnEnd();  // Who pressed it has gone, and the finger that stays means something else.
    state.mousePos.Add(pos);
    // When one of two fingers lifts, the previous count is 2, so the gesture goes on without a
    // second beginning.
    if (state.mousePos.Count() == 1 && state.previousTouchCount == 0) {
        OnBegin(pos);
        state.previousTouchCount = 1;
    }
    // Needs two samples, and a pointer that rests sends no move.
    if (state.mousePos.Count() == 2 && !(pos == state.mousePos[0])) {
        const Vector2 way = pos - state.mousePos[0];
        if (Engine::Input::Button(0)) {
            // The way from the beginning alone may be short after a turn back, so the latest step
            // counts if it is longer.
            const float distance = std::max((pos - state.beginPos).Length(), way.Length());
            state.maxMoveDistance = std::max(state.maxMoveDistance, distance);
            OnMove(pos, way, distance);
        } else {
            OnMoveRight(pos, way);
        }
        state.previousTouchCount = 1;
    }
    if (Engine::Input::TouchCount() > 0 && Device::IsTouchPressureSupported()) {
        const Engine::Touch& touch = Engine::Input::GetTouch(0);
        On3dTouch(pos, touch.Pressure, touch.MaxPressure);
    }
}

void UpdateTwoFingers() {
    State& state = Current();
    const Engine::Touch touches[] = {Engine::Input::GetTouch(0), Engine::Input::GetTouch(1)};
    const Fingers pos = {touches[0].Position, touches[1].Position};
    const bool isFirst = state.mousePos2.Count() == 0;
    const Fingers previous = isFirst ? pos : state.mousePos2.Newest();
    state.mousePos2.Add(pos);
    // Two fingers that land together press the point halfway between them.
    if (isFirst && state.previousTouchCount == 0)
        OnBegin((pos[0] + pos[1]) / 2);

    // With no earlier sample to compare with, the first frame takes the step that the touches
    // report themselves.
    const Fingers ways = isFirst ? Fingers{touches[0].DeltaPosition, touches[1].DeltaPosition}
                                 : Fingers{pos[0] - previous[0], pos[1] - previous[1]};
    const float time = std::max(touches[0].DeltaTime, touches[1].DeltaTime);
    const auto either = [&](Engine::TouchPhase phase) {
        return touches[0].Phase == phase || touches[1].Phase == phase;
    };
    if (!IsZero(ways[0]) || !IsZero(ways[1])) {
        if (either(Engine::TouchPhase::Moved))
            OnMove2(pos, ways);
        // The speed is the last step by its time: 30 pixels in 0.02 seconds give 1500 pixels per
        // second. The test for time also guards the division.
        if (time > 0 && either(Engine::TouchPhase::Ended))
            OnSlide2(pos, {ways[0] / time, ways[1] / time});
    }
    state.previousTouchCount = 2;
}

}  // namespace

void Update() {
    State& state = Current();
    // While inactive, no input is read at all, and the time of the last activity stands still.
    if (!state.active)
        return;
    if (IsAnythingUsed()) {
        state.lastActivityTime = float(Engine::Time::RealSinceStart());
        if (!IsZero(std::exchange(state.previousDirection, {})))
            OnEnd();  // An arrow that is still held drags anew afterwards.
    } else if (state.previousTouchCount == 0 && DragByAxes()) {
        return;
    }
    if (const float notches = Engine::Input::Wheel())
        OnWheel(Engine::Input::PointerPosition(), notches);
    // Without a held button this runs in idle frames too; `MouseEnd` then finds no samples and
    // sends neither click nor slide.
    if (!Engine::Input::Button(0) && !Engine::Input::Button(1))
        return MouseEnd();
    CompareFingers();
    // Three or more fingers do nothing, but the gesture stays open until they are lifted.
    if (Engine::Input::TouchCount() < 2)
        UpdateOneFinger();
    else if (Engine::Input::TouchCount() == 2)
        UpdateTwoFingers();
}

// --- Registration ---

void Register(Control* control) {
    Current().controls.Add(control);
}

// The control hears no `OnEnd` here, only the loss of focus if it had it.
void Unregister(Control* control) {
    State& state = Current();
    state.controls.Remove(control);
    if (state.current == control)
        state.current = nullptr;
    if (state.scrolled == control)
        state.scrolled = nullptr;
    if (state.focus == control)
        SetFocus(nullptr);
}

void UnregisterAll() {
    Current().controls.Clear();
    Current().current = nullptr;
}

void RegisterPanel(ClippingPanel* panel) {
    Current().controls.AddPanel(panel);
}

void UnregisterPanel(ClippingPanel* panel) {
    Current().controls.RemovePanel(panel);
}

Control* CurrentControl() {
    return Current().current.Get();
}

Control* ScrolledControl() {
    return Current().scrolled.Get();
}

Control* FocusControl() {
    return Current().focus.Get();
}

void SetFocus(Control* control) {
    State& state = Current();
    const Ref<Control> old = state.focus;
    // Focus that moves to the same control or to one inside it isn't a loss for the old one. The
    // handler runs before the change, so `FocusControl` still returns the old control to it.
    if (old && !(control && IsBelow(control->GetNode(), old->GetNode())))
        Tell(old, "OnLoseFocus", [](Control& c) { c.OnLoseFocus(); });
    state.focus = control;
}

bool IsClickable(Vector2 pos) {
    const std::vector<Control*> hit = Current().controls.At(pos);
    if (hit.empty())
        return false;
    // Makes the same choice as `HitTest`, so the hand appears for the control that would get the
    // click.
    const Control* scrolled = FindScrolled(hit.front());
    return (scrolled->ScrollMousePriority() ? scrolled : hit.front())->AnswersClick(pos);
}

float LastActivityTime() {
    return Current().lastActivityTime;
}

bool Active() {
    return Current().active;
}

void SetActive(bool active) {
    Current().active = active;
    // Closes a running gesture at once, since `Update` will no longer do it.
    if (!active)
        OnEnd();
}

void ResetVerticalResponder() {
    // Acts only if the responder already owns the gesture; one that merely waits for a drag stays
    // in place.
    if (Current().current && Current().current == Current().verticalResponder)
        OnEnd();
}

void ResetHorizontalResponder() {
    if (Current().current && Current().current == Current().horizontalResponder)
        OnEnd();
}

Vector2 Track() {
    const State& state = Current();
    // A mouse without touches gives zero here as well.
    if (Engine::Input::TouchCount() != 1 || state.mousePos.Count() != 2)
        return {};
    return state.mousePos.Newest() - state.beginPos;
}

// --- Steps of a gesture ---

void HitTest(Vector2 pos) {
    State& state = Current();
    // Cleared before the search, so that a press on empty ground leaves nothing of the last
    // gesture.
    state.current = nullptr;
    state.scrolled = nullptr;
    state.verticalResponder = nullptr;
    state.horizontalResponder = nullptr;
    const std::vector<Control*> hit = state.controls.At(pos);
    if (hit.empty())
        return;
    Control* nearest = hit.front();
    state.current = nearest;
    state.scrolled = FindScrolled(nearest);
    FindResponders(nearest);
    // The scrolled control then gets the press and the click in place of the one under the finger.
    if (state.scrolled->ScrollMousePriority())
        state.current = state.scrolled;
}

void OnBegin(Vector2 pos) {
    State& state = Current();
    state.beginPos = pos;
    state.maxMoveDistance = 0;
    HitTest(pos);
    // A press that hits nothing leaves the focus where it is.
    if (!state.current)
        return;
    SetFocus(state.current.Get());
    Begin(state.current, pos);
}

void OnMove(Vector2 pos, Vector2 deltaPos, float moveDistance) {
    State& state = Current();
    // The first step with a clear direction decides: (2, 7) goes to the vertical responder and
    // drops the other two receivers, so a later sideways step moves nothing. Without a responder
    // for its direction a step goes to the scrolled control.
    if (state.verticalResponder && IsMoreVertical(deltaPos)) {
        Move(Ref(state.verticalResponder), pos, deltaPos, moveDistance);
        state.horizontalResponder = nullptr;
        state.scrolled = nullptr;
    } else if (state.horizontalResponder && IsMoreHorizontal(deltaPos)) {
        Move(Ref(state.horizontalResponder), pos, deltaPos, moveDistance);
        state.verticalResponder = nullptr;
        state.scrolled = nullptr;
    } else {
        Move(Ref(state.scrolled), pos, deltaPos, moveDistance);
    }
}

void OnMoveRight(Vector2 pos, Vector2 deltaPos) {
    Tell(Ref(Current().scrolled), "OnMoveRight", [&](Control& c) { c.OnMoveRight(pos, deltaPos); });
}

void OnMove2(const Fingers& pos, const Fingers& deltaPos) {
    Tell(Ref(Current().current), "OnMove2", [&](Control& c) { c.OnMove2(pos, deltaPos); });
}

void OnClick(Vector2 pos, float clickDistance) {
    const Ref<Control> current = Current().current;
    // A distance equal to the limit is no longer a click.
    if (current && clickDistance < current->ClickLimit())
        Tell(current, "OnClick", [&](Control& c) { c.OnClick(pos); });
}

void OnSlide(Vector2 pos, Vector2 deltaPos, float deltaTime) {
    State& state = Current();
    // True: it took the fling, and the gesture if it was somebody else's.
    const auto respond = [&](const Ref<Control> responder, bool isItsDirection) {
        // The owner of the gesture takes the fling in any direction, another responder only in its
        // own.
        if (!responder || (responder != state.current && !isItsDirection))
            return false;
        Slide(responder, pos, deltaPos, deltaTime);
        // Asked again after the call, because the handler may have ended the gesture.
        if (responder && state.current && responder != state.current)
            HandOver(responder, pos);
        return true;
    };
    if (respond(state.verticalResponder, IsMoreVertical(deltaPos))) {
        state.horizontalResponder = nullptr;
        state.scrolled = nullptr;
    } else if (respond(state.horizontalResponder, IsMoreHorizontal(deltaPos))) {
        state.verticalResponder = nullptr;
        state.scrolled = nullptr;
    } else if (const Ref<Control> scrolled = state.scrolled) {
        Slide(scrolled, pos, deltaPos, deltaTime);
        // The new owner hears `OnBegin` after its slide; the `OnEnd` that closes the gesture in
        // `MouseEnd` then goes to it.
        if (scrolled && scrolled != state.current)
            HandOver(scrolled, pos);
    }
}

void OnSlide2(const Fingers& pos, const Fingers& speed) {
    Tell(Ref(Current().current), "OnSlide2", [&](Control& c) { c.OnSlide2(pos, speed); });
}

void On3dTouch(Vector2 pos, float pressure, float maxPressure) {
    Tell(Ref(Current().current), "On3DTouch",
         [&](Control& c) { c.On3DTouch(pos, pressure, maxPressure); });
}

void OnWheel(Vector2 pos, float notches) {
    if (const Ref<Control> taker = FindWheelTaker(pos))
        Tell(taker, "OnWheel", [&](Control& c) { c.OnWheel(notches); });
}

void OnEnd() {
    State& state = Current();
    // The control is told while the state still names it; the references are emptied afterwards.
    End(Ref(state.current));
    state.current = nullptr;
    state.scrolled = nullptr;
    state.verticalResponder = nullptr;
    state.horizontalResponder = nullptr;
}

void MouseEnd() {
    State& state = Current();
    if (Engine::Input::TouchCount() <= 1 && state.mousePos.Count() > 0) {
        // Copies: a handler may start something new.
        const Samples<Vector2> positions = state.mousePos;
        const Vector2 begin = state.beginPos;
        // Two samples are enough, even at the same place. A finger that rested before it was
        // lifted therefore slides with a way of zero.
        const bool moved = positions.Count() == 2;
        const Vector2 way = moved ? positions[1] - positions[0] : Vector2{};
        const float distance = moved ? std::max((begin - positions[1]).Length(), way.Length()) : 0;
        // The greatest distance of the whole gesture counts, and the click goes to where it began.
        if (state.clickEnabled && state.previousTouchCount == 1)
            OnClick(begin, std::max(distance, state.maxMoveDistance));
        if (moved)
            OnSlide(positions[1], way, Engine::Time::Delta());
    }
    OnEnd();
    // Reset after the handlers, so that the next press counts as a new gesture with clicks
    // allowed.
    state.previousTouchCount = 0;
    state.clickEnabled = true;
    state.touchCount = 0;
    state.mousePos.Clear();
    state.mousePos2.Clear();
}

}  // namespace Corvane::Interface::MouseManager
