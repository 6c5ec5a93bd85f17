/*
 * Moves a Spinner by setting its position and speed or by dragging it, and checks where it comes
 * to rest. Positions are in points and speeds in points a second, so a drag in pixels is halved on
 * this screen.
 */
#include "ui/toolkit/drawing/Spinner.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"

namespace Corvane::Interface {
namespace {

/// Two pixels a point, 50 frames a second.
class SpinnerTest : public testing::Test {
protected:
    SpinnerTest() : runtime_(FixedTime(2560, 1440, 96)) {
        spinner_ = Engine::Node::Create("Spinner")->Add<Spinner>();
        runtime_.Step();
    }

    void Run(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }

    Engine::Runtime runtime_;
    Spinner* spinner_;
};

TEST_F(SpinnerTest, RestsAtAStep) {
    struct Case {
        double position;
        double speed;
        double target;
    };
    spinner_->discretization = 80;
    // Expected targets agree with coasting v² / (2 × 600) points and then taking the nearest
    // multiple of 80. From 0 at 600 that is 300, so 320. 120 lies midway between two steps, where
    // 2 points either way decide.
    for (const Case& c : {Case{120, 50, 160},
                          {120, -50, 80},
                          {158, 10, 160},
                          {158, -10, 160},
                          {161, 0, 160},
                          {0, 600, 320}}) {
        spinner_->sliderPos = c.position;
        spinner_->sliderSpeed = c.speed;
        EXPECT_EQ(spinner_->InertionTarget(), c.target) << c.position << " " << c.speed;
        if (c.speed == 0)
            continue;
        // Eight seconds, ample for coming to rest. The position must then equal the target
        // exactly.
        Run(400);
        EXPECT_EQ(spinner_->sliderPos, c.target) << c.position << " " << c.speed;
        EXPECT_EQ(spinner_->sliderSpeed, 0);
    }
}

TEST_F(SpinnerTest, FollowsTheFingerAndCoasts) {
    double change = 0;
    spinner_->OnChanged.Set([&](Spinner*, double, double by) { change = by; });
    spinner_->OnMove({}, {0, 30});
    EXPECT_EQ(spinner_->sliderPos, 15);
    EXPECT_EQ(change, 15);
    // 15 points in a frame of 0.02 s.
    EXPECT_NEAR(spinner_->sliderSpeed, 750, 1e-3);
    Run(1);
    EXPECT_NEAR(spinner_->sliderSpeed, 738, 1e-3);  // 600 points a second less each second
    // The frame moves at the mean of its first and last speed, (750 + 738) / 2 = 744.
    EXPECT_NEAR(spinner_->sliderPos, 15 + 744 * 0.02, 1e-3);
    // At this speed it would coast far past 40, so the limit must stop it and clear the speed.
    spinner_->maximalPos = 40;
    Run(100);
    EXPECT_EQ(spinner_->sliderPos, 40);
    EXPECT_EQ(spinner_->sliderSpeed, 0);
}

}  // namespace
}  // namespace Corvane::Interface
