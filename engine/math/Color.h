/*
 * A colour of four floats with componentwise arithmetic. The operators treat alpha like the other
 * components and don't clamp, so sums may pass 1 and differences may be negative, which Lerp
 * relies on.
 */
#pragma once

#include "engine/math/Math.h"
#include "engine/math/Vector4.h"

namespace Engine {

/// Components are 0…1, and may lie above it for light. Not multiplied by alpha.
struct Color {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 1;

    static const Color White;
    static const Color Black;
    /// Transparent black.
    static const Color Clear;

    constexpr bool operator==(const Color&) const = default;

    constexpr Vector4 ToVector4() const { return {r, g, b, a}; }
    static constexpr Color FromVector4(const Vector4& v) { return {v.x, v.y, v.z, v.w}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }

    /// The weight is clamped to 0…1.
    static constexpr Color Lerp(const Color& a, const Color& b, float t);
};

// Defined out here because Color is still incomplete inside its own braces.
inline constexpr Color Color::White{1, 1, 1, 1};
inline constexpr Color Color::Black{0, 0, 0, 1};
inline constexpr Color Color::Clear{0, 0, 0, 0};

constexpr Color operator+(const Color& a, const Color& b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a};
}
constexpr Color operator-(const Color& a, const Color& b) {
    return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a};
}
constexpr Color operator*(const Color& a, const Color& b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
// Scales alpha too; WithAlpha can put the old one back.
constexpr Color operator*(const Color& color, float factor) {
    return {color.r * factor, color.g * factor, color.b * factor, color.a * factor};
}

// Stands after the operators because it uses them. From 0.2 to 0.6 with t = 0.25 gives 0.3; t = 3
// counts as 1.
constexpr Color Color::Lerp(const Color& a, const Color& b, float t) {
    return a + (b - a) * Math::Clamp01(t);
}

}  // namespace Engine
