#pragma once

#include <cmath>

#include "engine/math/Euler.h"
#include "engine/math/Math.h"
#include "engine/math/Vector3.h"

namespace Engine {

/// A rotation; angles are degrees here. In p * q the right factor acts first.
/// A positive angle about +y turns z towards x, one about +z turns x towards y.
struct Quaternion {
    float x = 0;
    float y = 0;
    float z = 0;
    float w = 1;

    static const Quaternion Identity;

    constexpr bool operator==(const Quaternion&) const = default;

    /// Undoes the rotation; the identity for the zero quaternion.
    Quaternion Inverse() const;
    /// The identity for the zero quaternion.
    Quaternion Normalized() const;

    /// Degrees about x, y and z, each in [0, 360).
    Vector3 EulerAngles() const;
    /// Rolls about z first, then turns about x, then about y.
    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(const Vector3& angles) { return Euler(angles.x, angles.y, angles.z); }

    /// The identity for an axis without length.
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    /// The shortest rotation between two directions of any length.
    static Quaternion FromToRotation(const Vector3& from, const Vector3& to);
    /// Turns (0, 0, 1) to `forward` and (0, 1, 0) as near to `up` as can be. Always a unit
    /// rotation: with `up` along `forward` another one is taken, without `forward` the identity.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up);

    static constexpr float Dot(const Quaternion& a, const Quaternion& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
    /// Degrees of the turn between two rotations, 0…180.
    static float Angle(const Quaternion& a, const Quaternion& b);
    /// The shorter way round, at even speed. The weight is clamped to 0…1.
    static Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
    /// The shorter way round, linear and then normalised. The weight is clamped to 0…1.
    static Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t);
};

inline constexpr Quaternion Quaternion::Identity{0, 0, 0, 1};

constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y,
            a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x,
            a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
    // q·v·conj(q), written out with the vector part u.
    const Vector3 u{q.x, q.y, q.z};
    return (q.w * q.w - u.SqrLength()) * v + 2 * Vector3::Dot(u, v) * u +
           2 * q.w * Vector3::Cross(u, v);
}

}  // namespace Engine
