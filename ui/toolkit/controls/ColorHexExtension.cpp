/*
 * Writes a colour as hex digits, two for each channel.
 */
#include "ui/toolkit/controls/ColorHexExtension.h"

#include <fmt/format.h>

#include <cmath>

namespace ColorHexExtension {

std::string Hex(const Engine::Color& color) {
    // Rounds to the nearest step instead of cutting off: 0.5 gives 127.5, then 128, "80".
    const auto channel = [](float value) { return static_cast<int>(std::nearbyint(value * 255)); };
    return fmt::format("{:02x}{:02x}{:02x}{:02x}", channel(color.r), channel(color.g),
                       channel(color.b), channel(color.a));
}

}  // namespace ColorHexExtension
