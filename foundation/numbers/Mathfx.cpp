/*
 * Works on plain numbers, wrapped angles, the engine's rotations and plane segments, and keeps no
 * state: SmoothDamp's speed and RandomNumber's generator belong to the caller. The angle functions
 * wrap with CircleRemainder, then undo the jump where a turn starts again at zero. Both segment
 * tests go through Cross, which leaves its fractions undivided; LineIntersection divides by den
 * only once IsInside has ruled out 0.
 */
#include "foundation/numbers/Mathfx.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Matrix4x4.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::MathLib::Mathfx {

using Engine::Quaternion;
using Engine::Vector2;
using Engine::Vector3;
using MathEx::CircleRemainder;

namespace {

constexpr float Pi = Engine::Math::Pi;

/// A whole turn that brings a difference of two wrapped angles back to half a turn at most.
float TurnBack(float difference) {
    if (std::abs(difference) <= Pi)
        return 0;
    return difference > 0 ? -2 * Pi : 2 * Pi;
}

/// `beta` and `alpha` share the divisor `den` and tell how far along each segment they cross.
struct Crossing {
    float alpha;
    float beta;
    float den;

    // Compares without dividing. A negative den turns the comparisons round, and a den of 0, from
    // parallel segments or one without length, fails both tests.
    bool IsInside() const {
        if (den > 0)
            return alpha >= 0 && alpha <= den && beta >= 0 && beta <= den;
        return den < 0 && alpha <= 0 && alpha >= den && beta <= 0 && beta >= den;
    }
};

// For (0,0)–(4,0) and (1,−1)–(1,1), alpha is 2, beta 4 and den 8: they cross a quarter along the
// first and halfway along the second.
Crossing Cross(const Vector2& p1, const Vector2& p2, const Vector2& p3, const Vector2& p4) {
    const Vector2 A = p2 - p1, B = p3 - p4, C = p1 - p3;
    return {B.y * C.x - B.x * C.y, A.x * C.y - A.y * C.x, A.y * B.x - A.x * B.y};
}

bool AreApart(float a1, float a2, float b1, float b2) {
    return std::max(a1, a2) < std::min(b1, b2) || std::max(b1, b2) < std::min(a1, a2);
}

// Moves the quotient away from zero, and 0 itself upwards: with den 8, numerators 8, −8 and 0 give
// 1.5, −1.5 and 0.5.
float HalfAUnitFurther(float numerator, float den) {
    return (numerator * den >= 0 ? numerator + 0.5f * den : numerator - 0.5f * den) / den;
}

}  // namespace

double Clamp(double v, double min, double max) {
    return Engine::Math::Clamp(v, min, max);
}

double Lerp(double start, double end, float value) {
    return value * end + (1 - value) * start;
}

float remap_to_range(float val, float old_min, float old_max, float min, float max) {
    return (val - old_min) / (old_max - old_min) * (max - min) + min;
}

bool SmoothDamp(float& val, float target, float& speed, float time) {
    if (val == target) {
        speed = 0;
        return true;
    }
    // Relative to the larger magnitude, but absolute for a target of 0, where the ratio would
    // always be 1. It also scales the smoothing time: going from 50 to 100 starts with half of
    // `time`, and at 99.5 the distance is 0.005, so the value snaps.
    const float distance = target == 0
                               ? std::abs(val)
                               : std::abs(val - target) / std::max(std::abs(val), std::abs(target));
    val = distance > 0.01f
              ? Engine::Math::SmoothDamp(val, target, speed, distance * time, Engine::Time::Delta())
              : target;
    return false;
}

float CorrectFromAngle(float fromAngle, float toAngle) {
    const float forth = CircleRemainder(toAngle - fromAngle);
    const float back = CircleRemainder(fromAngle - toAngle);
    return forth < back ? toAngle - forth : toAngle + back;
}

float CorrectFromAngle2(float fromAngle, float toAngle) {
    const float difference = CircleRemainder(toAngle) - CircleRemainder(fromAngle);
    return difference + TurnBack(difference);
}

float FindNearestAngle(float fromAngle, float toAngle) {
    return toAngle + TurnBack(CircleRemainder(toAngle) - CircleRemainder(fromAngle));
}

// Equal angles give -1.
float RotateDirection(float fromAngle, float toAngle) {
    return CorrectFromAngle2(fromAngle, toAngle) > 0 ? 1 : -1;
}

float RecalcMediumAngleInDegrees(float a1, float a2, float coef) {
    float r1 = CircleRemainder(a1 * Engine::Math::DegToRad);
    const float r2 = CircleRemainder(a2 * Engine::Math::DegToRad);
    // With r1 lifted to r2 or above, one test finds the short way. For 350° and 10° the gap is
    // 340°, so r2 becomes 370° and equal weights give 360°, wrapped to 0°.
    if (r1 < r2)
        r1 += 2 * Pi;
    const float mean = r1 * coef + (1 - coef) * (r1 - r2 > Pi ? r2 + 2 * Pi : r2);
    return CircleRemainder(mean) * Engine::Math::RadToDeg;
}

double RandomNumber(Engine::SeededRandom& random, double min, double max) {
    constexpr int Steps = 100000;
    // The double factor must come first: dividing the two integers would give 0 for each draw
    // below Steps.
    return (max - min) * random.Next(Steps) / Steps + min;
}

Quaternion Conjugate(const Quaternion& q) {
    return {-q.x, -q.y, -q.z, q.w};
}

// The diagonal yields four times each part squared; the differences across it give the signs, with
// w taken as positive. The max keeps a rounding error from putting a negative number under the
// root. Adding 0.0f turns −0 into +0, which copysign would otherwise read as a minus.
Quaternion QuaternionFromMatrix(const Engine::Matrix4x4& m) {
    const auto half = [](float square) { return std::sqrt(std::max(0.0f, square)) / 2; };
    return {std::copysign(half(1 + m.m00 - m.m11 - m.m22), m.m21 - m.m12 + 0.0f),
            std::copysign(half(1 - m.m00 + m.m11 - m.m22), m.m02 - m.m20 + 0.0f),
            std::copysign(half(1 - m.m00 - m.m11 + m.m22), m.m10 - m.m01 + 0.0f),
            half(1 + m.m00 + m.m11 + m.m22)};
}

Quaternion Rh2Lh(const Quaternion& q) {
    return Rh2Lh2(q);
}

Quaternion Rh2Lh2(const Quaternion& q) {
    return {q.x, -q.y, -q.z, q.w};
}

Quaternion Rh2LhAndConjugate(const Quaternion& q) {
    return {-q.x, q.y, q.z, q.w};
}

Vector3 TransformPoint(const Vector3& point, const Vector3& position, const Quaternion& rotation,
                       const Vector3& lossyScale) {
    return position + rotation * Vector3::Scale(point, lossyScale);
}

// Undoes TransformPoint's steps in reverse order. No part of lossyScale may be 0.
Vector3 InverseTransformPoint(const Vector3& point, const Vector3& position,
                              const Quaternion& rotation, const Vector3& lossyScale) {
    return Vector3::Scale(rotation.Inverse() * (point - position),
                          {1 / lossyScale.x, 1 / lossyScale.y, 1 / lossyScale.z});
}

bool SameSign(float a, float b) {
    return a * b >= 0;
}

bool FasterLineSegmentIntersection(const Vector2& p1, const Vector2& p2, const Vector2& p3,
                                   const Vector2& p4) {
    return Cross(p1, p2, p3, p4).IsInside();
}

// The cheap test of the bounding boxes comes first. `intersection` is written only when the answer
// is true.
bool LineIntersection(const Vector2& p1, const Vector2& p2, const Vector2& p3, const Vector2& p4,
                      Vector2& intersection) {
    if (AreApart(p1.x, p2.x, p3.x, p4.x) || AreApart(p1.y, p2.y, p3.y, p4.y))
        return false;
    const Crossing crossing = Cross(p1, p2, p3, p4);
    if (!crossing.IsInside())
        return false;
    const Vector2 numerator = (p2 - p1) * crossing.alpha;
    intersection = p1 + Vector2{HalfAUnitFurther(numerator.x, crossing.den),
                                HalfAUnitFurther(numerator.y, crossing.den)};
    return true;
}

}  // namespace Corvane::MathLib::Mathfx
