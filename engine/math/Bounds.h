/*
 * An axis-parallel box that can test points and grow around points or other boxes. Center and
 * extents are what is stored; corners and size are computed from them. Growing works on each axis
 * separately, through Widen.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/math/Vector3.h"

namespace Engine {

/// An axis-parallel box; `extents` are half its size. Infinite extents hold everything.
struct Bounds {
    Vector3 center;
    Vector3 extents;

    static constexpr Bounds Infinite() {
        constexpr float Everything = std::numeric_limits<float>::infinity();
        return {{}, {Everything, Everything, Everything}};
    }

    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2; }

    bool Contains(const Vector3& point) const {
        // Points on the border are inside, and a negative extent holds nothing.
        return std::abs(point.x - center.x) <= extents.x &&
               std::abs(point.y - center.y) <= extents.y &&
               std::abs(point.z - center.z) <= extents.z;
    }

    // A point counts as a box without size.
    void Encapsulate(const Vector3& point) { Encapsulate({point, {}}); }
    void Encapsulate(const Bounds& other) {
        Widen(center.x, extents.x, other.center.x, other.extents.x);
        Widen(center.y, extents.y, other.center.y, other.extents.y);
        Widen(center.z, extents.z, other.center.z, other.extents.z);
    }

private:
    // Works on one axis: center 0 with extent 1, widened by center 4 with extent 1, spans −1 to 5
    // and becomes center 2 with extent 3.
    static void Widen(float& center, float& extent, float otherCenter, float otherExtent) {
        const float min = std::min(center - extent, otherCenter - otherExtent);
        const float max = std::max(center + extent, otherCenter + otherExtent);
        // An infinite side has no middle.
        const bool infinite = std::isinf(max - min);
        // −∞ + ∞ would be NaN and make Contains fail for every point.
        center = infinite ? 0 : min + (max - min) / 2;
        extent = (max - min) / 2;
    }
};

}  // namespace Engine
