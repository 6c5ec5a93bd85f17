/*
 * Feeds swipes to a MouseToDPadControl and records the D-pad presses that come out as a string of
 * letters. A swipe runs from OnBegin through OnMove to OnEnd, and presses may come while moving or
 * only at the end. Last, it checks that a pad with a retranslator passes the movement on instead.
 */
#include "app/core/input/MouseToDPadControl.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/HardwareInputManager.h"

using namespace Engine;
using namespace Corvane::Interface;

namespace Corvane::Kelvara2 {
namespace {

struct Follower : Control {
    void OnMove(Vector2, Vector2 deltaPos) override { way += deltaPos; }
    Vector2 way;
};

}  // namespace

TEST(TouchPad, MakesPressesOutOfSwipes) {
    Runtime runtime(FixedTime(1000, 500));
    auto& pad = *Node::Create("Pad")->Add<MouseToDPadControl>();
    runtime.Step();
    std::string presses;
    // The letters follow the numeric order of DPad, so the string has to change along with that
    // enum.
    const Subscription pressed = HardwareInputManager::DPadPressed().Add(
        [&](DPad direction) { presses += "UDLR"[int(direction)]; });
    struct Case {
        const char* name;
        Vector2 step;
        int steps;
        const char* whileMoving;
        const char* atTheEnd;
    };
    // Ten steps of -15 make -150, which is not enough for a press on the way but gives L on
    // release, while 90 gives nothing even then. Negative y means down, and an equal diagonal has
    // no clear direction.
    const Case cases[] = {
        {"one long move", {250, 0}, 1, "R", "R"}, {"a very long one", {600, 0}, 1, "RR", "RR"},
        {"half the way", {-15, 1}, 10, "", "L"},  {"too short", {90, 0}, 1, "", ""},
        {"down", {10, -110}, 1, "D", "D"},        {"slanting", {300, 300}, 1, "", ""}};
    for (const Case& c : cases) {
        presses.clear();
        pad.OnBegin({});
        for (int i = 0; i < c.steps; ++i)
            pad.OnMove({}, c.step);
        EXPECT_EQ(presses, c.whileMoving) << c.name;
        EXPECT_TRUE(HardwareInputManager::BlockDPadBorderPress());
        pad.OnEnd();
        EXPECT_EQ(presses, c.atTheEnd) << c.name;
        EXPECT_FALSE(HardwareInputManager::BlockDPadBorderPress());
    }

    presses.clear();
    Follower follower;
    pad.actionRetranslator = &follower;
    // The same move pressed R in the first case; now it must reach the follower alone.
    pad.OnMove({}, {250, 0});
    pad.OnEnd();
    EXPECT_EQ(follower.way.x, 250);
    EXPECT_EQ(presses, "");
}

}  // namespace Corvane::Kelvara2
