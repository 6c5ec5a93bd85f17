#pragma once

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy {

/// Axes in which an orbit or a body's rotation is told.
class ReferenceFrame {
public:
    virtual ~ReferenceFrame() = default;

    /// Turns the J2000 ecliptic axes into this frame's; its conjugate brings a position back.
    virtual MathLib::QuaternionD getOrientation(double tjd) const = 0;
};

class J2000EclipticFrame : public ReferenceFrame {
public:
    MathLib::QuaternionD getOrientation(double) const override {
        return MathLib::QuaternionD::identity;
    }
};

class J2000EquatorFrame : public ReferenceFrame {
public:
    inline static const MathLib::QuaternionD J2000EquatorFrameRotation =
        MathLib::QuaternionD::XRotation(0.4090928022894658);

    MathLib::QuaternionD getOrientation(double) const override { return J2000EquatorFrameRotation; }
};

}  // namespace Corvane::Astronomy
