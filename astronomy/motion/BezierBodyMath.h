#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// A Bézier curve that leaves one model and reaches another along their speeds; the coefficients
/// tell how far it follows each. All three models need caches.
class BezierBodyMath : public BaseBodyMath {
public:
    BezierBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from, MotionMath::BodyPtr next,
                   double startJD, double finishJD, double startCoef, double finishCoef);

    /// Lets the curve come down from above. Once, right after construction.
    void SetLanding(double coef);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    /// Days that the way between both points takes at their mean speed
    double PlainDuration() const;

    double startJD_, T_;
    MathLib::Vector3D X1_, S1_, X2_, S2_;
    MathLib::Vector3D Y1_, Y2_;  // Inner control points
};

}  // namespace Corvane::Astronomy
