/*
 * Feeds events straight into an input state and checks what a program sees after each BeginFrame.
 * Events are added first, and the next BeginFrame turns them into touches, buttons, keys, wheel
 * and axes. Whole gestures are checked through the watcher's text, single frames by asking the
 * state itself.
 */
#include "engine/input/InputState.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/engine/input/GestureWatcher.h"

namespace Engine {
namespace {

using namespace InputEvents;
using testing::ElementsAre;

constexpr float FrameTime = 0.02f;

/// What a watcher sees when these events come before each frame, and then nothing for a while.
std::vector<std::string> Watch(const std::vector<std::vector<Any>>& frames) {
    InputState input;
    GestureWatcher watcher;
    // The 40 frames without events give held-back ones time to come out, such as the second of two
    // clicks that arrived together.
    for (size_t i = 0; i < frames.size() + 40; ++i) {
        if (i < frames.size()) {
            for (const Any& event : frames[i])
                input.Add(event);
        }
        input.BeginFrame(FrameTime);
        watcher.Watch(input);
    }
    return watcher.Trace;
}

// The left button; Ctrl is the second of the modifiers.
ButtonPressed Press(float x, float y, bool control = false) {
    return {0, {x, y}, {false, control}};
}

TEST(InputState, MouseIsAFinger) {
    // Pressed, moved and released between two frames: still begins where the press was.
    EXPECT_THAT(Watch({{Press(5, 6), ButtonReleased{0, {5, 6}}}}),
                ElementsAre("begin 5,6", "end moved 0,0 fling 0,0"));
    // Move and release fall into one step from 5 to 9, so the whole way of 4 is also the fling.
    EXPECT_THAT(Watch({{Press(5, 6), PointerMoved{{8, 6}}, ButtonReleased{0, {9, 6}}}}),
                ElementsAre("begin 5,6", "end moved 4,0 fling 4,0"));
    // Two quick clicks stay two.
    EXPECT_THAT(
        Watch({{Press(5, 6), ButtonReleased{0, {5, 6}}, Press(7, 6), ButtonReleased{0, {7, 6}}}}),
        ElementsAre("begin 5,6", "end moved 0,0 fling 0,0", "begin 7,6",
                    "end moved 0,0 fling 0,0"));
    // The pointer rests at 30 before the release, so nothing is left of the earlier step of 20.
    EXPECT_THAT(Watch({{Press(0, 0)},
                       {PointerMoved{{10, 0}}},
                       {PointerMoved{{30, 0}}},
                       {},
                       {ButtonReleased{0, {30, 0}}}}),
                ElementsAre("begin 0,0", "end moved 30,0 fling 0,0"));
    // The right button is no finger.
    EXPECT_THAT(Watch({{ButtonPressed{1, {5, 6}, {}}, ButtonReleased{1, {5, 6}}}}),
                ElementsAre("begin 5,6", "end moved 0,0 fling 0,0"));
}

TEST(InputState, LastFrameOfAFingerStillCounts) {
    InputState input;
    input.Add(FingerPressed{7, {10, 10}});
    input.BeginFrame(FrameTime);
    EXPECT_EQ(input.Touches().at(0).Phase, TouchPhase::Began);
    // Both events fall into one frame, and the change covers them together: from 10 to 25 is 15.
    input.Add(FingerMoved{7, {20, 10}});
    input.Add(FingerReleased{7, {25, 10}});
    input.BeginFrame(FrameTime);
    const Touch last = input.Touches().at(0);
    EXPECT_EQ(last.Phase, TouchPhase::Ended);
    EXPECT_EQ(last.DeltaPosition, (Vector2{15, 0}));
    // The finger still counts as pressed in the frame in which it ends, so a program can read its
    // last place; it is gone one frame later.
    EXPECT_TRUE(input.Button(0));
    EXPECT_EQ(input.PointerPosition(), (Vector2{25, 10}));
    input.BeginFrame(FrameTime);
    EXPECT_TRUE(input.Touches().empty());
    EXPECT_FALSE(input.Button(0));
}

TEST(InputState, TwoFingers) {
    const Any left = FingerPressed{0, {100, 50}}, right = FingerPressed{1, {200, 50}};
    // The gesture begins midway between the fingers, at 150. They go from 100 to 200 pixels apart,
    // hence 2.00.
    EXPECT_THAT(Watch({{left, right},
                       {FingerMoved{0, {50, 50}}, FingerMoved{1, {250, 50}}},
                       {FingerReleased{0, {50, 50}}, FingerReleased{1, {250, 50}}}}),
                ElementsAre("begin 150,50", "end spread 2.00"));
    // One after the other: the second goes on alone, and it was never a click.
    EXPECT_THAT(
        Watch(
            {{left}, {right}, {FingerReleased{0, {100, 50}}}, {}, {FingerReleased{1, {200, 50}}}}),
        ElementsAre("begin 100,50", "end spread 1.00"));
}

TEST(InputState, WheelAndPageKeysCountNotchesWhileNoFingerIsDown) {
    InputState input;
    // One frame with these events; gives the notches that the frame reports.
    const auto after = [&](std::vector<Any> events) {
        for (Any& event : events)
            input.Add(std::move(event));
        input.BeginFrame(FrameTime);
        return input.Wheel();
    };
    // Notches within a frame add up, and the pointer goes to where the last one was turned.
    EXPECT_EQ(after({WheelTurned{{300, 50}, 1}, WheelTurned{{300, 60}, 0.5f}}), 1.5f);
    EXPECT_EQ(input.PointerPosition(), (Vector2{300, 60}));
    EXPECT_EQ(after({}), 0);
    EXPECT_EQ(after({KeyPressed{Key::PageDown, {}}}), -3);
    // The last value marks a repeat of a held key, which scrolls by the same three notches again.
    EXPECT_EQ(after({KeyPressed{Key::PageDown, {}, true}}), -3);
    after({KeyReleased{Key::PageDown}, Press(5, 6)});
    // A notch turned while the finger stays down is lost for good: the last check finds 1, not 2.
    EXPECT_EQ(after({WheelTurned{{5, 6}, 1}}), 0);
    // A notch right after a click comes when the finger is gone.
    EXPECT_EQ(after({ButtonReleased{0, {5, 6}}, WheelTurned{{5, 6}, 1}}), 0);
    EXPECT_EQ(after({}), 1);
}

TEST(InputState, ArrowKeysPushTheAxesAndAreNoHeldKeys) {
    InputState input;
    input.Add(KeyPressed{Key::Left, {}});
    input.Add(KeyPressed{Key::Up, {}});
    input.BeginFrame(FrameTime);
    EXPECT_LT(input.Axes().x, 0);
    EXPECT_GT(input.Axes().y, 0);
    // The arrows can still be asked for by name, but they don't count as "any key".
    EXPECT_FALSE(input.AnyKey() || input.AnyKeyDown());
    EXPECT_TRUE(input.KeyDown(Key::Left));
    input.Add(KeyReleased{Key::Left});
    input.Add(KeyReleased{Key::Up});
    input.BeginFrame(FrameTime);
    // Back to exactly zero in the frame of the release, with no slow return.
    EXPECT_EQ(input.Axes(), (Vector2{0, 0}));
}

// The centre lies 100 pixels left of the press and stays there, with the second finger mirrored
// across it: 300 and 100 become 350 and 50.
TEST(InputState, ControlAndDragIsAPinch) {
    // The fingers begin 200 pixels apart; 50 to the right brings each 50 further out.
    EXPECT_THAT(
        Watch({{Press(300, 50, true)}, {PointerMoved{{350, 50}}}, {ButtonReleased{0, {350, 50}}}}),
        ElementsAre("begin 200,50", "end spread 1.50"));
}

TEST(InputState, Keys) {
    InputState input;
    input.Add(KeyPressed{Key::A, {}});
    input.Add(KeyReleased{Key::A});
    input.BeginFrame(FrameTime);
    // A key that went down and up between two frames counts as pressed, released and held for one
    // frame, so a short stroke isn't missed.
    EXPECT_TRUE(input.KeyDown(Key::A) && input.KeyUp(Key::A) && input.KeyHeld(Key::A));
    EXPECT_TRUE(input.AnyKey() && input.AnyKeyDown());
    input.BeginFrame(FrameTime);
    EXPECT_FALSE(input.KeyDown(Key::A) || input.KeyUp(Key::A) || input.AnyKey());

    input.Add(KeyPressed{Key::Escape, {}});
    input.BeginFrame(FrameTime);
    // A repeat keeps the key held but is no new press.
    input.Add(KeyPressed{Key::Escape, {}, true});
    input.BeginFrame(FrameTime);
    EXPECT_TRUE(input.KeyHeld(Key::Escape));
    EXPECT_FALSE(input.KeyDown(Key::Escape));
}

TEST(InputState, LosingTheFocusReleasesEverything) {
    InputState input;
    input.Add(Press(5, 6));
    input.Add(KeyPressed{Key::Escape, {}});
    input.BeginFrame(FrameTime);
    input.Add(FocusLost{});
    input.BeginFrame(FrameTime);
    // Canceled and not Ended, so that a program can tell this from a finger that was lifted.
    EXPECT_EQ(input.Touches().at(0).Phase, TouchPhase::Canceled);
    EXPECT_FALSE(input.KeyHeld(Key::Escape));
    EXPECT_FALSE(input.KeyUp(Key::Escape));  // It would go back a screen.
    // The late release belongs to a press that is already over and must not bring a touch back.
    input.Add(ButtonReleased{0, {5, 6}});
    input.BeginFrame(FrameTime);
    EXPECT_TRUE(input.Touches().empty());
}

TEST(InputState, GamepadsComeAndGo) {
    InputState input;
    input.Add(StickMoved{1, {0.15f, -0.7f}});
    input.Add(PadPressed{2, {-1, 0}});
    input.BeginFrame(FrameTime);
    // The devices aren't simply added, which would give -0.85 for x: the pad decides x, while y
    // still comes from the stick.
    EXPECT_EQ(input.Axes(), (Vector2{-1, -0.7f}));
    // A lost device sends no release, so its last position has to go with it, or the axes would
    // stay pushed.
    input.Add(GamepadLost{2});
    input.Add(GamepadLost{1});
    input.BeginFrame(FrameTime);
    EXPECT_EQ(input.Axes(), (Vector2{0, 0}));
}

}  // namespace
}  // namespace Engine
