/*
 * Vectors for positions, directions and scales, with the products that rotations are built from.
 * Dot and Cross supply cosine and sine of the angle between unit vectors, which Quaternion uses to
 * find its axes. Normalized maps a vector without length to zero, and callers test the squared
 * length of the result to notice it.
 */
#pragma once

#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Vector2.h"

namespace Engine {

/// The world is left-handed: x right, y up, z forward (away from the viewer).
struct Vector3 {
    float x = 0;
    float y = 0;
    float z = 0;

    // Just declared here, since the type is incomplete inside its own braces. The constexpr
    // definitions follow the struct.
    static const Vector3 Zero;
    static const Vector3 One;
    static const Vector3 Right;
    static const Vector3 Up;
    static const Vector3 Forward;

    constexpr float SqrLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SqrLength()); }
    constexpr Vector2 XY() const { return {x, y}; }

    /// The zero vector stays zero.
    Vector3 Normalized() const;

    // For unit vectors this is the cosine of the angle between them: 1 along, 0 across, -1
    // opposite.
    static constexpr float Dot(const Vector3& a, const Vector3& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    // Perpendicular to both, and zero when they are parallel. The order matters: Right with Up
    // gives Forward, Up with Right gives the opposite.
    static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr Vector3 Scale(const Vector3& a, const Vector3& b) {
        return {a.x * b.x, a.y * b.y, a.z * b.z};
    }
    static float Distance(const Vector3& a, const Vector3& b);
    /// The weight is clamped to 0…1.
    static constexpr Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
};

inline constexpr Vector3 Vector3::Zero{0, 0, 0};
inline constexpr Vector3 Vector3::One{1, 1, 1};
inline constexpr Vector3 Vector3::Right{1, 0, 0};
inline constexpr Vector3 Vector3::Up{0, 1, 0};
inline constexpr Vector3 Vector3::Forward{0, 0, 1};

constexpr Vector3 operator+(const Vector3& a, const Vector3& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3 operator-(const Vector3& a, const Vector3& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3 operator-(const Vector3& v) {
    return {-v.x, -v.y, -v.z};
}
constexpr Vector3 operator*(const Vector3& v, float factor) {
    return {v.x * factor, v.y * factor, v.z * factor};
}
constexpr Vector3 operator*(float factor, const Vector3& v) {
    return v * factor;
}
constexpr Vector3 operator/(const Vector3& v, float divisor) {
    return {v.x / divisor, v.y / divisor, v.z / divisor};
}
constexpr Vector3& operator+=(Vector3& a, const Vector3& b) {
    // The sum is complete before it is assigned, so `b` may refer to `a` itself.
    return a = a + b;
}
constexpr Vector3& operator-=(Vector3& a, const Vector3& b) {
    return a = a - b;
}
constexpr Vector3& operator*=(Vector3& v, float factor) {
    return v = v * factor;
}
constexpr Vector3& operator/=(Vector3& v, float divisor) {
    return v = v / divisor;
}

/// Nearly equal: closer than 1e-5. So there is no hash, and a vector is never a map's key.
constexpr bool operator==(const Vector3& a, const Vector3& b) {
    // The margin is absolute. Near 1000 neighbouring floats are about 6e-5 apart, so there a
    // component must match exactly.
    return (a - b).SqrLength() < 1e-10f;
}

inline Vector3 Vector3::Normalized() const {
    const float length = Length();
    // Components beyond about 1.8e19 overflow when squared; the length is then infinite and finite
    // components divide to 0.
    return length > 0 ? *this / length : Vector3{};
}

inline float Vector3::Distance(const Vector3& a, const Vector3& b) {
    return (a - b).Length();
}

constexpr Vector3 Vector3::Lerp(const Vector3& a, const Vector3& b, float t) {
    // At weight 1 rounding may leave the result slightly off b.
    return a + (b - a) * Math::Clamp01(t);
}

}  // namespace Engine
