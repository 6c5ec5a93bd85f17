/*
 * Gives points along a ray; the unit direction makes the parameter a length.
 */
#pragma once

#include "engine/math/Vector3.h"

namespace Engine {

struct Ray {
    Vector3 origin;
    Vector3 direction;  // of length 1

    constexpr Vector3 PointAt(float distance) const { return origin + direction * distance; }
};

}  // namespace Engine
