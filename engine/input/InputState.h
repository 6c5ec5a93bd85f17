#pragma once

#include <deque>
#include <functional>
#include <map>
#include <set>
#include <vector>

#include "engine/input/Input.h"
#include "engine/input/InputEvent.h"

namespace Engine {

/// Turns what devices and scripts report into the state that `Input` shows for a frame.
///
/// Whoever watches for gestures sees one end by the first frame with nothing pressed. So such a
/// frame always lies between a release and the next press, however quickly they follow.
class InputState {
public:
    static InputState& Current();

    void Add(InputEvents::Any event) { waiting_.push_back({std::move(event)}); }
    /// Takes over the events since the last frame. Seconds since then.
    void BeginFrame(float deltaTime);

    /// Sees every event first; one for which it says true goes no further.
    std::function<bool(const InputEvents::Any&)> Filter;

    const std::vector<Touch>& Touches() const { return touches_; }
    Vector2 PointerPosition() const;
    bool Button(int number) const;
    float Wheel() const { return wheel_; }
    bool AnyKey() const;
    bool AnyKeyDown() const;
    bool KeyDown(Key key) const { return keysDown_.contains(key); }
    bool KeyUp(Key key) const { return keysUp_.contains(key); }
    bool KeyHeld(Key key) const { return keysHeld_.contains(key) || keysDown_.contains(key); }
    /// Horizontal and vertical.
    Vector2 Axes() const;

private:
    struct Waiting {
        InputEvents::Any event;
        bool filtered = false;
    };
    struct Finger {
        int id;
        Vector2 position;
        Vector2 target;  // Where it is by now; its first frame shows the place of the press.
        TouchPhase phase = TouchPhase::Began;
        bool isNew = true;
        bool released = false;
    };
    struct Gamepad {
        Vector2 stick;
        Vector2 pad;
    };
    /// False: the event has to wait for the next frame.
    bool Take(const InputEvents::Any& event);
    bool Take(const InputEvents::PointerMoved& event);
    bool Take(const InputEvents::ButtonPressed& event);
    bool Take(const InputEvents::ButtonReleased& event);
    bool Take(const InputEvents::WheelTurned& event);
    bool Take(const InputEvents::FingerPressed& event);
    bool Take(const InputEvents::FingerMoved& event);
    bool Take(const InputEvents::FingerReleased& event);
    bool Take(const InputEvents::KeyPressed& event);
    bool Take(const InputEvents::KeyReleased& event);
    bool Take(const InputEvents::TextTyped&) { return true; }
    bool Take(const InputEvents::TextComposed&) { return true; }
    bool Take(const InputEvents::StickMoved& event);
    bool Take(const InputEvents::PadPressed& event);
    bool Take(const InputEvents::GamepadLost& event);
    bool Take(const InputEvents::FocusLost&);

    bool MayPress() const;
    Finger* FindFinger(int id);
    bool IsDown(int id);
    void Press(int id, Vector2 position) { fingers_.push_back({id, position, position}); }
    void Move(int id, Vector2 position);
    void Release(int id);
    void ShowFingers(float deltaTime);

    std::deque<Waiting> waiting_;
    std::vector<Finger> fingers_;
    std::vector<Touch> touches_;
    Vector2 mouse_;
    float wheel_ = 0;  // Notches in this frame
    Vector2 mirror_;   // Ctrl+drag: the second finger mirrors the first one at this point.

    bool rightDown_ = false;
    bool rightPressed_ = false;  // In this frame.
    bool heldBefore_ = false;    // Anything was pressed in the last frame.

    std::set<Key> keysHeld_;
    std::set<Key> keysDown_;
    std::set<Key> keysUp_;
    std::map<int, Gamepad> gamepads_;
};

}  // namespace Engine
