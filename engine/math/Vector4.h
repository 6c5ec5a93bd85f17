/*
 * Four floats that serve as matrix rows and columns and as points or directions on their way
 * through a matrix. The operators treat w like the other three components and give it no special
 * meaning; that comes from Matrix4x4, which sets w to 1 for points and 0 for directions.
 */
#pragma once

#include <cmath>

#include "engine/math/Math.h"
#include "engine/math/Vector3.h"

namespace Engine {

struct Vector4 {
    float x = 0;
    float y = 0;
    float z = 0;
    // Left at 0, the translation of a matrix has no effect on the vector; a point needs 1 here.
    float w = 0;

    constexpr float SqrLength() const { return x * x + y * y + z * z + w * w; }
    float Length() const { return std::sqrt(SqrLength()); }
    // Drops w without dividing by it, so Project has to divide by w itself.
    constexpr Vector3 XYZ() const { return {x, y, z}; }

    /// The zero vector stays zero.
    Vector4 Normalized() const;

    static constexpr float Dot(const Vector4& a, const Vector4& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
    static constexpr Vector4 Scale(const Vector4& a, const Vector4& b) {
        return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w};
    }
    static float Distance(const Vector4& a, const Vector4& b);
    /// The weight is clamped to 0…1.
    static constexpr Vector4 Lerp(const Vector4& a, const Vector4& b, float t);
};

constexpr Vector4 operator+(const Vector4& a, const Vector4& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr Vector4 operator-(const Vector4& a, const Vector4& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
// Flips w as well: (1, 0, 0, 1) becomes (-1, 0, 0, -1), which is the same point after a division
// by w.
constexpr Vector4 operator-(const Vector4& v) {
    return {-v.x, -v.y, -v.z, -v.w};
}
constexpr Vector4 operator*(const Vector4& v, float factor) {
    return {v.x * factor, v.y * factor, v.z * factor, v.w * factor};
}
constexpr Vector4 operator*(float factor, const Vector4& v) {
    return v * factor;
}
constexpr Vector4 operator/(const Vector4& v, float divisor) {
    return {v.x / divisor, v.y / divisor, v.z / divisor, v.w / divisor};
}
constexpr Vector4& operator+=(Vector4& a, const Vector4& b) {
    return a = a + b;
}
constexpr Vector4& operator-=(Vector4& a, const Vector4& b) {
    return a = a - b;
}
constexpr Vector4& operator*=(Vector4& v, float factor) {
    return v = v * factor;
}
constexpr Vector4& operator/=(Vector4& v, float divisor) {
    return v = v / divisor;
}

/// Nearly equal: closer than 1e-5. So there is no hash, and a vector is never a map's key.
constexpr bool operator==(const Vector4& a, const Vector4& b) {
    // Compares w too, so (2, 0, 0, 2) and (1, 0, 0, 1) differ although dividing by w makes them
    // one point.
    return (a - b).SqrLength() < 1e-10f;
}

inline Vector4 Vector4::Normalized() const {
    const float length = Length();
    // The length takes in w: (0, 0, 3, 4) becomes (0, 0, 0.6, 0.8), so XYZ of the result need not
    // have length 1.
    return length > 0 ? *this / length : Vector4{};
}

inline float Vector4::Distance(const Vector4& a, const Vector4& b) {
    return (a - b).Length();
}

constexpr Vector4 Vector4::Lerp(const Vector4& a, const Vector4& b, float t) {
    // Blends w along with the rest: a quarter of the way from w = 0 to w = 1 it is 0.25.
    return a + (b - a) * Math::Clamp01(t);
}

}  // namespace Engine
