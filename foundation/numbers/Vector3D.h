#pragma once

#include <cmath>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace Corvane::MathLib {

/// Vectors whose squared distance lies below this are equal: 1e-5 squared in single precision.
constexpr double VectorEqualityEpsilon = 9.999999439624929e-11;

/// The position and direction type of the whole system.
/// It widens from the engine's vectors by itself and narrows to them only when asked to.
struct Vector3D {
    double x = 0;
    double y = 0;
    double z = 0;

    static const Vector3D zero;
    static const Vector3D one;
    static const Vector3D right;
    static const Vector3D left;
    static const Vector3D up;
    static const Vector3D down;
    static const Vector3D forward;
    static const Vector3D back;

    constexpr Vector3D() = default;
    constexpr Vector3D(double x, double y, double z) : x(x), y(y), z(z) {}
    constexpr Vector3D(const Engine::Vector3& v) : x(v.x), y(v.y), z(v.z) {}
    constexpr Vector3D(const Engine::Vector2& v) : x(v.x), y(v.y) {}

    explicit constexpr operator Engine::Vector3() const {
        return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
    }
    explicit constexpr operator Engine::Vector2() const {
        return {static_cast<float>(x), static_cast<float>(y)};
    }

    constexpr double sqrMagnitude() const { return x * x + y * y + z * z; }
    double magnitude() const { return std::sqrt(sqrMagnitude()); }
    /// A vector without length stays as it is.
    Vector3D normalized() const;
    /// Perpendicular to this one, of any length; zero for (a, −a, a).
    constexpr Vector3D orthogonal() const { return {y + z, z - x, -x - y}; }

    static double Magnitude(const Vector3D& a) { return a.magnitude(); }
    static constexpr double SqrMagnitude(const Vector3D& a) { return a.sqrMagnitude(); }
    static Vector3D Normalize(const Vector3D& a);

    static constexpr double Dot(const Vector3D& a, const Vector3D& b) {
        return a.x * b.x + a.y * b.y + a.z * b.z;
    }
    static constexpr Vector3D Cross(const Vector3D& a, const Vector3D& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    static constexpr Vector3D Scale(const Vector3D& a, const Vector3D& b) {
        return {a.x * b.x, a.y * b.y, a.z * b.z};
    }
    static constexpr double SqrDistance(const Vector3D& a, const Vector3D& b);
    static double Distance(const Vector3D& a, const Vector3D& b) {
        return std::sqrt(SqrDistance(a, b));
    }

    /// Radians in [0, π], exact for tiny angles too; 0 with a vector without length.
    static double Angle(const Vector3D& from, const Vector3D& to);
    /// The same, negative when `to` lies the other way round the axis.
    static double SignedAngle(const Vector3D& from, const Vector3D& to, const Vector3D& axis);
    /// From the point `vert` to the segment between the other two.
    static double DistanceToSegment(const Vector3D& vert, const Vector3D& vert1,
                                    const Vector3D& vert2);

    /// For people: four decimals, or each component in a pattern of their own.
    std::string ToString() const;
    std::string ToString(const std::string& format) const;
};

inline constexpr Vector3D Vector3D::zero{0, 0, 0};
inline constexpr Vector3D Vector3D::one{1, 1, 1};
inline constexpr Vector3D Vector3D::right{1, 0, 0};
inline constexpr Vector3D Vector3D::left{-1, 0, 0};
inline constexpr Vector3D Vector3D::up{0, 1, 0};
inline constexpr Vector3D Vector3D::down{0, -1, 0};
inline constexpr Vector3D Vector3D::forward{0, 0, 1};
inline constexpr Vector3D Vector3D::back{0, 0, -1};

constexpr Vector3D operator+(const Vector3D& a, const Vector3D& b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3D operator-(const Vector3D& a, const Vector3D& b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3D operator-(const Vector3D& v) {
    return {-v.x, -v.y, -v.z};
}
constexpr Vector3D operator*(const Vector3D& v, double factor) {
    return {v.x * factor, v.y * factor, v.z * factor};
}
constexpr Vector3D operator*(double factor, const Vector3D& v) {
    return v * factor;
}
constexpr Vector3D operator/(const Vector3D& v, double divisor) {
    return v * (1 / divisor);
}
constexpr Vector3D& operator+=(Vector3D& a, const Vector3D& b) {
    return a = a + b;
}
constexpr Vector3D& operator-=(Vector3D& a, const Vector3D& b) {
    return a = a - b;
}
constexpr Vector3D& operator*=(Vector3D& v, double factor) {
    return v = v * factor;
}
constexpr Vector3D& operator/=(Vector3D& v, double divisor) {
    return v = v / divisor;
}

/// Nearly equal, so there is no hash. Where a component isn't a number, both answers are false.
constexpr bool operator==(const Vector3D& a, const Vector3D& b) {
    return Vector3D::SqrDistance(a, b) < VectorEqualityEpsilon;
}
constexpr bool operator!=(const Vector3D& a, const Vector3D& b) {
    return Vector3D::SqrDistance(a, b) >= VectorEqualityEpsilon;
}

constexpr double Vector3D::SqrDistance(const Vector3D& a, const Vector3D& b) {
    return (a - b).sqrMagnitude();
}

}  // namespace Corvane::MathLib
