#pragma once

#include "engine/math/Vector2.h"

namespace Engine {

/// x and y are the lower left corner; rectangles of pixels count from the screen's lower left.
struct Rect {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    constexpr bool operator==(const Rect&) const = default;

    constexpr float xMin() const { return x; }
    constexpr float xMax() const { return x + width; }
    constexpr float yMin() const { return y; }
    constexpr float yMax() const { return y + height; }
    constexpr Vector2 Position() const { return {x, y}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }

    /// The lower and left edges belong to it, the upper and right ones don't.
    constexpr bool Contains(Vector2 point) const {
        return point.x >= xMin() && point.x < xMax() && point.y >= yMin() && point.y < yMax();
    }
    constexpr bool Overlaps(const Rect& other) const {
        return other.xMax() > xMin() && other.xMin() < xMax() && other.yMax() > yMin() &&
               other.yMin() < yMax();
    }

    static constexpr Rect MinMax(float xMin, float yMin, float xMax, float yMax) {
        return {xMin, yMin, xMax - xMin, yMax - yMin};
    }
};

}  // namespace Engine
