/*
 * Makes rotations from angles, axes and directions, reads angles back and blends between two
 * rotations. The Euler conversions run in double and narrow at the end, the rest is single
 * precision. Several methods build an unscaled quaternion first and leave the length to
 * Normalized, which also catches the zero one. As q and -q are the same rotation, Angle, Slerp and
 * Lerp look at a sign to take the shorter way.
 */
#include "engine/math/Quaternion.h"

namespace Engine {

namespace {

// The sum is not of length 1 by itself: Lerp normalises it, Slerp picks weights that keep the
// length of unit inputs.
Quaternion WeightedSum(const Quaternion& a, float weightA, const Quaternion& b, float weightB) {
    return {a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB,
            a.z * weightA + b.z * weightB, a.w * weightA + b.w * weightB};
}

float IntoCircle(float degrees) {
    // Angles that differ from a full turn by rounding only read as 0.
    constexpr float Snap = 0.005729578f;
    // One turn is added at most, so the input must not lie below -360. -90 becomes 270.
    if (degrees < -Snap)
        return degrees + 360;
    return degrees > 360 - Snap ? degrees - 360 : degrees;
}

/// Of three perpendicular unit vectors, the images of x, y and z.
Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
    // The largest component comes first, so that nothing is divided by a small number.
    const float trace = right.x + up.y + forward.z;
    Quaternion q;
    // Each branch gives the wanted quaternion times four of the component it picks, w, x, y or z,
    // and Normalized takes that factor out. Unturned axes have trace 3 and give (0, 0, 0, 4),
    // hence the identity.
    if (trace > 0)
        q = {up.z - forward.y, forward.x - right.z, right.y - up.x, 1 + trace};
    else if (right.x >= up.y && right.x >= forward.z)
        q = {1 + right.x - up.y - forward.z, right.y + up.x, forward.x + right.z, up.z - forward.y};
    else if (up.y > forward.z)
        q = {right.y + up.x, 1 + up.y - right.x - forward.z, up.z + forward.y, forward.x - right.z};
    else
        q = {forward.x + right.z, up.z + forward.y, 1 + forward.z - right.x - up.y, right.y - up.x};
    return q.Normalized();
}

Vector3 AnyPerpendicular(const Vector3& unit) {
    // Keeps the two vectors well apart: below 0.6 the cross product with Right is longer than 0.8,
    // otherwise the one with Up is at least 0.6 long.
    const Vector3 other = std::abs(unit.x) < 0.6f ? Vector3::Right : Vector3::Up;
    return Vector3::Cross(unit, other).Normalized();
}

}  // namespace

Quaternion Quaternion::Inverse() const {
    const float sqrLength = Dot(*this, *this);
    // Written as a negation so that NaN leaves here as well.
    if (!(sqrLength > 0))
        return Identity;
    // Dividing by the squared length makes this right for other lengths than 1 too: (0, 0, 0, 2)
    // gives a w of 0.5.
    return {-x / sqrLength, -y / sqrLength, -z / sqrLength, w / sqrLength};
}

Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    if (!(length > 0))
        return Identity;
    return {x / length, y / length, z / length, w / length};
}

Vector3 Quaternion::EulerAngles() const {
    // Widened before it is normalised, for a rounded length shifts a pitch near 90°.
    const double length = std::hypot(std::hypot(double(x), y), std::hypot(double(z), w));
    if (!(length > 0))
        return {};
    // Before a :: only namespaces and types are looked up, so this is Engine::Euler and not the
    // member function.
    const auto [pitch, yaw, roll] =
        Euler::FromQuaternion(x / length, y / length, z / length, w / length);
    constexpr double Degrees = 180 / std::numbers::pi;
    return {IntoCircle(static_cast<float>(pitch * Degrees)),
            IntoCircle(static_cast<float>(yaw * Degrees)),
            IntoCircle(static_cast<float>(roll * Degrees))};
}

Quaternion Quaternion::Euler(float x, float y, float z) {
    constexpr double Radians = std::numbers::pi / 180;
    const auto q = Engine::Euler::ToQuaternion(x * Radians, y * Radians, z * Radians);
    return {static_cast<float>(q[0]), static_cast<float>(q[1]), static_cast<float>(q[2]),
            static_cast<float>(q[3])};
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    const Vector3 unit = axis.Normalized();
    if (!(unit.SqrLength() > 0))
        return Identity;
    // Half the angle, because rotating a vector multiplies by the quaternion on both sides. 90
    // degrees about y give (0, 0.707, 0, 0.707).
    const float half = degrees * Math::DegToRad / 2;
    const Vector3 part = unit * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    const float cosine = Vector3::Dot(a, b);
    // For opposite directions the cross product and 1 + cosine both vanish and leave no axis. Any
    // perpendicular one will do for a half turn, whose w is 0.
    if (cosine < -0.999999f) {
        const Vector3 axis = AnyPerpendicular(a);
        return {axis.x, axis.y, axis.z, 0};
    }
    const Vector3 cross = Vector3::Cross(a, b);
    // Normalising this sum halves the angle without trigonometry. Right to Up gives (0, 0, 1, 1),
    // which becomes 90 degrees about z. If an input has no length, the sum is (0, 0, 0, 1), the
    // identity.
    return Quaternion{cross.x, cross.y, cross.z, 1 + cosine}.Normalized();
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    const Vector3 ahead = forward.Normalized();
    if (!(ahead.SqrLength() > 0))
        return Identity;
    const Vector3 right = Vector3::Cross(up.Normalized(), ahead);
    // The length of `right` is the sine between `up` and `forward`. An `up` of zero comes this way
    // too.
    if (!(right.SqrLength() > 1e-12f))
        return FromToRotation(Vector3::Forward, ahead);
    // The second cross product squares the axes again when `up` was nearly along `forward`.
    const Vector3 unitUp = Vector3::Cross(ahead, right).Normalized();
    return FromAxes(Vector3::Cross(unitUp, ahead), unitUp, ahead);
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
    const Quaternion turn = a.Inverse() * b;
    const float sine = Vector3{turn.x, turn.y, turn.z}.Length();
    // The arc tangent needs just the ratio, so the lengths of a and b cancel out, and it stays
    // exact for small turns, where an arc cosine is flat.
    return 2 * std::atan2(sine, std::abs(turn.w)) * Math::RadToDeg;
}

Quaternion Quaternion::Slerp(const Quaternion& a, const Quaternion& b, float t) {
    const float dot = Dot(a, b);
    const float cosine = std::min(std::abs(dot), 1.0f);
    // Below a turn of about 1.6 degrees the sine divided by gets small, and the linear blend is as
    // good.
    if (cosine > 0.9999f)
        return Lerp(a, b, t);
    t = Math::Clamp01(t);
    const float angle = std::acos(cosine);
    // At t = 0.5 and an angle of 60° both weights are 0.5 / 0.866 = 0.577.
    const float weight = std::sin(t * angle) / std::sin(angle);
    return WeightedSum(a, std::sin((1 - t) * angle) / std::sin(angle), b,
                       dot < 0 ? -weight : weight);
}

Quaternion Quaternion::Lerp(const Quaternion& a, const Quaternion& b, float t) {
    t = Math::Clamp01(t);
    // Negating the weight of b stands for blending towards -b, the same rotation on the near side.
    return WeightedSum(a, 1 - t, b, Dot(a, b) < 0 ? -t : t).Normalized();
}

}  // namespace Engine
