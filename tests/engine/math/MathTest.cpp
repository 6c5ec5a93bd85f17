/*
 * Checks the scalar helpers, vectors, colours, boxes and curves of the math library against values
 * worked out by hand. Most tests run a small table of inputs and print the input when a row fails.
 * The rows favour the edges: zero, negative numbers, halves, repeated keys and times outside the
 * keys.
 */
#include "engine/math/Math.h"

#include <gtest/gtest.h>

#include "engine/math/Bounds.h"
#include "engine/math/Color32.h"
#include "engine/math/FloatCurve.h"
#include "engine/math/Gradient.h"
#include "engine/math/Ray.h"
#include "engine/math/Rect.h"

using namespace Engine;

TEST(Math, RepeatAndPingPongStayInRange) {
    // With length 3, t = 4 repeats to 1 and bounces back to 2. For -1e-9 the plain sum 360 - 1e-9
    // rounds to 360 in a float, which is outside the range, so 0 is expected.
    const struct {
        float t, length, repeated, bounced;
    } cases[] = {{0, 3, 0, 0},  {2, 3, 2, 2},        {3, 3, 0, 3}, {4, 3, 1, 2},
                 {-1, 3, 2, 1}, {-1e-9f, 360, 0, 0}, {6, 3, 0, 0}, {7.5f, 3, 1.5f, 1.5f}};
    for (const auto& [t, length, repeated, bounced] : cases) {
        EXPECT_FLOAT_EQ(Math::Repeat(t, length), repeated) << t;
        EXPECT_FLOAT_EQ(Math::PingPong(t, length), bounced) << t;
    }
}

TEST(Math, RoundsAndFindsPowersOfTwo) {
    // Halves go to the even neighbour: 1.5 and 2.5 both give 2.
    const std::pair<float, int> halves[] = {
        {0.5f, 0}, {1.5f, 2}, {2.5f, 2}, {-0.5f, 0}, {-1.5f, -2}};
    for (const auto& [value, rounded] : halves)
        EXPECT_EQ(Math::RoundToInt(value), rounded) << value;
    const struct {
        // 6 is as far from 4 as from 8 and goes up; 0 gives 1.
        int value, next, closest;
    } powers[] = {{0, 1, 1}, {1, 1, 1},    {5, 8, 4},    {6, 8, 8},
                  {7, 8, 8}, {64, 64, 64}, {65, 128, 64}};
    for (const auto& [value, next, closest] : powers) {
        EXPECT_EQ(Math::NextPowerOfTwo(value), next) << value;
        EXPECT_EQ(Math::ClosestPowerOfTwo(value), closest) << value;
    }
}

TEST(Math, SmoothDampArrivesWithoutPassingTheTarget) {
    for (const float target : {10.0f, -10.0f}) {
        float value = 0, speed = 0, last = 0;
        for (int frame = 0; frame < 200; ++frame) {
            value = Math::SmoothDamp(value, target, speed, 0.3f, 0.02f);
            // Dividing by the target lets the same checks serve both signs: -4 on the way to -10
            // is 0.4.
            EXPECT_GE(value / target, last / target);
            EXPECT_LE(value / target, 1);
            last = value;
        }
        EXPECT_NEAR(value, target, 1e-3f);
    }
    float speed = 100;
    // A value already at its target stays there, and the leftover speed of 100 is cleared.
    EXPECT_EQ(Math::SmoothDamp(1, 1, speed, 0.3f, 0.02f), 1);
    EXPECT_EQ(speed, 0);
}

TEST(Vector3, ComparesNearlyEqualAndNormalisesZero) {
    EXPECT_TRUE((Vector3{1, 2, 3} == Vector3{1, 2, 3.000005f}));
    EXPECT_FALSE((Vector3{1, 2, 3} == Vector3{1, 2, 3.00002f}));
    EXPECT_EQ(Vector3{}.Normalized().Length(), 0);
    EXPECT_EQ(Vector3::Cross(Vector3::Right, Vector3::Up), Vector3::Forward);
}

TEST(Color, BytesAreClampedAndRounded) {
    // Half is 127.5 of 255 and goes up to 128; 0.001 is 0.255 and goes down to 0.
    EXPECT_EQ(Color32::FromColor({-1, 2, 0.5f, 0.001f}), (Color32{0, 255, 128, 0}));
    for (int i = 0; i < 256; ++i) {
        const Color32 color{static_cast<uint8_t>(i), 0, 0, 255};
        EXPECT_EQ(Color32::FromColor(color.ToColor()), color);
    }
}

TEST(Bounds, GrowsAroundPointsAndStaysInfinite) {
    // The second vector is half the size, so the box starts out from -1 to 1.
    Bounds box{{0, 0, 0}, {1, 1, 1}};
    box.Encapsulate(Vector3{5, 0, -2});
    EXPECT_EQ(box.Min(), (Vector3{-1, -1, -2}));
    EXPECT_EQ(box.Max(), (Vector3{5, 1, 1}));
    box.Encapsulate(Bounds::Infinite());
    box.Encapsulate(Vector3{1, 2, 3});
    EXPECT_TRUE(box.Contains({1e30f, -1e30f, 0}));
}

TEST(Gradient, IsLinearBetweenKeysAndLevelOutside) {
    // Colour and alpha have keys of their own. At 0.4 the colour is half way from 0.2 to 0.6,
    // while alpha is 0.4 / 0.5 = 0.8.
    const Gradient gradient{{{{1, 0, 0}, 0.2f}, {{0, 0, 1}, 0.6f}}, {{0, 0}, {1, 0.5f}}};
    const std::pair<float, Color> cases[] = {
        {0, {1, 0, 0, 0}}, {0.4f, {0.5f, 0, 0.5f, 0.8f}}, {0.6f, {0, 0, 1, 1}}, {2, {0, 0, 1, 1}}};
    for (const auto& [t, expected] : cases)
        EXPECT_EQ(gradient.Evaluate(t).ToVector4(), expected.ToVector4()) << t;
    EXPECT_EQ(Gradient{}.Evaluate(0.5f), Color::White);
}

TEST(FloatCurve, IsLinearBetweenKeysAndLevelOutside) {
    // Two keys at time 2 make a jump, and the later one holds at exactly 2.
    const FloatCurve curve{{{1, 10}, {2, 20}, {2, 40}, {3, 50}}};
    const std::pair<float, float> cases[] = {{0, 10}, {1.5f, 15}, {2, 40}, {2.5f, 45}, {9, 50}};
    for (const auto& [time, value] : cases)
        EXPECT_FLOAT_EQ(curve.Evaluate(time), value) << time;
}
