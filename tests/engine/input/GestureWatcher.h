/*
 * Turns the input state of successive frames into short lines of text, so that tests can compare
 * whole gestures. Watch has to be called once after each frame begins; the gesture in progress is
 * kept between calls and written out when nothing is pressed any more.
 */
#pragma once

#include <fmt/format.h>

#include <cmath>
#include <optional>
#include <string>
#include <vector>

#include "engine/input/InputState.h"

namespace Engine {

/// Follows the pointer the way the interface does: a gesture begins with the first frame that has
/// something pressed and ends with the first that has nothing.
class GestureWatcher {
public:
    std::vector<std::string> Trace;

    void Watch(const InputState& input) {
        if (!input.Button(0) && !input.Button(1))
            return End();
        const auto& touches = input.Touches();
        // Any other number of touches follows the pointer, as does the right button, which makes
        // no touch.
        if (touches.size() == 2)
            WatchTwo(touches[0], touches[1]);
        else
            WatchOne(input.PointerPosition());
    }

private:
    struct Gesture {
        bool twoFingers = false;
        float spread = 1;
        Vector2 last, way, fling;
    };

    /// Without what rounding adds.
    static std::string Show(Vector2 v) {
        // Adding 0 turns a negative zero into a plain one, which would otherwise print as "-0".
        return fmt::format("{:g},{:g}", std::round(v.x * 100) / 100 + 0,
                           std::round(v.y * 100) / 100 + 0);
    }

    /// True in the first frame.
    bool Begin(Vector2 place) {
        if (gesture_)
            return false;
        gesture_ = Gesture{false, 1, place, {}, {}};
        Trace.push_back("begin " + Show(place));
        return true;
    }

    void WatchOne(Vector2 place) {
        if (!Begin(place)) {
            // Overwritten in each frame, so at the end it holds the last step alone; a pointer
            // that rested before its release gives 0.
            gesture_->fling = place - gesture_->last;
            gesture_->way += gesture_->fling;
        }
        gesture_->last = place;
    }

    void WatchTwo(const Touch& a, const Touch& b) {
        const Vector2 now = b.Position - a.Position;
        // Taking back both moves gives the distance one frame ago: fingers now 200 apart that each
        // moved 50 outwards were 100 apart, a factor of 2.
        const Vector2 before = now - (b.DeltaPosition - a.DeltaPosition);
        if (!Begin((a.Position + b.Position) / 2))
            gesture_->spread *= now.Length() / before.Length();
        // Stays set when one finger leaves, so the gesture still ends as a spread and not as a
        // move.
        gesture_->twoFingers = true;
    }

    void End() {
        if (!gesture_)
            return;
        const auto& [twoFingers, spread, last, way, fling] = *gesture_;
        Trace.push_back(twoFingers ? fmt::format("end spread {:.2f}", spread)
                                   : "end moved " + Show(way) + " fling " + Show(fling));
        gesture_.reset();
    }

    std::optional<Gesture> gesture_;
};

}  // namespace Engine
