#pragma once

#include <cstdint>

#include "engine/math/Color.h"

namespace Engine {

/// A colour in four bytes, as in pixels and vertices.
struct Color32 {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 255;

    constexpr bool operator==(const Color32&) const = default;

    constexpr Color ToColor() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

    /// Clamped to 0…1 and rounded.
    static constexpr Color32 FromColor(const Color& color) {
        constexpr auto byte = [](float value) {
            return static_cast<uint8_t>(Math::Clamp01(value) * 255 + 0.5f);
        };
        return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
    }
};

}  // namespace Engine
