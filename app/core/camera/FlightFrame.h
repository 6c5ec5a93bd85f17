#pragma once

#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Kelvara2 {

/// How the frame of a body turns between two dates.
struct FrameTurn {
    FrameTurn(const Sky::SolarObject& body, double from, double to);
    MathLib::QuaternionD rotation;
    double angle;
};

/// The same for a spacecraft, as far as it is motion. Where two pieces of a flight join, the frame
/// may leap far more than the craft has moved: then there is no turn.
MathLib::QuaternionD TurnOfFlight(Sky::SolarObject& craft, double from, double to);

}  // namespace Corvane::Kelvara2
