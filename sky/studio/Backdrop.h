#pragma once

#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {

class SolarObject;

/// A moment and a place from which one body, such as a spacecraft, is seen before another one, both
/// in sunlight.
struct Backdrop {
    double JD = 0;
    MathLib::Vector3D direction;  // from the body to the eye, along the scene's axes
    MathLib::Vector3D up;         // of the picture

    /// The best one within so many days. A large body lies below like ground with its horizon, a
    /// small one beside. `fieldOfView` is the vertical one, in degrees.
    static Backdrop Find(SolarObject& body, SolarObject& behind, double JD, double days,
                         double fieldOfView);
};

}  // namespace Corvane::Sky
