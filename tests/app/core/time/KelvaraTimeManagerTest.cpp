/*
 * Checks the clock whose speed is set by a slider from -1 to 1 and whose largest speed, MaxSpeed,
 * follows the view through UpdateSpeeds. What such a change moves, the clock or the slider,
 * depends on the mode: present time, a chosen progress or the optimal speed. The clock is a
 * singleton, so the tests reach it through a reference taken once the runtime exists.
 */
#include "app/core/time/KelvaraTimeManager.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"

using Corvane::Kelvara2::KelvaraTimeManager;

namespace {

// Real time in days a second: a second is 1/86400 of a day.
constexpr double NowSpeed = 1.0 / 86400;

class KelvaraTimeManagerTest : public testing::Test {
protected:
    Engine::Runtime runtime_;
    KelvaraTimeManager& clock_ = KelvaraTimeManager::Instance();
};

}  // namespace

TEST_F(KelvaraTimeManagerTest, TakesThePlaceOfThePlainClock) {
    EXPECT_EQ(&clock_, &Corvane::Sky::TimeManager::Instance());
    EXPECT_EQ(&clock_, &KelvaraTimeManager::Instance());
    EXPECT_TRUE(clock_.NowMode());
}

TEST_F(KelvaraTimeManagerTest, TheSliderMultipliesTheSpeed) {
    clock_.MaxSpeed = 8;
    // Half the way gives 2 and not 4, so speed isn't proportional to progress. The sign carries
    // over, and each pair is tried in both directions.
    const std::pair<double, double> cases[] = {{1, 8}, {0.5, 2}, {-0.5, -2}, {0, 0}, {-1, -8}};
    for (const auto& [progress, speed] : cases) {
        EXPECT_NEAR(clock_.SpeedByProgress(progress), speed, 1e-12);
        EXPECT_NEAR(clock_.ProgressBySpeed(speed), progress, 1e-12);
    }
}

TEST_F(KelvaraTimeManagerTest, TheRangeFollowsTheView) {
    int moves = 0;
    const auto subscription = clock_.UpdateProgress.Add([&] { ++moves; });

    clock_.UpdateSpeeds(80, 10);
    EXPECT_TRUE(clock_.NowMode());
    EXPECT_EQ(clock_.JDspeed(), NowSpeed);  // The slider moves, not the clock.
    EXPECT_EQ(moves, 1);

    // Just one of these three calls raises UpdateProgress.
    clock_.UpdateSpeeds(8, 1);
    clock_.SetProgress(0.5);
    clock_.UpdateSpeeds(80, 10);
    EXPECT_NEAR(clock_.JDspeed(), 8, 1e-12);  // The clock changes, not the slider.
    EXPECT_EQ(moves, 2);

    clock_.IsOptimal(true);
    // 5000 is cut to 1500, and the optimal speed is an eighth of it: 1500 / 8 = 187.5. A range of
    // 0 is raised to ten times real time.
    clock_.UpdateSpeeds(5000);
    EXPECT_EQ(clock_.MaxSpeed, 1500);
    EXPECT_EQ(clock_.JDspeed(), 187.5);
    clock_.UpdateSpeeds(0);
    EXPECT_EQ(clock_.MaxSpeed, 10 * NowSpeed);
}

TEST_F(KelvaraTimeManagerTest, AStoppedOptimalClockGoesOnWithTheNextRange) {
    std::string told;
    clock_.OnStopTime = [&] { told += "stop "; };
    clock_.OnSpeedChanged = [&] { told += "speed "; };
    clock_.IsOptimal(true);
    clock_.Stop();
    EXPECT_TRUE(clock_.Stopped());
    // Stop leaves the optimal mode on, so the new range sets 80 / 8 = 10 and the clock runs again.
    clock_.UpdateSpeeds(80);
    EXPECT_EQ(clock_.JDspeed(), 10);
    EXPECT_FALSE(clock_.Stopped());

    clock_.SetSpeedExternal(0);
    // Cut to the largest speed, 80. A speed from outside also ends the optimal mode.
    clock_.SetSpeedExternal(1000);
    EXPECT_EQ(clock_.JDspeed(), 80);
    EXPECT_FALSE(clock_.IsOptimal());
    EXPECT_EQ(told, "stop stop speed ");
}

TEST_F(KelvaraTimeManagerTest, LimitsMoveOnlyADateOutside) {
    const double now = clock_.JD();
    clock_.SetJDLimits(now - 1, 1e9);
    EXPECT_TRUE(clock_.NowMode());
    EXPECT_EQ(clock_.MaxJD, KelvaraTimeManager::ToJD);
    // The upper limit now lies ten days before the present, so the date is pulled onto it and
    // present time ends.
    clock_.SetJDLimits(0, now - 10);
    EXPECT_FALSE(clock_.NowMode());
    EXPECT_EQ(clock_.JD(), now - 10);
    EXPECT_EQ(clock_.MinJD, KelvaraTimeManager::FromJD);
    clock_.SetJDAndLimits(5, 2451545, 2451555);
    EXPECT_EQ(clock_.JD(), 2451545);
}
