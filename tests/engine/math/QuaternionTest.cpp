/*
 * Checks that rotations follow a left-handed world in which x is right, y is up and z is forward.
 * Most tests turn known vectors and compare where they end up, because the components of a
 * quaternion say little to a reader. Where two rotations are compared directly, q and -q count as
 * equal. Many rows are degenerate on purpose: zero axes, parallel directions and angles at the
 * poles.
 */
#include "engine/math/Quaternion.h"

#include <gtest/gtest.h>

#include "engine/math/Matrix4x4.h"

using namespace Engine;

namespace {

constexpr float RootHalf = 0.70710678f;

void ExpectNear(const Vector3& actual, const Vector3& expected, const std::string& what,
                float tolerance = 1e-5f) {
    EXPECT_LT(Vector3::Distance(actual, expected), tolerance)
        << what << ": " << actual.x << " " << actual.y << " " << actual.z;
}

void ExpectSameTurn(const Quaternion& a, const Quaternion& b, const std::string& what) {
    // A quaternion and its negative are the same turn, so the sign of the dot product is dropped.
    // The limit lets through about 0.11 degrees.
    EXPECT_GT(std::abs(Quaternion::Dot(a, b)), 0.9999995f) << what;
}

}  // namespace

TEST(Quaternion, TurnsTheWayOfALeftHandedWorld) {
    // The axis (0, 5, 0) shows that an axis need not have unit length, and the zero axis that it
    // then means no turn.
    const struct {
        float degrees;
        Vector3 axis, from, to;
    } cases[] = {
        {90, Vector3::Up, Vector3::Forward, Vector3::Right},
        {90, Vector3::Forward, Vector3::Right, Vector3::Up},
        {90, Vector3::Right, Vector3::Up, Vector3::Forward},
        {-180, {0, 5, 0}, {1, 2, 3}, {-1, 2, -3}},
        {70, Vector3::Zero, {1, 2, 3}, {1, 2, 3}},
    };
    for (const auto& [degrees, axis, from, to] : cases) {
        const Quaternion q = Quaternion::AngleAxis(degrees, axis);
        ExpectNear(q * from, to, std::to_string(degrees));
        ExpectNear(q.Inverse() * to, from, std::to_string(degrees));
    }
}

TEST(Quaternion, RightFactorOfAProductActsFirst) {
    const Quaternion turn = Quaternion::AngleAxis(90, Vector3::Up);
    const Quaternion roll = Quaternion::AngleAxis(90, Vector3::Forward);
    // The roll takes right to up, which the turn about up leaves alone. In the other order the
    // turn takes right to -forward, which the roll leaves alone.
    ExpectNear((turn * roll) * Vector3::Right, Vector3::Up, "rolled up, then turned about up");
    ExpectNear((roll * turn) * Vector3::Right, -Vector3::Forward, "turned away, then rolled");
}

TEST(Quaternion, EulerAnglesComeBack) {
    const struct {
        // Angles come back from 0 up to 360, so -10 becomes 350, and 359.999 must come back near
        // 0. With x at 90 or -90, y and z turn about the same line and only their combination
        // survives. It is put into y with z at 0: 40 - 30 = 10 at 90, and 40 + 30 = 70 at -90.
        Vector3 angles, expected;
    } cases[] = {
        {{10, 20, 30}, {10, 20, 30}},       {{-10, -20, -30}, {350, 340, 330}},
        {{89.9f, 200, 5}, {89.9f, 200, 5}}, {{0, 0, 359.999f}, {0, 0, 0}},
        {{90, 40, 0}, {90, 40, 0}},         {{90, 40, 30}, {90, 10, 0}},
        {{-90, 40, 30}, {270, 70, 0}},      {{0, 360, 0}, {0, 0, 0}},
    };
    for (const auto& [angles, expected] : cases) {
        const Quaternion q = Quaternion::Euler(angles);
        const std::string what = std::to_string(angles.x) + " " + std::to_string(angles.y);
        ExpectNear(q.EulerAngles(), expected, what, 0.01f);
        ExpectSameTurn(Quaternion::Euler(q.EulerAngles()), q, what);
    }
    // Were the turn about y first, right would go to -forward and the roll would leave it there.
    ExpectNear(Quaternion::Euler(0, 90, 90) * Vector3::Right, Vector3::Up, "roll comes first");
}

TEST(Quaternion, LookRotationIsAlwaysAUnitRotation) {
    // Neither vector needs unit length. An up that is zero or parallel to forward is replaced,
    // here giving -z for a look straight up, and a zero forward gives the identity.
    const struct {
        Vector3 forward, up, expectedForward, expectedUp;
    } cases[] = {
        {{0, 0, 1}, {0, 1, 0}, {0, 0, 1}, {0, 1, 0}},
        {{5, 0, 0}, {0, 1, 0}, {1, 0, 0}, {0, 1, 0}},
        {{0, 0, -1}, {3, 3, 0}, {0, 0, -1}, {RootHalf, RootHalf, 0}},
        {{0, -2, 0}, {0, 0, 1}, {0, -1, 0}, {0, 0, 1}},
        {{0, 1, 0}, {0, 1, 0}, {0, 1, 0}, {0, 0, -1}},
        {{0, 1, 0}, {0, 0, 0}, {0, 1, 0}, {0, 0, -1}},
        {{0, 0, 0}, {0, 1, 0}, {0, 0, 1}, {0, 1, 0}},
    };
    for (const auto& [forward, up, expectedForward, expectedUp] : cases) {
        const Quaternion q = Quaternion::LookRotation(forward, up);
        const std::string what = std::to_string(forward.x) + " " + std::to_string(forward.y);
        EXPECT_NEAR(Quaternion::Dot(q, q), 1, 1e-6f) << what;
        ExpectNear(q * Vector3::Forward, expectedForward, what);
        ExpectNear(q * Vector3::Up, expectedUp, what);
    }
    // Up is only 3e-6 away from forward, so just the forward direction is checked.
    const Quaternion nearlyParallel = Quaternion::LookRotation({0, 1, 0}, {0, 1, 3e-6f});
    ExpectNear(nearlyParallel * Vector3::Forward, Vector3::Up, "nearly parallel");
}

TEST(Quaternion, FromToRotationFindsTheShortestWay) {
    const Vector3 directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 3, 0}, {0, 0, -2}, {1, 2, 3}};
    for (const Vector3& from : directions)
        for (const Vector3& to : directions) {
            const Quaternion q = Quaternion::FromToRotation(from, to);
            ExpectNear(q * from.Normalized(), to.Normalized(), std::to_string(to.x));
            const float cosine = Vector3::Dot(from.Normalized(), to.Normalized());
            // The shortest turn is as large as the angle between the directions, 180 degrees for
            // opposite ones. Rounding can lift the cosine just above 1, where acos gives NaN,
            // hence the clamp.
            EXPECT_NEAR(Quaternion::Angle(q, Quaternion::Identity),
                        std::acos(Math::Clamp(cosine, -1.0f, 1.0f)) * Math::RadToDeg, 0.05f);
        }
}

TEST(Quaternion, BlendsTheShorterWayRound) {
    const Quaternion quarter = Quaternion::AngleAxis(90, Vector3::Up);
    // The same turn with all signs reversed. Blending towards it without a change of sign would go
    // round the long way, through 270 degrees.
    const Quaternion negated{-quarter.x, -quarter.y, -quarter.z, -quarter.w};
    for (const Quaternion& target : {quarter, negated}) {
        const auto turned = [&](float t) {
            return Quaternion::Angle(Quaternion::Slerp(Quaternion::Identity, target, t),
                                     Quaternion::Identity);
        };
        EXPECT_NEAR(turned(0.25f), 22.5f, 1e-3f);
        // A t beyond 1 stops at the target instead of going on past it.
        EXPECT_NEAR(turned(7), 90, 1e-3f);
        ExpectSameTurn(Quaternion::Lerp(Quaternion::Identity, target, 0.5f),
                       Quaternion::AngleAxis(45, Vector3::Up), "half way");
    }
    EXPECT_NEAR(Quaternion::Angle(quarter, negated), 0, 1e-3f);
}
