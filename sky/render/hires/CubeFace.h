#pragma once

#include <array>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"

namespace Corvane::Sky::HiRes {

/// One side of the cube that is blown up to a globe. A place on it has two coordinates from 0 to 1:
/// seen from outside, u runs to the right and v upwards.
struct CubeFace {
    const char* name;  // As its folder is called
    Engine::Quaternion rotation;

    /// The unit vector of the globe.
    Engine::Vector3 DirectionAt(const Engine::Vector2& place) const;
    /// Only for directions that lie on this face.
    Engine::Vector2 PlaceOf(const Engine::Vector3& direction) const;

    /// In the order of their numbers.
    static const std::array<CubeFace, 6>& All();
    /// The number of the face on which a direction lies.
    static int Under(const Engine::Vector3& direction);
};

}  // namespace Corvane::Sky::HiRes
