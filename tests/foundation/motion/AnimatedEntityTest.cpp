/*
 * Tests values that move from one point to another as Update is fed time. StartAnimation takes the
 * target first, then the start, the curve and the duration; Update adds the time, returns the new
 * value and reports a finish through OnFinish. The report normally comes one Update after the
 * value arrives, and much here turns on that gap: zero durations, stops and callbacks that start
 * the next animation. The curves are checked by themselves at a few points.
 */
#include "foundation/motion/AnimatedEntity.h"

#include <gtest/gtest.h>

#include <numbers>

using namespace Corvane::MathLib;

TEST(AnimatedEntity, ReportsTheFinishOneStepAfterArrival) {
    AnimatedFloat value;
    int finished = 0;
    value.OnFinish = [&] { ++finished; };
    EXPECT_EQ(value.Update(1), 0);
    value.StartAnimation(10, 0, Curve::Linear, 1);
    // The second step reaches 10 but still counts as processing; the third reports the finish, and
    // the fourth shows that it isn't reported twice.
    const struct {
        float result;
        bool processing;
        int finished;
    } steps[] = {{5, true, 0}, {10, true, 0}, {10, false, 1}, {10, false, 1}};
    for (const auto& [result, processing, reports] : steps) {
        EXPECT_EQ(value.Update(0.5f), result);
        EXPECT_EQ(value.Processing(), processing);
        EXPECT_EQ(finished, reports);
    }
}

TEST(AnimatedEntity, FinishesADurationOfZeroInsideTheStart) {
    AnimatedFloat value;
    int finished = 0;
    value.OnFinish = [&] { ++finished; };
    // A duration of 0 skips the gap: value and report are both there before StartAnimation
    // returns.
    value.StartAnimation(10, 0, Curve::Linear, 0);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(value.Current(), 10);
    EXPECT_EQ(value.Progress(), 1);

    // A negative duration isn't treated like zero: the first Update arrives at 20 and the second
    // reports it.
    value.StartAnimation(20, 0, Curve::Linear, -1);
    EXPECT_EQ(value.Update(0.1f), 20);
    EXPECT_EQ(finished, 1);
    value.Update(0.1f);
    EXPECT_EQ(finished, 2);
}

TEST(AnimatedEntity, StepsWhatTheFinishCallbackStarts) {
    AnimatedFloat value;
    value.OnFinish = [&] {
        value.OnFinish = nullptr;
        value.StartAnimation(0, value.Current(), Curve::Linear, 1);
    };
    value.StartAnimation(10, 0, Curve::Linear, 1);
    value.Update(2);
    // The value arrived with Update(2), so this call reports that first, the callback starts the
    // way back from 10 to 0, and the same 0.25 already moves it a quarter: 7.5.
    EXPECT_FLOAT_EQ(value.Update(0.25f), 7.5f);
    EXPECT_TRUE(value.Processing());
}

TEST(AnimatedEntity, GoesOnSilentlyAfterAStop) {
    AnimatedFloat value;
    int finished = 0;
    value.OnFinish = [&] { ++finished; };
    value.StartAnimation(10, 0, Curve::Linear, 1);
    value.Update(0.5f);
    // Stopping reports the finish at once, and a second stop adds nothing. The value stays at 5,
    // but later updates still carry it to 10 without a report.
    value.StopAnimation();
    value.StopAnimation();
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(value.Current(), 5);
    value.Update(0.5f);
    EXPECT_EQ(value.Update(0.5f), 10);
    EXPECT_EQ(finished, 1);
}

TEST(Curve, RunsFromZeroToOneAlongItsFormula) {
    // At 0.3 InOutQuad is 2 * 0.09 = 0.18, InOutCubic 4 * 0.027 = 0.108, OutCubic 1 - 0.343 =
    // 0.657, and NonLinear equals (1 - cos(0.3 pi)) / 2. Curve{9}, made from a bare number, gives
    // what Linear gives.
    const std::pair<Curve, float> atThreeTenths[] = {
        {Curve::NonLinear, 0.206107f}, {Curve::Linear, 0.3f},     {Curve::InOutQuad, 0.18f},
        {Curve::InOutCubic, 0.108f},   {Curve::InQuad, 0.09f},    {Curve::OutQuad, 0.51f},
        {Curve::InCubic, 0.027f},      {Curve::OutCubic, 0.657f}, {Curve{9}, 0.3f}};
    for (const auto& [curve, expected] : atThreeTenths) {
        EXPECT_NEAR(ProgressCurveValue(0, curve), 0, 1e-6f);
        EXPECT_NEAR(ProgressCurveValue(0.3f, curve), expected, 1e-6f) << static_cast<int>(curve);
        EXPECT_NEAR(ProgressCurveValue(1, curve), 1, 1e-6f);
    }
    // The two halves meet.
    EXPECT_FLOAT_EQ(ProgressCurveValue(0.5f, Curve::InOutQuad), 0.5f);
    EXPECT_FLOAT_EQ(ProgressCurveValue(0.5f, Curve::InOutCubic), 0.5f);
}

TEST(AnimatedEntity, BlendsEveryKindOfValue) {
    // Takes the value by copy, so a temporary can be animated; after half of a linear run of 1 the
    // result is the midpoint.
    const auto halfway = [](auto value, auto from, auto to) {
        value.StartAnimation(to, from, Curve::Linear, 1);
        return value.Update(0.5f);
    };
    EXPECT_EQ(halfway(AnimatedVector3D{}, Vector3D{0, 2, 4}, Vector3D{2, 2, 2}),
              (Vector3D{1, 2, 3}));
    EXPECT_EQ(halfway(AnimatedVector2{}, Engine::Vector2{0, 2}, Engine::Vector2{2, 2}),
              (Engine::Vector2{1, 2}));
    const QuaternionD quarter = QuaternionD::YRotation(std::numbers::pi / 2);
    const QuaternionD eighth = QuaternionD::YRotation(std::numbers::pi / 4);
    // Half of a quarter turn is an eighth.
    EXPECT_LT(
        QuaternionD::Angle(halfway(AnimatedQuaternionD{}, QuaternionD::identity, quarter), eighth),
        1e-7);
    const QuaternionD single = halfway(AnimatedQuaternion{}, Engine::Quaternion::Identity,
                                       static_cast<Engine::Quaternion>(quarter));
    // The single-precision result is widened for the comparison and gets a larger tolerance for
    // its rounding.
    EXPECT_LT(QuaternionD::Angle(single, eighth), 1e-3);
}
