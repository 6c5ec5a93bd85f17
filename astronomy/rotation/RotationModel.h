#pragma once

#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy::Planets::Theories {

/// How a body is turned at a Julian date. Its pole is the body's +y axis.
class RotationModel {
public:
    virtual ~RotationModel() = default;

    /// The turn about the pole.
    virtual MathLib::QuaternionD ComputeSpin(double t) const = 0;
    /// Where the pole points, in the frame that the model is told in.
    virtual MathLib::QuaternionD ComputeEquatorOrientation(double t) const = 0;
    /// Days; negative for Venus, which turns backwards.
    virtual double Period() const = 0;
};

}  // namespace Corvane::Astronomy::Planets::Theories
