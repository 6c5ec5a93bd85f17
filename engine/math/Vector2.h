/*
 * Arithmetic on pairs of floats, component by component. The compound operators rest on the simple
 * ones, and Distance and equality on subtraction and SqrLength, so a change to those carries over.
 * What needs a square root is not constexpr.
 */
#pragma once

#include <cmath>

#include "engine/math/Math.h"

namespace Engine {

struct Vector2 {
    float x = 0;
    float y = 0;

    // Enough for comparing lengths, and spares the root.
    constexpr float SqrLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SqrLength()); }

    /// The zero vector stays zero.
    Vector2 Normalized() const;

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    static constexpr Vector2 Scale(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
    static float Distance(Vector2 a, Vector2 b);
    /// The weight is clamped to 0…1.
    static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t);
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2 operator-(Vector2 a, Vector2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 operator-(Vector2 v) {
    return {-v.x, -v.y};
}
constexpr Vector2 operator*(Vector2 v, float factor) {
    return {v.x * factor, v.y * factor};
}
constexpr Vector2 operator*(float factor, Vector2 v) {
    return v * factor;
}
constexpr Vector2 operator/(Vector2 v, float divisor) {
    // Not checked: a divisor of 0 gives infinities or NaN.
    return {v.x / divisor, v.y / divisor};
}
constexpr Vector2& operator+=(Vector2& a, Vector2 b) {
    return a = a + b;
}
constexpr Vector2& operator-=(Vector2& a, Vector2 b) {
    return a = a - b;
}
constexpr Vector2& operator*=(Vector2& v, float factor) {
    return v = v * factor;
}
constexpr Vector2& operator/=(Vector2& v, float divisor) {
    return v = v / divisor;
}

/// Nearly equal: closer than 1e-5. So there is no hash, and a vector is never a map's key.
constexpr bool operator==(Vector2 a, Vector2 b) {
    // Compares squares, hence 1e-10. Not transitive: 0 equals 8e-6 and that equals 1.6e-5, but 0
    // does not equal 1.6e-5.
    return (a - b).SqrLength() < 1e-10f;
}

inline Vector2 Vector2::Normalized() const {
    const float length = Length();
    // NaN fails the test and gives zero, as do components so tiny that their squares underflow,
    // such as 1e-30.
    return length > 0 ? *this / length : Vector2{};
}

inline float Vector2::Distance(Vector2 a, Vector2 b) {
    return (a - b).Length();
}

constexpr Vector2 Vector2::Lerp(Vector2 a, Vector2 b, float t) {
    // A weight of 1.5 between (0, 0) and (10, 0) stops at (10, 0).
    return a + (b - a) * Math::Clamp01(t);
}

}  // namespace Engine
