/*
 * A pair of 32-bit integers with its arithmetic, usable in constant expressions apart from the
 * text output. Sums, differences and products are computed in uint32_t and cast back, so they wrap
 * where signed arithmetic would be undefined. Negation and multiplication by a number go through
 * subtraction and Scale and so follow the same rule.
 */
#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace Corvane::MathLib {

/// Two whole numbers. Arithmetic wraps around at the ends of 32 bits.
struct Vector2I {
    int32_t x = 0;
    int32_t y = 0;

    // Only declared here: a constexpr member of the struct's own type needs the complete struct,
    // so the values follow below it.
    static const Vector2I zero;
    static const Vector2I one;
    static const Vector2I right;
    static const Vector2I left;
    static const Vector2I up;
    static const Vector2I down;

    constexpr Vector2I() = default;
    constexpr Vector2I(int32_t x, int32_t y) : x(x), y(y) {}
    /// Cut towards zero.
    explicit constexpr Vector2I(const Engine::Vector2& v)
        : x(static_cast<int32_t>(v.x)), y(static_cast<int32_t>(v.y)) {}
    // Cuts like the constructor above. A component must fit int32_t once cut, since the cast is
    // undefined otherwise.
    explicit constexpr Vector2I(const Engine::Vector3& v) : Vector2I(v.XY()) {}

    // A float holds whole numbers exactly only up to 2^24, so 16777217 becomes 16777216.
    constexpr operator Engine::Vector2() const {
        return {static_cast<float>(x), static_cast<float>(y)};
    }

    static constexpr Vector2I Scale(const Vector2I& a, const Vector2I& b);

    /// For people: plain numbers, or each in a pattern of their own.
    std::string ToString() const;
    std::string ToString(const std::string& format) const;

    friend constexpr bool operator==(const Vector2I& a, const Vector2I& b) {
        return a.x == b.x && a.y == b.y;
    }
};

inline constexpr Vector2I Vector2I::zero{0, 0};
inline constexpr Vector2I Vector2I::one{1, 1};
inline constexpr Vector2I Vector2I::right{1, 0};
inline constexpr Vector2I Vector2I::left{-1, 0};
inline constexpr Vector2I Vector2I::up{0, 1};
inline constexpr Vector2I Vector2I::down{0, -1};

constexpr Vector2I Vector2I::Scale(const Vector2I& a, const Vector2I& b) {
    // Unsigned, since only that may overflow.
    return {static_cast<int32_t>(uint32_t(a.x) * uint32_t(b.x)),
            static_cast<int32_t>(uint32_t(a.y) * uint32_t(b.y))};
}

constexpr Vector2I operator+(const Vector2I& a, const Vector2I& b) {
    return {static_cast<int32_t>(uint32_t(a.x) + uint32_t(b.x)),
            static_cast<int32_t>(uint32_t(a.y) + uint32_t(b.y))};
}
constexpr Vector2I operator-(const Vector2I& a, const Vector2I& b) {
    return {static_cast<int32_t>(uint32_t(a.x) - uint32_t(b.x)),
            static_cast<int32_t>(uint32_t(a.y) - uint32_t(b.y))};
}
// The lowest int32_t has no positive counterpart and comes back unchanged.
constexpr Vector2I operator-(const Vector2I& v) {
    return Vector2I::zero - v;
}
constexpr Vector2I operator*(const Vector2I& v, int32_t factor) {
    return Vector2I::Scale(v, {factor, factor});
}
constexpr Vector2I operator*(int32_t factor, const Vector2I& v) {
    return v * factor;
}

}  // namespace Corvane::MathLib
