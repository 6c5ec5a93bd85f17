/*
 * Sets one clock's date, speed and limits in turn and checks what it makes of values beyond them.
 */
#include "sky/model/TimeManager.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using Corvane::Sky::TimeManager;

TEST(TimeManager, RunsWithinItsLimits) {
    Engine::Options options;
    options.frameTime = 0.5;
    Engine::Runtime runtime(options);
    runtime.Step();
    TimeManager clock;
    EXPECT_TRUE(clock.NowMode());
    EXPECT_EQ(clock.JD(), clock.NowJD());

    clock.SetJD(4000000);
    EXPECT_EQ(clock.JD(), TimeManager::ToJD);
    EXPECT_FALSE(clock.NowMode());
    clock.SetJD(2451545);
    clock.SetJDspeed(-2);
    // A frame of 0.5 at speed -2 moves the date by -1.
    EXPECT_DOUBLE_EQ(clock.Update(), 2451544);
    clock.MaxSpeed = 8;
    clock.SetJDspeed(100);
    EXPECT_EQ(clock.JDspeed(), 8);

    clock.SetNowMode(true);
    clock.MaxJD = 2451545;
    // The present lies past MaxJD, so the clock stops there and leaves now mode.
    EXPECT_EQ(clock.Update(), 2451545);
    EXPECT_FALSE(clock.NowMode());
}
