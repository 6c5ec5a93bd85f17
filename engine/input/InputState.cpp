/*
 * Queued events become the state of one frame here. BeginFrame clears what the last frame ended,
 * hands waiting events in order to the Take overloads until one returns false, and lets
 * ShowFingers turn the fingers into touches. An event that returns false stays at the front of the
 * queue, so it and those behind it come later in the same order. Mouse and touch screen share the
 * list of fingers, and the getters read what BeginFrame left behind.
 */
#include "engine/input/InputState.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"

namespace Engine {

using namespace InputEvents;

namespace {

// Fingers that the mouse stands for; real ones have numbers from FirstRealFinger.
constexpr int MouseFinger = 0;
constexpr int MirrorFinger = 1;
// The device's finger 0 becomes 10 here, so it can't meet the mouse's 0 and 1.
constexpr int FirstRealFinger = 10;

constexpr Vector2 PinchReach = {100, 0};  // From the middle of a pinch to its fingers.
constexpr float MostNotches = 30;         // That one event may bring
constexpr float NotchesOfAPage = 3;       // For Page Up and Page Down
constexpr float PushOfAKey = 0.12f;       // Of a stick that is held all the way

// Initialized for its side effect: it puts BeginFrame into the input step of the frame.
const bool joined = Runtime::AtStep(
    FrameStep::Input, [] { InputState::Current().BeginFrame(Time::UnscaledDelta()); });

constexpr float DeadZone = 0.2f;  // Sticks never rest quite in the middle.

// Values beyond the zone aren't rescaled: 0.19 gives 0, but 0.2 stays 0.2.
float WithoutDeadZone(float value) {
    return std::abs(value) < DeadZone ? 0 : value;
}

float Stronger(float a, float b) {
    return std::abs(a) > std::abs(b) ? a : b;
}

/// These push like a stick, and aren't keys that somebody holds.
bool IsArrow(Key key) {
    return key == Key::Left || key == Key::Right || key == Key::Up || key == Key::Down;
}

}  // namespace

InputState& InputState::Current() {
    static auto& state = Application::PerRun<InputState>();
    return state;
}

void InputState::BeginFrame(float deltaTime) {
    // Must come before the clean-up below, since it tells whether the frame just shown had
    // anything pressed. A finger that was shown as ended still counts.
    heldBefore_ = !fingers_.empty() || rightDown_ || rightPressed_;
    std::erase_if(fingers_, [](const Finger& finger) {
        return finger.phase == TouchPhase::Ended || finger.phase == TouchPhase::Canceled;
    });
    rightPressed_ = false;
    keysDown_.clear();
    keysUp_.clear();
    wheel_ = 0;

    for (; !waiting_.empty(); waiting_.pop_front()) {
        Waiting& next = waiting_.front();
        // The flag is set before the call, so an event that has to wait meets the filter just
        // once. The filter may add events: push_back on a deque leaves the reference to this one
        // valid.
        if (!std::exchange(next.filtered, true) && Filter && Filter(next.event))
            continue;
        if (!Take(next.event))
            break;
    }
    ShowFingers(deltaTime);
}

void InputState::ShowFingers(float deltaTime) {
    touches_.clear();
    for (Finger& finger : fingers_) {
        Vector2 delta;
        // A new finger skips this for one frame and shows its press, whatever came since. Pressed
        // at 10, moved to 15 and released within a frame, it is Began at 10, then Ended at 15 with
        // a delta of 5. A canceled one stays where it was.
        if (finger.phase != TouchPhase::Canceled && !std::exchange(finger.isNew, false)) {
            delta = finger.target - finger.position;
            finger.position = finger.target;
            const bool moved = delta.x != 0 || delta.y != 0;
            finger.phase = finger.released ? TouchPhase::Ended
                           : moved         ? TouchPhase::Moved
                                           : TouchPhase::Stationary;
        }
        touches_.push_back({finger.id, finger.position, delta, deltaTime, finger.phase});
    }
}

Vector2 InputState::PointerPosition() const {
    // Touches come first because mouse_ may already be ahead of the place that a new finger shows.
    return touches_.empty() ? mouse_ : touches_.front().Position;
}

bool InputState::Button(int number) const {
    if (number == 0)
        return !touches_.empty();
    // rightPressed_ keeps a click visible whose press and release came in the same frame.
    return number == 1 && (rightDown_ || rightPressed_);
}

bool InputState::AnyKey() const {
    return !std::ranges::all_of(keysHeld_, IsArrow) || AnyKeyDown();
}

bool InputState::AnyKeyDown() const {
    return !std::ranges::all_of(keysDown_, IsArrow);
}

Vector2 InputState::Axes() const {
    const auto held = [this](Key key) { return KeyHeld(key) ? PushOfAKey : 0; };
    Vector2 axes{held(Key::Right) - held(Key::Left), held(Key::Up) - held(Key::Down)};
    for (const auto& [id, gamepad] : gamepads_) {
        const Vector2 stick = {WithoutDeadZone(gamepad.stick.x), WithoutDeadZone(gamepad.stick.y)};
        // Each axis goes to whoever pushes hardest: with the right arrow at 0.12 and a stick at
        // −0.5, the result is −0.5. Opposite arrows cancel out.
        axes.x = Stronger(axes.x, Stronger(stick.x, gamepad.pad.x));
        axes.y = Stronger(axes.y, Stronger(stick.y, gamepad.pad.y));
    }
    return axes;
}

bool InputState::MayPress() const {
    const bool holds =
        rightDown_ || std::any_of(fingers_.begin(), fingers_.end(), [](auto& finger) {
            return !finger.released && finger.phase != TouchPhase::Canceled;
        });
    // A press may join others that are still held, as in a pinch. Otherwise the last frame must
    // have been empty and this one too so far, which gives gestures their frame with nothing
    // pressed.
    return holds || (!heldBefore_ && fingers_.empty() && !rightPressed_);
}

InputState::Finger* InputState::FindFinger(int id) {
    const auto found = std::find_if(fingers_.begin(), fingers_.end(),
                                    [&](const Finger& finger) { return finger.id == id; });
    return found == fingers_.end() ? nullptr : &*found;
}

bool InputState::IsDown(int id) {
    // After a true result the caller lets its press wait, until this finger has been shown as
    // ended and erased.
    Release(id);  // Its release got lost, if it didn't come.
    return FindFinger(id);
}

void InputState::Move(int id, Vector2 position) {
    if (Finger* finger = FindFinger(id); finger && !finger->released)
        finger->target = position;
}

void InputState::Release(int id) {
    if (Finger* finger = FindFinger(id))
        finger->released = true;
}

bool InputState::Take(const Any& event) {
    // Each type in Any needs an overload of its own. Without one, the event would convert back to
    // Any and this would call itself forever.
    return std::visit([this](const auto& one) { return Take(one); }, event);
}

bool InputState::Take(const PointerMoved& event) {
    mouse_ = event.position;
    Move(MouseFinger, mouse_);
    // Reflects the mouse at mirror_. Move ignores fingers that aren't there or are released, so
    // this needs no check for a pinch.
    Move(MirrorFinger, mirror_ * 2 - mouse_);
    return true;
}

bool InputState::Take(const ButtonPressed& event) {
    // Whatever returns false is taken again next frame, so the pointer and buttons change only
    // after this check.
    if (!MayPress() || (event.button == 0 && IsDown(MouseFinger)))
        return false;
    mouse_ = event.position;
    if (event.button == 1)
        rightDown_ = rightPressed_ = true;
    if (event.button == 0) {
        Press(MouseFinger, mouse_);
        if (event.modifiers.control) {
            // With the press at (400, 300), the middle is (300, 300) and the second finger starts
            // at (200, 300).
            mirror_ = mouse_ - PinchReach;
            Press(MirrorFinger, mirror_ * 2 - mouse_);
        }
    }
    return true;
}

bool InputState::Take(const ButtonReleased& event) {
    // Moves first, because a released finger no longer follows.
    Take(PointerMoved{event.position});
    if (event.button == 1)
        rightDown_ = false;
    if (event.button == 0) {
        Release(MouseFinger);
        Release(MirrorFinger);
    }
    return true;
}

bool InputState::Take(const WheelTurned& event) {
    if (rightDown_ ||
        !std::ranges::all_of(fingers_, [](const Finger& finger) { return finger.released; }))
        return true;  // The hand is busy with something else.
    // Here the fingers are released but still to be shown as ended, so the wheel waits for them to
    // go.
    if (!fingers_.empty())
        return false;
    mouse_ = event.position;
    // The limit holds for each event; several in a frame may add up to more.
    wheel_ += std::clamp(event.steps, -MostNotches, MostNotches);
    return true;
}

bool InputState::Take(const FingerPressed& event) {
    if (!MayPress() || IsDown(FirstRealFinger + event.finger))
        return false;
    Press(FirstRealFinger + event.finger, event.position);
    return true;
}

bool InputState::Take(const FingerMoved& event) {
    Move(FirstRealFinger + event.finger, event.position);
    return true;
}

bool InputState::Take(const FingerReleased& event) {
    Move(FirstRealFinger + event.finger, event.position);
    Release(FirstRealFinger + event.finger);
    mouse_ = event.position;
    return true;
}

bool InputState::Take(const KeyPressed& event) {
    // Repeats of a held key don't count as pressed again, though they do turn the wheel below. If
    // the wheel has to wait, this event returns next frame, and the key isn't reported as down
    // twice.
    if (keysHeld_.insert(event.key).second)
        keysDown_.insert(event.key);
    if (event.key == Key::PageUp || event.key == Key::PageDown)
        return Take(
            WheelTurned{mouse_, event.key == Key::PageUp ? NotchesOfAPage : -NotchesOfAPage});
    return true;
}

bool InputState::Take(const KeyReleased& event) {
    // A key that FocusLost has already cleared gives no KeyUp when its release arrives later.
    if (keysHeld_.erase(event.key))
        keysUp_.insert(event.key);
    return true;
}

bool InputState::Take(const StickMoved& event) {
    gamepads_[event.gamepad].stick = event.position;
    return true;
}

bool InputState::Take(const PadPressed& event) {
    gamepads_[event.gamepad].pad = event.direction;
    return true;
}

bool InputState::Take(const GamepadLost& event) {
    // Otherwise the last push of the lost gamepad would stay in Axes.
    gamepads_.erase(event.gamepad);
    return true;
}

/// Nobody saw the keys come up, so nothing that waits for it happens.
bool InputState::Take(const FocusLost&) {
    // They are shown once more as canceled, and the next BeginFrame erases them.
    for (Finger& finger : fingers_)
        finger.phase = TouchPhase::Canceled;
    rightDown_ = false;
    keysHeld_.clear();
    return true;
}

}  // namespace Engine
