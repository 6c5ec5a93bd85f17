#pragma once

#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

/// Somebody who stands on a planet and looks at the sky. Lengths are Earth radii.
class INavigator {
public:
    virtual ~INavigator() = default;

    /// From the planet's centre.
    virtual MathLib::Vector3D Position(double JD) = 0;
    /// The planet's centre, from the Sun in the true scale.
    virtual MathLib::Vector3D Center(double JD) = 0;
    virtual MathLib::Vector3D Forward(double JD) = 0;
    /// Away from the ground.
    virtual MathLib::Vector3D Up(double JD) = 0;
    /// The horizontal frame: +z north, +x east.
    virtual MathLib::QuaternionD LookRotation(double JD) = 0;
    /// The frame that turns with the planet.
    virtual MathLib::QuaternionD PlanetLocalRotation(double JD) = 0;
};

}  // namespace Corvane::Sky
