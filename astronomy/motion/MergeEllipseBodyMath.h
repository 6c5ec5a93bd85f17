#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// Carries a spacecraft from the orbit of one model onto that of another around the same parent,
/// while plane, angle and distance blend. All three need caches.
class MergeEllipseBodyMath : public BaseBodyMath {
public:
    MergeEllipseBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                         MotionMath::BodyPtr next, double startJD, double finishJD);

    MathLib::Vector3D GetPosition(double jd) override;
    double OrbitPeriod(double jd) override;

private:
    /// A noticeably eccentric satellite orbit: the arc then ends on that very ellipse.
    void FindTargetEllipse(double period2, double lengthAfter, double firstAngle);
    double WholeTurns() const;
    double AngleAt(double t) const;
    double DistanceOnEllipse(double& theta) const;

    MotionMath::BodyPtr parent_, from_, next_;
    double startJD_, finishJD_;
    double angle_ = 0, angle0_ = 0;             // Radians, the whole way
    double angleSpeed1_ = 0, angleSpeed2_ = 0;  // Radians a day at the ends
    double h1_ = 0, h2_ = 0;                    // Distances at the ends
    double dh1_ = 0, dh2_ = 0;                  // Their change a day
    double E_ = 0, A_ = 0;                      // Target ellipse; E 0: none
    double Fi_ = 0, Fi0_ = 0;                   // True and eccentric anomaly where the arc ends
    MathLib::Vector3D p1_, n1_;                 // Direction and pole at the start
    MathLib::QuaternionD axisCorr_;             // From the first pole to the last one
};

}  // namespace Corvane::Astronomy
