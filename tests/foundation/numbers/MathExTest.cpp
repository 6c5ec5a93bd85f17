/*
 * Holds the scalar and geometric helpers of MathEx to tables of worked cases. The first tests
 * cover remainders, clamping, stepping and table lookup at their edges: negative, zero,
 * overflowing and not-a-number input. The later ones turn directions into angles or screen points
 * and, where there is a way back, return through the inverse method, so each pair must keep one
 * convention for axes and for the order of scale, turn and shift. The projection methods also
 * depend on the size held by Engine::Screen, which has to be set before they are called.
 */
#include "foundation/numbers/MathEx.h"

#include <gtest/gtest.h>

#include <limits>
#include <numbers>

#include "engine/runtime/Screen.h"

using namespace Corvane::MathLib;

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double NotANumber = std::numeric_limits<double>::quiet_NaN();

}  // namespace

TEST(MathEx, RemaindersAreNeverNegative) {
    // -1e-20 + 360 rounds to 360 in double, so that sum alone would break the rule that the result
    // stays below the divisor; it has to come out as 0.
    const struct {
        double a, b, rest;
    } cases[] = {{-1, 360, 359}, {-360, 360, 0}, {725, 360, 5}, {-1e-20, 360, 0}, {7.5, 2, 1.5}};
    for (const auto& [a, b, rest] : cases)
        EXPECT_EQ(MathEx::Remainder(a, b), rest) << a;

    constexpr int32_t Smallest = std::numeric_limits<int32_t>::min();
    // A zero divisor gives the first number back. The smallest int32 divided by -1 does not fit
    // the type, so that pair needs its own path. For 10 the plain remainder is -8, and -8 + 10 =
    // 2.
    const struct {
        int32_t a, b, rest;
    } whole[] = {{-1, 24, 23}, {-24, 24, 0},      {49, 24, 1},
                 {7, 0, 7},    {Smallest, -1, 0}, {Smallest, 10, 2}};
    for (const auto& [a, b, rest] : whole)
        EXPECT_EQ(MathEx::Remainder(a, b), rest) << a << " " << b;

    // 270 degrees becomes -90, while half a turn keeps its sign: the upper end of the range
    // belongs to it.
    EXPECT_DOUBLE_EQ(MathEx::toPI(3 * Pi / 2), -Pi / 2);
    EXPECT_EQ(MathEx::toPI(Pi), Pi);
    EXPECT_EQ(MathEx::CircleRemainder(-1e-9f), 0);
}

TEST(MathEx, ClampsAndLetsNotANumberThrough) {
    // With the bounds crossed, the upper one wins.
    EXPECT_EQ(MathEx::clamp(5, 10, 0), 0);
    // Not-a-number in the value or in either bound has to reach the result, though comparisons
    // with it are false.
    EXPECT_TRUE(std::isnan(MathEx::clamp(NotANumber, 0, 1)));
    EXPECT_TRUE(std::isnan(MathEx::clamp(0.5, NotANumber, 1)));
    EXPECT_TRUE(std::isnan(MathEx::clamp(0.5, 0, NotANumber)));

    // Inside the bounds nothing changes. Beyond them the value goes on more slowly: 8 is 4 past
    // the upper bound but gives only 6, and 1e9 gets no further than the outer limit 7. With a
    // lower bound of 0, -5 is held at 0.
    const struct {
        double value, min, max, result;
    } rubber[] = {
        {3, 1, 4, 3}, {8, 1, 4, 6}, {1e9, 1, 4, 7}, {0.5, 1, 4, 1 - 1 / 3.0}, {-5, 0, 4, 0}};
    for (const auto& [value, min, max, result] : rubber)
        EXPECT_NEAR(MathEx::ClampRubber(value, min, max, -7, 7), result, 1e-12) << value;
}

TEST(MathEx, StepsReportTheirArrivalOneCallLater) {
    double value = 0;
    // 0.6 + 0.6 would overshoot, so the second call stops at 1 but still returns false; true comes
    // from the call that already starts at the target.
    const std::pair<double, bool> steps[] = {{0.6, false}, {1, false}, {1, true}};
    for (const auto& [expected, arrived] : steps) {
        EXPECT_EQ(MathEx::go_to(value, 1, 0.6), arrived);
        EXPECT_EQ(value, expected);
    }
    float down = 1;
    // The step is given as a positive size even when the way leads down.
    MathEx::go_to(down, -1, 0.5f);
    EXPECT_EQ(down, 0.5f);
    Engine::Color color = Engine::Color::Black;
    EXPECT_FALSE(MathEx::go_to(color, {0, 2, 0, 1}, 0.5f));
    EXPECT_EQ(color, (Engine::Color{0, 0.5f, 0, 1}));
    // A colour differs from the numbers above: the call that reaches the target, 0.5 + 1.5 = 2,
    // returns true itself.
    EXPECT_TRUE(MathEx::go_to(color, {0, 2, 0, 1}, 1.5f));
}

TEST(MathEx, InterpolatesTables) {
    const float xs[] = {0, 10, 20}, ys[] = {1, 3, -7};
    // Halfway between two entries gives their mean, as 5 gives (1 + 3) / 2 = 2 and 15 gives (3 -
    // 7) / 2 = -2. Outside the table the end values hold.
    const std::pair<float, float> cases[] = {{-5, 1}, {5, 2}, {10, 3}, {15, -2}, {99, -7}};
    for (const auto& [x, y] : cases)
        EXPECT_FLOAT_EQ(MathEx::Interpolate(x, xs, ys), y) << x;
}

TEST(MathEx, LongitudeRunsFromXTowardsZ) {
    const struct {
        double lon, lat;
        Vector3D v;
    } cases[] = {
        {0, 0, {1, 0, 0}}, {90, 0, {0, 0, 1}}, {0, 90, {0, 1, 0}}, {-90, -45, {0, -1, -1}}};
    for (const auto& [lon, lat, v] : cases) {
        EXPECT_LT(Vector3D::Distance(MathEx::LonLatDegToDecart(lon, lat), v.normalized()), 1e-15);
        double foundLon, foundLat;
        // The vector need not have unit length: the last case goes in with length sqrt 2.
        MathEx::DecartToLonLatDeg(v, foundLon, foundLat);
        EXPECT_DOUBLE_EQ(foundLon, lon);
        EXPECT_DOUBLE_EQ(foundLat, lat);
    }
    // The old method counts longitude from another axis, so this direction gives -90 where the new
    // one gives 0; the two cannot be exchanged.
    EXPECT_FLOAT_EQ(MathEx::OldDecartToLonLatDeg({1, 0, 0}).x, -90);
}

TEST(MathEx, ProjectsDirectionsToTheScreenAndBack) {
    // An aspect of 2 keeps mistakes between width and height visible; the expected pixels below
    // follow from this size.
    Engine::Screen::SetSize(1000, 500);
    const QuaternionD camera = QuaternionD::EulerDeg(20, 130, 10);
    const double tangent = 0.5;
    // For {-3, 0, 2}: -3 / 2 / 0.5 = -3 in the square, -3 / 2 / 2 + 0.5 = -0.25 in the viewport,
    // which is pixel -250, or -750 from the middle. That is 250 pixels past the border, and 250 /
    // 250 (half the height) = 1.
    const struct {
        Vector3D seen, square, viewport, screen, centered;  // seen: in the camera's frame
        double fromBorders;
    } cases[] = {
        {{0, 0, 1}, {0, 0, 1}, {0.5, 0.5, 1}, {500, 250, 1}, {0, 0, 1}, -1},
        {{0, 1, 2}, {0, 1, 1}, {0.5, 1, 1}, {500, 500, 1}, {0, 250, 1}, 0},
        {{-3, 0, 2}, {-3, 0, 1}, {-0.25, 0.5, 1}, {-250, 250, 1}, {-750, 0, 1}, 1},
        {{1, 1, -1}, {0, 0, -1}, {0, 0, -1}, {0, 0, -1}, {0, 0, -1}, 3.4028234663852886e38},
    };
    for (const auto& [seen, square, viewport, screen, centered, fromBorders] : cases) {
        const Vector3D world = camera * seen;
        EXPECT_EQ(MathEx::WorldToSquarePoint(world, camera, tangent), square);
        EXPECT_EQ(MathEx::WorldToViewportPoint(world, camera, tangent), viewport);
        EXPECT_EQ(MathEx::WorldToScreenPoint(world, camera, tangent), screen);
        EXPECT_EQ(MathEx::WorldToScreenCenteredPoint(world, camera, tangent), centered);
        EXPECT_NEAR(MathEx::DistanceFromScreenBorders(centered), fromBorders, 1e-12);
        // Behind the camera each projection gives the same {0, 0, -1}, so there is no direction to
        // recover.
        if (square.z < 0)
            continue;
        // Dividing by depth loses the length, so only the direction can be compared.
        for (const Vector3D& back : {MathEx::SquareToWorldPoint(square, camera, tangent),
                                     MathEx::ViewportToWorldPoint(viewport, camera, tangent),
                                     MathEx::ScreenToWorldPoint(screen, camera, tangent),
                                     MathEx::ScreenCenteredToWorldPoint(centered, camera, tangent)})
            EXPECT_NEAR(Vector3D::Angle(back, world), 0, 1e-12);
    }
    // Half the screen is 500 by 250, and a point exactly on the border already counts as outside.
    EXPECT_TRUE(MathEx::CheckIsOnScreen({499, -249, 0}));
    EXPECT_FALSE(MathEx::CheckIsOnScreen({0, 250, 0}));
}

TEST(MathEx, TransformsPointsThereAndBack) {
    const Vector3D point{1, 2, 3}, position{10, 20, 30}, scale{2, 0.5, -1};
    const QuaternionD rotation = QuaternionD::YRotation(Pi / 2);
    // Scale comes first, then the turn, then the shift: {2, 1, -3} turns to {-3, 1, -2}, and
    // adding the position gives {7, 21, 28}. The inverse has to undo these in the opposite order.
    const Vector3D moved = MathEx::TransformPoint(point, position, rotation, scale);
    EXPECT_EQ(moved, (Vector3D{7, 21, 28}));
    EXPECT_EQ(MathEx::InverseTransformPoint(moved, position, rotation, scale), point);
}

TEST(MathEx, TangentsTouchTheSphere) {
    const Engine::Vector3 eye{10, 1, 2}, center{1, 1, 1}, side{3, 9, 4};
    const float radius = 2;
    for (const auto& touching : MathEx::CircleTangents(eye, center, side, radius)) {
        // The results are offsets from the centre, not places in the world, so their length is the
        // radius.
        EXPECT_NEAR(touching.Length(), radius, 1e-5f);
        // With the eye mirrored at the centre: the radius and the tangent are perpendicular.
        const Engine::Vector3 tangent = touching + (eye - center);
        EXPECT_NEAR(Engine::Vector3::Dot(tangent, touching), 0, 1e-4f);
    }
}

TEST(MathEx, LiftIsTheViewsHeightAboveTheHorizon) {
    const QuaternionD navigator = QuaternionD::EulerDeg(30, 40, 50);
    for (const double degrees : {0.0, 35.0, -80.0}) {
        // A negative pitch looks up. The yaw of 70 is applied after it, about the navigator's own
        // up axis, and leaves the height above that horizon alone.
        const QuaternionD view = navigator * QuaternionD::EulerDeg(-degrees, 70, 0);
        EXPECT_NEAR(MathEx::RotationLiftOverHorizont(view, navigator), degrees * MathEx::Deg2Rad,
                    1e-12);
    }
}
