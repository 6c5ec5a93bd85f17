/*
 * Tests splines that sample a function at nodes a step apart and answer from those samples. A
 * wrapper counts the calls to the function, which tells an answer out of the table from a newly
 * sampled one. Without the regular setting, the spline also tries the middle of an interval and
 * refines where it isn't accurate enough. A limit bounds the table, and emptying it may cost calls
 * but not accuracy.
 */
#include "foundation/motion/SplineD.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "foundation/motion/Spline.h"

using namespace Corvane::MathLib;

namespace {

// The stored function captures this to count, so a copied CountedSpline would count into the
// object it was copied from.
struct CountedSpline : SplineD {
    int calls = 0;

    explicit CountedSpline(std::function<Vector3D(double)> function, double step, bool regular,
                           int limit = 3000) {
        CalcVal = [this, function = std::move(function)](double t) {
            ++calls;
            return function(t);
        };
        SetRegular(regular);
        SetStep(step);
        SetHashLimit(limit);
    }
};

Vector3D Parabola(double t) {
    return {t, t * t, 0};
}

}  // namespace

TEST(SplineD, IsExactForAParabolaOnBothSidesOfZero) {
    CountedSpline spline(Parabola, 1, true);
    // Near 1e12, the square of 1e6, neighbouring doubles are about 1e-4 apart, hence a tolerance
    // as wide as 1e-3.
    for (const double t : {2.5, 2.75, -0.25, -3.5, 1e6 + 0.5})
        EXPECT_LT(Vector3D::Distance(spline.GetValue(t), Parabola(t)), 1e-3) << t;
    // dir is the slope for a unit of t: t * t has the slope 4 at 2.
    EXPECT_EQ(spline.FindSplinePoint(2).dir, (Vector3D{1, 4, 0}));
}

TEST(SplineD, AsksTheFunctionOnlyForNewIntervals) {
    CountedSpline spline(Parabola, 1, false);
    spline.GetValue(2.5);
    EXPECT_EQ(spline.calls, 5);  // four nodes and the test in the middle
    spline.GetValue(2.9);
    EXPECT_EQ(spline.calls, 5);
    // The interval from 3 to 4 shares three of its four nodes with the last one, so it costs one
    // new node and its middle.
    spline.GetValue(3.1);
    EXPECT_EQ(spline.calls, 7);
    spline.GetValue(2.2);
    EXPECT_EQ(spline.calls, 7);
}

TEST(SplineD, RefinesUntilItIsAccurate) {
    const auto ellipse = [](double t) {
        return Vector3D{3 * std::cos(t), 2 * std::sin(t), 5 + std::sin(t)};
    };
    // The slope jumps from -1 to 1 at 0.3, between two nodes, which a smooth curve through nodes 1
    // apart can't follow.
    const auto kink = [](double t) { return Vector3D{std::abs(t - 0.3), 1, 1}; };
    // The first pair spells out its type because the loop can't deduce one from the bare braces of
    // the second.
    for (const auto& [function, error] :
         {std::pair<std::function<Vector3D(double)>, double>{ellipse, 1e-2}, {kink, 5e-3}}) {
        CountedSpline spline(function, 1, false);
        for (double t = -5; t < 5; t += 0.0137)
            EXPECT_LT(Vector3D::Distance(spline.GetValue(t), function(t)), error) << t;
    }
}

TEST(SplineD, StaysRightWhenTheTableIsEmptiedOnTheWay) {
    // An interval needs four nodes, so a limit of 1, 2 or 3 is below what a single answer uses.
    for (const int limit : {1, 2, 3, 5}) {
        CountedSpline spline(Parabola, 1, false, limit);
        for (double t = 0; t < 20; t += 0.3)
            EXPECT_LT(Vector3D::Distance(spline.GetValue(t), Parabola(t)), 1e-9) << limit;
        const int calls = spline.calls;
        // Time 0 was sampled at the start; new calls show that its samples have been dropped.
        spline.GetValue(0);
        EXPECT_GT(spline.calls, calls) << "old samples take room for ever";
    }
}

TEST(SplineD, AnswersStrangeStepsAndTimes) {
    // With a step of 0 the answer is zero; with an infinite one, below, it is the function's own
    // value.
    CountedSpline still(Parabola, 0, false);
    EXPECT_EQ(still.GetValue(7), Vector3D::zero);

    CountedSpline endless(Parabola, std::numeric_limits<double>::infinity(), true);
    EXPECT_EQ(endless.GetValue(7), Parabola(7));

    CountedSpline spline(Parabola, 1, false);
    // These times are not finite or too far out for a 64-bit interval number, as -1e19 is. They
    // give NaN and don't reach the function.
    for (const double t : {std::numeric_limits<double>::quiet_NaN(),
                           std::numeric_limits<double>::infinity(), 1e300, -1e19})
        EXPECT_TRUE(std::isnan(spline.GetValue(t).x)) << t;
    EXPECT_EQ(spline.calls, 0);
    // The strange times have left nothing behind that spoils a usual one.
    EXPECT_EQ(spline.GetValue(0.5), Parabola(0.5));

    spline.SetStep(2);
    spline.SetHashLimit(0);
    EXPECT_EQ(spline.GetValue(0.5), Parabola(0.5));
}

TEST(Spline, FollowsAFunctionInSinglePrecision) {
    const auto circle = [](double t) {
        return Engine::Vector3{static_cast<float>(std::cos(t)), static_cast<float>(std::sin(t)), 1};
    };
    Spline spline;
    spline.CalcVal = circle;
    // At step 1 the first samples lie a whole radian apart, so the loop mostly checks values in
    // between.
    spline.SetStep(1);
    for (double t = -5; t < 5; t += 0.0137)
        EXPECT_LT(Engine::Vector3::Distance(spline.GetValue(t), circle(t)), 0.02f) << t;
}
