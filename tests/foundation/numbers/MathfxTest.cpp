/*
 * Checks the single-precision helpers: angles on a circle, crossing segments, rotations read from
 * matrices, point transforms and damped motion. All but the last are plain functions of their
 * arguments, checked against tables. Damping carries value and speed from call to call and needs a
 * running Engine::Runtime, stepped once before each call.
 */
#include "foundation/numbers/Mathfx.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Matrix4x4.h"
#include "engine/runtime/Runtime.h"

using namespace Corvane::MathLib;
using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr float Degree = Engine::Math::DegToRad;

}  // namespace

TEST(Mathfx, TurnsTheShortWayRoundTheCircle) {
    // nearFrom is from moved by whole circles until it lies within half a turn of to, so nearFrom
    // + turn = to. nearTo adds the turn to from instead, after from is brought into one circle:
    // 350 + 20 = 370, but 730 counts as 10 and gives 20.
    const struct {
        float from, to, nearFrom, turn, nearTo, way;  // degrees
    } cases[] = {{10, 50, 10, 40, 50, 1},
                 {50, 10, 50, -40, 10, -1},
                 {350, 10, -10, 20, 370, 1},
                 {10, 350, 370, -20, -10, -1},
                 {730, 20, 10, 10, 20, 1}};
    for (const auto& [from, to, nearFrom, turn, nearTo, way] : cases) {
        const float a = from * Degree, b = to * Degree;
        EXPECT_NEAR(Mathfx::CorrectFromAngle(a, b), nearFrom * Degree, 1e-5f) << from;
        EXPECT_NEAR(Mathfx::CorrectFromAngle2(a, b), turn * Degree, 1e-5f) << from;
        EXPECT_NEAR(Mathfx::FindNearestAngle(a, b), nearTo * Degree, 1e-5f) << from;
        EXPECT_EQ(Mathfx::RotateDirection(a, b), way) << from;
    }
    // The middle is taken across zero: from 350 to 20 are 30 degrees, and 350 + 15 = 365, which is
    // 5.
    EXPECT_NEAR(Mathfx::RecalcMediumAngleInDegrees(350, 20, 0.5f), 5, 1e-3f);
    EXPECT_NEAR(Mathfx::RecalcMediumAngleInDegrees(100, 50, 0.5f), 75, 1e-3f);
}

TEST(Mathfx, FindsWhereSegmentsCross) {
    const struct {
        // Segments that only share an end point do cross. In the last case the bounding boxes
        // overlap but the segments do not meet.
        Vector2 p1, p2, p3, p4;
        bool cross;
        Vector2 at;  // half a unit beyond the point, as callers expect
    } cases[] = {{{0, 0}, {4, 0}, {2, -1}, {2, 1}, true, {2.5f, 0.5f}},
                 {{4, 0}, {0, 0}, {2, -1}, {2, 1}, true, {1.5f, 0.5f}},
                 {{0, 0}, {4, 4}, {4, 4}, {9, 0}, true, {4.5f, 4.5f}},
                 {{0, 0}, {4, 0}, {0, 1}, {4, 1}, false, {}},
                 {{0, 0}, {4, 0}, {5, -1}, {5, 1}, false, {}},
                 {{0, 0}, {4, 4}, {3, 0}, {4, 2}, false, {}}};
    for (const auto& [p1, p2, p3, p4, cross, at] : cases) {
        Vector2 found;
        EXPECT_EQ(Mathfx::FasterLineSegmentIntersection(p1, p2, p3, p4), cross);
        EXPECT_EQ(Mathfx::LineIntersection(p1, p2, p3, p4, found), cross);
        // Without a crossing the point must still equal a default one.
        EXPECT_EQ(found, at);
    }
}

TEST(Mathfx, ReadsRotationsOutOfMatrices) {
    // The last rotation is a half turn with w = 0, where a method that divides by w has nothing to
    // divide by.
    for (const Quaternion& q :
         {Quaternion::Euler(10, 20, 30), Quaternion::Euler(80, 170, -60), Quaternion{0, 0, 1, 0}}) {
        const auto matrix = Engine::Matrix4x4::TRS({}, q, Vector3::One);
        const Quaternion found = Mathfx::QuaternionFromMatrix(matrix);
        EXPECT_LT(Quaternion::Angle(found, q), 0.1f) << q.x << " " << q.y << " " << q.z;
    }
}

TEST(Mathfx, TransformsPointsThereAndBack) {
    const Quaternion turn = Quaternion::AngleAxis(90, Vector3::Up);
    // Scaled, turned, then shifted; the angle is in degrees here, while QuaternionD takes radians.
    const Vector3 moved = Mathfx::TransformPoint({1, 2, 3}, {10, 20, 30}, turn, {2, 0.5f, -1});
    EXPECT_EQ(moved, (Vector3{7, 21, 28}));
    EXPECT_EQ(Mathfx::InverseTransformPoint(moved, {10, 20, 30}, turn, {2, 0.5f, -1}),
              (Vector3{1, 2, 3}));
}

TEST(Mathfx, SmoothDampApproachesAndSnaps) {
    Engine::Options options;
    // SmoothDamp is handed no time step, so the frame time has to be set before the runtime is
    // built from these options.
    options.frameTime = 0.02;
    Engine::Runtime runtime(options);
    for (const auto& [start, target] : {std::pair{5.0f, 1.0f}, {-5.0f, 1.0f}, {-5.0f, 0.0f}}) {
        float value = start, speed = 0;
        runtime.Step();
        EXPECT_FALSE(Mathfx::SmoothDamp(value, target, speed, 0.5f));
        // The first step is a small one from either side.
        EXPECT_LT(std::abs(value - start), 0.2f * std::abs(start - target));
        int steps = 1;
        // The call that returns true is the last one, so the checks below see the state it leaves.
        // The limit of 200 steps is 4 seconds, eight times the smoothing time.
        for (; steps < 1000 && !Mathfx::SmoothDamp(value, target, speed, 0.5f); ++steps)
            runtime.Step();
        EXPECT_LT(steps, 200) << start;
        // Exact equality holds because the final call puts the value on the target and clears the
        // speed.
        EXPECT_EQ(value, target);
        EXPECT_EQ(speed, 0);
    }
}
