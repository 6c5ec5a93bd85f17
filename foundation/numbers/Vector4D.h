#pragma once

#include <cmath>
#include <string>

#include "foundation/numbers/Vector3D.h"

namespace Corvane::MathLib {

struct Vector4D {
    double x = 0;
    double y = 0;
    double z = 0;
    double w = 0;

    static const Vector4D zero;
    static const Vector4D one;

    constexpr Vector4D() = default;
    constexpr Vector4D(double x, double y, double z, double w) : x(x), y(y), z(z), w(w) {}
    constexpr Vector4D(const Vector3D& v, double w = 0) : x(v.x), y(v.y), z(v.z), w(w) {}
    constexpr Vector4D(const Engine::Vector3& v) : x(v.x), y(v.y), z(v.z) {}
    constexpr Vector4D(const Engine::Vector2& v) : x(v.x), y(v.y) {}

    explicit constexpr operator Vector3D() const { return {x, y, z}; }
    explicit constexpr operator Engine::Vector3() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    }

    constexpr double sqrMagnitude() const { return x * x + y * y + z * z + w * w; }
    double magnitude() const { return std::sqrt(sqrMagnitude()); }
    /// A vector without length stays as it is.
    Vector4D normalized() const { return Normalize(*this); }

    static double Magnitude(const Vector4D& a) { return a.magnitude(); }
    static constexpr double SqrMagnitude(const Vector4D& a) { return a.sqrMagnitude(); }
    static Vector4D Normalize(const Vector4D& a);

    static constexpr double Dot(const Vector4D& a, const Vector4D& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    }
    static double Distance(const Vector4D& a, const Vector4D& b);
    /// Radians in [0, π]; 0 with a vector without length.
    static double Angle(const Vector4D& from, const Vector4D& to);
    /// From the point `vert` to the segment between the other two.
    static double DistanceToSegment(const Vector4D& vert, const Vector4D& vert1,
                                    const Vector4D& vert2);

    /// For people: four decimals, or each component in a pattern of their own.
    std::string ToString() const;
    std::string ToString(const std::string& format) const;
};

inline constexpr Vector4D Vector4D::zero{0, 0, 0, 0};
inline constexpr Vector4D Vector4D::one{1, 1, 1, 1};

constexpr Vector4D operator+(const Vector4D& a, const Vector4D& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w};
}
constexpr Vector4D operator-(const Vector4D& a, const Vector4D& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w};
}
constexpr Vector4D operator-(const Vector4D& v) {
    return {-v.x, -v.y, -v.z, -v.w};
}
constexpr Vector4D operator*(const Vector4D& v, double factor) {
    return {v.x * factor, v.y * factor, v.z * factor, v.w * factor};
}
constexpr Vector4D operator*(double factor, const Vector4D& v) {
    return v * factor;
}
constexpr Vector4D operator/(const Vector4D& v, double divisor) {
    return v * (1 / divisor);
}

/// Nearly equal, so there is no hash. Where a component isn't a number, both answers are false.
constexpr bool operator==(const Vector4D& a, const Vector4D& b) {
    return (a - b).sqrMagnitude() < VectorEqualityEpsilon;
}
constexpr bool operator!=(const Vector4D& a, const Vector4D& b) {
    return (a - b).sqrMagnitude() >= VectorEqualityEpsilon;
}

}  // namespace Corvane::MathLib
