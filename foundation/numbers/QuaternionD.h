#pragma once

#include <string>

#include "engine/math/Quaternion.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::MathLib {

/// The orientation type of the whole system; w is the scalar part.
///
/// **Angles are radians here**, degrees in the engine's Quaternion. In q * r the right factor acts
/// first. Nothing is normalised unless a line says so: operations expect unit quaternions.
/// A positive angle about +y turns z towards x.
struct QuaternionD {
    double x = 0;
    double y = 0;
    double z = 0;
    double w = 1;

    static const QuaternionD identity;

    constexpr QuaternionD() = default;
    constexpr QuaternionD(double x, double y, double z, double w) : x(x), y(y), z(z), w(w) {}
    constexpr QuaternionD(const Engine::Quaternion& q) : x(q.x), y(q.y), z(q.z), w(q.w) {}

    explicit constexpr operator Engine::Quaternion() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z),
                static_cast<float>(w)};
    }

    /// Not a number in every component for the zero quaternion.
    QuaternionD normalized() const;

    static QuaternionD XRotation(double radians);
    static QuaternionD YRotation(double radians);
    static QuaternionD ZRotation(double radians);
    /// The axis may have any length; without one it is the identity.
    static QuaternionD AngleAxis(double angle, const Vector3D& axis);
    /// Rolls about z first, then pitches about x, then turns about y.
    static QuaternionD EulerRad(double pitch, double yaw, double roll);
    static QuaternionD EulerDeg(double pitch, double yaw, double roll);
    /// Turns (0, 0, 1) to the unit vector `forward` and (0, 1, 0) as near to `up` as can be.
    static QuaternionD LookRotation(const Vector3D& forward, const Vector3D& up = Vector3D::up);
    /// Between unit vectors; the identity for opposite ones.
    static QuaternionD FromToRotation(const Vector3D& u, const Vector3D& v);

    static constexpr double Dot(const QuaternionD& a, const QuaternionD& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
    /// Radians of the turn between two rotations, in [0, π].
    static double Angle(const QuaternionD& a, const QuaternionD& b);
    /// An angle in (−π, π]: negative for w < 0.
    void GetAxisAngle(Vector3D& axis, double& angle) const;
    /// An angle in [0, π].
    void GetAxisAngleAbs(Vector3D& axis, double& angle) const;

    static constexpr QuaternionD Conjugate(const QuaternionD& q) { return {-q.x, -q.y, -q.z, q.w}; }
    /// Of a unit quaternion.
    static constexpr QuaternionD Inverse(const QuaternionD& q) { return Conjugate(q); }
    /// Of any quaternion but zero.
    constexpr QuaternionD Inverse() const {
        const double n = x * x + y * y + z * z + w * w;
        return {-x / n, -y / n, -z / n, w / n};
    }

    /// The shorter way round at even speed; t beyond 0…1 goes on.
    static QuaternionD Slerp(const QuaternionD& from, const QuaternionD& to, double t);
    /// The same by the axis and angle between the two.
    static QuaternionD SlerpAbs(const QuaternionD& qa, const QuaternionD& qb, double t);

    /// Degrees: pitch in [−90, 90], yaw and roll in [−180, 180].
    Vector3D eulerAnglesD() const;
    void SetEulerAnglesD(const Vector3D& degrees);
    /// Degrees in [0, 360), in single precision as the engine gives them.
    Vector3D eulerAngles() const;
    void SetEulerAngles(const Vector3D& degrees);

    /// The same rotation in a frame whose y and z axes are reversed, rounded to single precision.
    /// For turning rotations of a right-handed frame into the scene's.
    static QuaternionD Rh2Lh(const QuaternionD& q);
    /// The same in full precision.
    static constexpr QuaternionD Rh2Lh2(const QuaternionD& q) { return {q.x, -q.y, -q.z, q.w}; }

    /// Looks the same way as q, with another up direction.
    static QuaternionD SetUp(const QuaternionD& q, const Vector3D& up);
    /// Stands q upright about its viewing axis, by less than a quarter turn: what hung upside down
    /// stays so.
    static QuaternionD SetVertical(const QuaternionD& q, const Vector3D& UP);

    /// For people: four decimals, or each component in a pattern of their own.
    std::string ToString() const;
    std::string ToString(const std::string& format) const;
};

inline constexpr QuaternionD QuaternionD::identity{0, 0, 0, 1};

constexpr QuaternionD operator*(const QuaternionD& q, const QuaternionD& r) {
    return {q.w * r.x + q.x * r.w + q.y * r.z - q.z * r.y,
            q.w * r.y + q.y * r.w + q.z * r.x - q.x * r.z,
            q.w * r.z + q.z * r.w + q.x * r.y - q.y * r.x,
            q.w * r.w - q.x * r.x - q.y * r.y - q.z * r.z};
}
constexpr QuaternionD operator+(const QuaternionD& a, const QuaternionD& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr QuaternionD operator-(const QuaternionD& a, const QuaternionD& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
constexpr QuaternionD operator*(const QuaternionD& q, double factor) {
    return {q.x * factor, q.y * factor, q.z * factor, q.w * factor};
}
constexpr QuaternionD operator*(double factor, const QuaternionD& q) {
    return q * factor;
}

/// Turns a vector. q that isn't of length 1 also scales it, by its squared length.
constexpr Vector3D operator*(const QuaternionD& q, const Vector3D& v) {
    // The vector part of q·v·conj(q), written out with u = (q.x, q.y, q.z).
    const Vector3D u{q.x, q.y, q.z};
    return v * (q.w * q.w - u.sqrMagnitude()) + u * (2 * Vector3D::Dot(u, v)) +
           Vector3D::Cross(u, v) * (2 * q.w);
}
constexpr Vector3D operator*(const Vector3D& v, const QuaternionD& q) {
    return q * v;
}
constexpr Vector3D operator*(const QuaternionD& q, const Engine::Vector3& v) {
    return q * Vector3D(v);
}

}  // namespace Corvane::MathLib
