#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// The descent to a point on a surface: an ascent run backwards. Sites as in `LaunchBodyMath`;
/// parent, `from` and `next` need caches.
class LandingBodyMath : public BaseBodyMath {
public:
    LandingBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                    const MathLib::Vector3D& landingLonLatAlt, double startJD, double finishJD);
    /// To the place of `next` at the end.
    LandingBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from, MotionMath::BodyPtr next,
                    double startJD, double finishJD);
    /// Without a segment before it, arriving from the direction `fromDir`.
    LandingBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& landingLonLatAlt,
                    const MathLib::Vector3D& fromDir, double startJD, double finishJD);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    void FinishInitFrom(IBodyMath& parent, IBodyMath& from, double startJD, double finishJD);
    void FinishInit(double startJD, double finishJD);

    double startJD_ = 0, finishJD_ = 0;
    MathLib::Vector3D landingPos_, landingAxis_;  // End point, the arc's pole
    MathLib::Vector3D sp_, lp_;                   // Directions at the start and at the end
    double dx_ = 0, angle_ = 0;                   // Radians a day at the start, radians in all
    double dh_ = 0, h0_ = 0, h1_ = 0;             // Change of the distance back in time, distances
    MathLib::QuaternionD corr_;                   // Comes in gradually
};

}  // namespace Corvane::Astronomy
