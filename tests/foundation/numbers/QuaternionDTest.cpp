/*
 * Pins down the conventions of the double-precision quaternion: which way it turns vectors, the
 * order of Euler angles, and how it looks along a direction, blends and loses its roll. Fixed
 * cases settle the directions, and seeded random rotations compare the methods with each other and
 * with the single-precision engine type. Since q and -q are the same rotation, results are
 * compared through Difference or through the vectors they turn. Degenerate input, such as parallel
 * axes, poles and opposite vectors, has its own cases.
 */
#include "foundation/numbers/QuaternionD.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <random>

#include "foundation/numbers/MathEx.h"

using namespace Corvane::MathLib;

namespace {

constexpr double Pi = std::numbers::pi;
// Sine and cosine of 45 degrees, the half angle that a quarter turn stores.
constexpr double RootHalf = std::numbers::sqrt2 / 2;

/// Components equal up to a common sign: the same rotation.
double Difference(const QuaternionD& a, const QuaternionD& b) {
    const auto largest = [](const QuaternionD& q) {
        return std::max({std::abs(q.x), std::abs(q.y), std::abs(q.z), std::abs(q.w)});
    };
    return std::min(largest(a - b), largest(a + b));
}

std::vector<QuaternionD> RandomRotations(int count) {
    // The fixed seed gives the same rotations on each run. Four normally distributed parts, scaled
    // to unit length, favour no rotation over another.
    std::mt19937_64 random(7);
    std::normal_distribution<double> part;
    std::vector<QuaternionD> rotations;
    for (int i = 0; i < count; ++i)
        rotations.push_back(
            QuaternionD(part(random), part(random), part(random), part(random)).normalized());
    return rotations;
}

}  // namespace

TEST(QuaternionD, TurnsVectorsTheWayOfTheScene) {
    // The axis {0, 2, 0} need not have unit length, and a zero axis means no turn. EulerDeg(0, 90,
    // 90) rolls first: right goes to up, which the yaw leaves alone; the other order would end at
    // back. FromToRotation between opposite vectors gives no turn. A quaternion of length 2 scales
    // by 2 * 2 = 4, as nothing is normalized.
    const struct {
        QuaternionD q;
        Vector3D from, to;
    } cases[] = {
        {QuaternionD::YRotation(Pi / 2), Vector3D::forward, Vector3D::right},
        {QuaternionD::XRotation(Pi / 2), Vector3D::up, Vector3D::forward},
        {QuaternionD::ZRotation(Pi / 2), Vector3D::right, Vector3D::up},
        {QuaternionD::AngleAxis(Pi / 2, {0, 2, 0}), Vector3D::forward, Vector3D::right},
        {QuaternionD::AngleAxis(1, {}), Vector3D::forward, Vector3D::forward},
        {QuaternionD::EulerDeg(0, 90, 90), Vector3D::right, Vector3D::up},
        {QuaternionD::FromToRotation(Vector3D::right, Vector3D::left), {1, 2, 3}, {1, 2, 3}},
        {{0, 0, 0, 2}, {1, 2, 3}, {4, 8, 12}},
    };
    for (const auto& [q, from, to] : cases) {
        EXPECT_LT(Vector3D::Distance(q * from, to), 1e-15) << to.x << " " << to.y << " " << to.z;
        // A vector on the left is turned the same way, not by the inverse.
        EXPECT_LT(Vector3D::Distance(from * q, to), 1e-15);
    }
}

TEST(QuaternionD, AgreesWithTheEnginesRotations) {
    const Vector3D v{1, -2, 3};
    for (const QuaternionD& q : RandomRotations(300)) {
        const Vector3D turned = q * v;
        // The engine works in single precision, which sets the tolerance below.
        const auto engine = static_cast<Engine::Quaternion>(q) * static_cast<Engine::Vector3>(v);
        EXPECT_LT(Vector3D::Distance(turned, engine), 3e-6);
        EXPECT_LT(Vector3D::Distance(QuaternionD::Rh2Lh(q) * v, QuaternionD::Rh2Lh2(q) * v), 1e-5);
        QuaternionD fromAngles;
        fromAngles.SetEulerAngles(q.eulerAngles());
        // Turned vectors are compared rather than components, because angles may lead back to -q.
        EXPECT_LT(Vector3D::Distance(fromAngles * v, turned), 1e-5);
    }
}

TEST(QuaternionD, EulerAnglesComeBackNearThePolesToo) {
    // At a pitch of 90 or -90 yaw and roll turn about the same axis, so only their combination is
    // determined.
    for (const double pitch : {0.0, 10.0, -45.0, 89.0, 89.9999, -89.99999, 90.0, -90.0})
        for (const double yaw : {0.0, 20.0, -170.0})
            for (const double roll : {0.0, 30.0, -100.0}) {
                const QuaternionD q = QuaternionD::EulerDeg(pitch, yaw, roll);
                const Vector3D angles = q.eulerAnglesD();
                EXPECT_NEAR(angles.x, pitch, 2e-6);
                // Closer to a pole the single angles may come back differently, though the
                // rotation they make must still match, which the check on back demands.
                if (std::abs(pitch) < 89.5) {
                    EXPECT_LT(Vector3D::Distance(angles, {pitch, yaw, roll}), 1e-9);
                }
                QuaternionD back;
                back.SetEulerAnglesD(angles);
                // Difference accepts either sign, as the angles do not keep it.
                EXPECT_LT(Difference(back, q), 1e-7) << pitch << " " << yaw << " " << roll;
            }
}

TEST(QuaternionD, LooksEvenStraightUpAndDown) {
    const Vector3D slanted = Vector3D{0.3, -0.5, 0.7}.normalized();
    // Looking straight up or down leaves forward and up parallel, so their cross product is zero
    // and sideways must come from elsewhere. The expected values are quarter turns about x:
    // forward goes to up for -90 degrees and to down for +90.
    const struct {
        Vector3D forward, up;
        QuaternionD expected;
    } cases[] = {
        {Vector3D::forward, Vector3D::up, QuaternionD::identity},
        {Vector3D::right, Vector3D::up, {0, RootHalf, 0, RootHalf}},
        {Vector3D::back, Vector3D::up, {0, 1, 0, 0}},
        {Vector3D::up, Vector3D::up, {RootHalf, 0, 0, -RootHalf}},
        {Vector3D::down, Vector3D::up, {RootHalf, 0, 0, RootHalf}},
    };
    for (const auto& [forward, up, expected] : cases)
        EXPECT_LT(Difference(QuaternionD::LookRotation(forward, up), expected), 1e-15);
    // The first two up vectors lie along the view and against it, the second also with another
    // length; the result must still be a unit quaternion that looks the right way.
    for (const Vector3D& up : {slanted, slanted * -0.3, Vector3D{0, 1, 0}}) {
        const QuaternionD q = QuaternionD::LookRotation(slanted, up);
        EXPECT_NEAR(QuaternionD::Dot(q, q), 1, 1e-12);
        EXPECT_LT(Vector3D::Distance(q * Vector3D::forward, slanted), 1e-12);
    }
}

TEST(QuaternionD, TellsAxisAndAngle) {
    // No turn has no axis of its own, and z is reported. Three quarters of a turn come back as -90
    // degrees about the same axis.
    const struct {
        QuaternionD q;
        Vector3D axis;
        double angle;
    } cases[] = {{QuaternionD::identity, {0, 0, 1}, 0},
                 {QuaternionD::YRotation(Pi / 3), {0, 1, 0}, Pi / 3},
                 {QuaternionD::YRotation(3 * Pi / 2), {0, 1, 0}, -Pi / 2}};
    for (const auto& [q, axis, angle] : cases) {
        Vector3D foundAxis;
        double foundAngle;
        q.GetAxisAngle(foundAxis, foundAngle);
        EXPECT_EQ(foundAxis, axis);
        EXPECT_NEAR(foundAngle, angle, 1e-15);
        // This variant keeps the angle from going negative by flipping the axis instead: -90 about
        // y becomes 90 about -y.
        q.GetAxisAngleAbs(foundAxis, foundAngle);
        EXPECT_EQ(foundAxis, angle < 0 ? -axis : axis);
        EXPECT_NEAR(foundAngle, std::abs(angle), 1e-15);
    }
    const QuaternionD q = RandomRotations(1)[0];
    // The negated quaternion is the same rotation, so the angle is 0 and not a full circle.
    EXPECT_NEAR(QuaternionD::Angle(q, q * -1), 0, 1e-7);
    EXPECT_NEAR(QuaternionD::Angle(q, q * QuaternionD::XRotation(2.5)), 2.5, 1e-12);
}

TEST(QuaternionD, BlendsTheShorterWayAndBeyond) {
    const QuaternionD quarter = QuaternionD::YRotation(Pi / 2);
    // t is not held to 0..1: at 2 a quarter turn goes on to a half turn.
    for (const double t : {0.0, 0.3, 0.5, 1.0, 2.0}) {
        const QuaternionD expected = QuaternionD::YRotation(t * Pi / 2);
        EXPECT_LT(Difference(QuaternionD::Slerp(QuaternionD::identity, quarter, t), expected),
                  1e-15);
        // Negating the end would lead 270 degrees the other way round unless the blend first
        // brings both signs together.
        EXPECT_LT(Difference(QuaternionD::Slerp(QuaternionD::identity, quarter * -1, t), expected),
                  1e-15);
        EXPECT_LT(Difference(QuaternionD::SlerpAbs(QuaternionD::identity, quarter, t), expected),
                  1e-15);
    }
}

TEST(QuaternionD, StandsUprightAboutItsViewingAxis) {
    for (const QuaternionD& q : RandomRotations(50)) {
        const QuaternionD upright = QuaternionD::SetVertical(q, Vector3D::up);
        // Only the roll about the view may change; the view itself stays.
        EXPECT_LT(Vector3D::Distance(upright * Vector3D::forward, q * Vector3D::forward), 1e-12);
        // Level means that the right axis has no height.
        EXPECT_NEAR((upright * Vector3D::right).y, 0, 1e-12);
        // What hung upside down stays so.
        EXPECT_GE((upright * Vector3D::up).y * (q * Vector3D::up).y, 0);
    }
}
