/*
 * Builds, blends and takes apart rotations held as double quaternions. The blends and the axis
 * readers expect unit length and don't restore it. In a product the right-hand rotation acts
 * first, which SlerpAbs and SetVertical rely on. Results that pass through Engine::Quaternion come
 * back with single precision only.
 */
#include "foundation/numbers/QuaternionD.h"

#include <algorithm>
#include <cmath>

#include "foundation/numbers/MathEx.h"
#include "foundation/texts/TupleText.h"

namespace Corvane::MathLib {

QuaternionD QuaternionD::normalized() const {
    return *this * (1 / std::sqrt(w * w + x * x + y * y + z * z));
}

QuaternionD QuaternionD::XRotation(double radians) {
    return {std::sin(radians / 2), 0, 0, std::cos(radians / 2)};
}

QuaternionD QuaternionD::YRotation(double radians) {
    return {0, std::sin(radians / 2), 0, std::cos(radians / 2)};
}

QuaternionD QuaternionD::ZRotation(double radians) {
    return {0, 0, std::sin(radians / 2), std::cos(radians / 2)};
}

// The axis may have any length; one of 0 gives no turn.
QuaternionD QuaternionD::AngleAxis(double angle, const Vector3D& axis) {
    const double length = axis.magnitude();
    if (!(length > 0))
        return identity;
    const double sine = std::sin(angle / 2);
    return {axis.x / length * sine, axis.y / length * sine, axis.z / length * sine,
            std::cos(angle / 2)};
}

QuaternionD QuaternionD::EulerRad(double pitch, double yaw, double roll) {
    const auto [x, y, z, w] = Engine::Euler::ToQuaternion(pitch, yaw, roll);
    return {x, y, z, w};
}

QuaternionD QuaternionD::EulerDeg(double pitch, double yaw, double roll) {
    return EulerRad(pitch * MathEx::Deg2Rad, yaw * MathEx::Deg2Rad, roll * MathEx::Deg2Rad);
}

QuaternionD QuaternionD::LookRotation(const Vector3D& forward, const Vector3D& up) {
    // Looking along `up` there is no right, only the noise of rounding.
    const Vector3D side = Vector3D::Cross(up, forward);
    // For a forward of unit length, which the steps below expect too, the limit is a sine of
    // 1e-14. The negated form also catches what isn't a number.
    const bool parallel = !(side.sqrMagnitude() > 1e-28 * up.sqrMagnitude());
    const Vector3D right = parallel ? Vector3D::zero : side.normalized();
    const Vector3D newUp = Vector3D::Cross(forward, right);
    // The matrix with the columns right, newUp and forward, read by its largest diagonal term, so
    // that nothing is divided by a small number.
    const double m00 = right.x, m01 = newUp.x, m02 = forward.x;
    const double m10 = right.y, m11 = newUp.y, m12 = forward.y;
    const double m20 = right.z, m21 = newUp.z, m22 = forward.z;
    const double trace = m00 + m11 + m22;
    QuaternionD q;
    // In each branch h is twice one part of q, and the other parts come from sums or differences
    // that contain it as a factor. Forward −z with up +y has trace −1 and m11 = 1, so h is 2 and q
    // is (0, 1, 0, 0), half a turn about y.
    if (trace > 0) {
        const double h = std::sqrt(trace + 1), s = 0.5 / h;
        q = {(m21 - m12) * s, (m02 - m20) * s, (m10 - m01) * s, h / 2};
    } else if (m00 >= m22 && m00 >= m11) {
        const double h = std::sqrt(1 + m00 - m11 - m22), s = 0.5 / h;
        q = {h / 2, (m10 + m01) * s, (m02 + m20) * s, (m21 - m12) * s};
    } else if (m11 > m22) {
        const double h = std::sqrt(1 + m11 - m00 - m22), s = 0.5 / h;
        q = {(m10 + m01) * s, h / 2, (m12 + m21) * s, (m02 - m20) * s};
    } else {
        const double h = std::sqrt(1 + m22 - m00 - m11), s = 0.5 / h;
        q = {(m02 + m20) * s, (m12 + m21) * s, h / 2, (m10 - m01) * s};
    }
    // Without a right, the rotation would shrink what it turns.
    return parallel ? q.normalized() : q;
}

// For unit vectors the cross product has length sin θ and d is 1 + cos θ, in the same ratio as sin
// θ/2 to cos θ/2, so scaling to unit length halves the angle. Exactly opposite vectors leave a
// norm of 0 and give the identity.
QuaternionD QuaternionD::FromToRotation(const Vector3D& u, const Vector3D& v) {
    const Vector3D cross = Vector3D::Cross(u, v);
    const double d = Vector3D::Dot(u, v) + 1;
    const double norm =
        std::sqrt(cross.z * cross.z + cross.x * cross.x + cross.y * cross.y + d * d);
    return norm > 0 ? QuaternionD{cross.x / norm, cross.y / norm, cross.z / norm, d / norm}
                    : identity;
}

double QuaternionD::Angle(const QuaternionD& a, const QuaternionD& b) {
    // A quaternion and its negative are the same rotation, hence the absolute value. The limit of
    // 1 keeps rounding errors out of acos.
    return MathEx::toPI(2 * std::acos(std::min(std::abs(Dot(a, b)), 1.0)));
}

void QuaternionD::GetAxisAngle(Vector3D& axis, double& angle) const {
    const Vector3D part{x, y, z};
    if (!(part.sqrMagnitude() > 0)) {
        axis = Vector3D::forward;
        angle = 0;
        return;
    }
    axis = part * (1 / part.magnitude());
    // A negative w means more than half a turn: −0.5 gives 240°, which toPI makes −120°.
    angle = MathEx::toPI(-1 < w && w < 1 ? 2 * std::acos(w) : 0);
}

void QuaternionD::GetAxisAngleAbs(Vector3D& axis, double& angle) const {
    GetAxisAngle(axis, angle);
    if (angle < 0) {
        axis = -axis;
        angle = -angle;
    }
}

QuaternionD QuaternionD::Slerp(const QuaternionD& from, const QuaternionD& to, double t) {
    double cosine = Dot(from, to);
    // Negating one end keeps its rotation but takes the shorter arc.
    const QuaternionD target = cosine < 0 ? to * -1 : to;
    cosine = std::abs(cosine);
    // Below about 0.0014 radians the sine becomes too small a divisor, and a straight blend hardly
    // differs. A cosine rounded above 1 lands here too and never reaches acos.
    if (!(1 - cosine > 1e-6))
        return from * (1 - t) + target * t;
    const double angle = std::acos(cosine), sine = std::sin(angle);
    return from * (std::sin((1 - t) * angle) / sine) + target * (std::sin(t * angle) / sine);
}

QuaternionD QuaternionD::SlerpAbs(const QuaternionD& qa, const QuaternionD& qb, double t) {
    Vector3D axis;
    double angle;
    (Conjugate(qa) * qb).GetAxisAngleAbs(axis, angle);
    // The turn from qa to qb, seen in qa's frame and at most half a turn, is cut to the share t.
    return qa * AngleAxis(angle * t, axis);
}

Vector3D QuaternionD::eulerAnglesD() const {
    const auto [pitch, yaw, roll] = Engine::Euler::FromQuaternion(x, y, z, w);
    return Vector3D{pitch, yaw, roll} * MathEx::Rad2Deg;
}

void QuaternionD::SetEulerAnglesD(const Vector3D& degrees) {
    *this = EulerDeg(degrees.x, degrees.y, degrees.z);
}

Vector3D QuaternionD::eulerAngles() const {
    return static_cast<Engine::Quaternion>(*this).EulerAngles();
}

void QuaternionD::SetEulerAngles(const Vector3D& degrees) {
    *this = Engine::Quaternion::Euler(static_cast<Engine::Vector3>(degrees));
}

QuaternionD QuaternionD::Rh2Lh(const QuaternionD& q) {
    return static_cast<Engine::Quaternion>(Rh2Lh2(q));
}

QuaternionD QuaternionD::SetUp(const QuaternionD& q, const Vector3D& up) {
    return LookRotation(q * Vector3D::forward, up);
}

// Takes away the part of UP along forward, so that the added turn is about forward and leaves the
// view direction alone. `side` picks the nearer of up and −up: the turn stays within a quarter,
// and what is upside down stays so. UP must not lie along forward.
QuaternionD QuaternionD::SetVertical(const QuaternionD& q, const Vector3D& UP) {
    const Vector3D up = q * Vector3D::up, forward = q * Vector3D::forward;
    const Vector3D wanted = (UP - forward * Vector3D::Dot(UP, forward)).normalized();
    const double side = Vector3D::Dot(up, wanted) > 0 ? 1 : -1;
    return FromToRotation(up * side, wanted) * q;
}

std::string QuaternionD::ToString() const {
    return ToString("F4");
}

std::string QuaternionD::ToString(const std::string& format) const {
    return TupleText(format, x, y, z, w);
}

}  // namespace Corvane::MathLib
