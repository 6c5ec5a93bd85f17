#pragma once

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// The curve of `TwoPointSplineBodyMath` run on a bent clock: the spacecraft slows down from its
/// start speed, cruises, and speeds up to its final one.
class ApolloTwoPointBodyMath : public BaseBodyMath {
public:
    /// With geometry 1 the slower end keeps the plain curve; larger values bend it more.
    ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                           MotionMath::BodyPtr next, double startJD, double finishJD,
                           double geometry);
    ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                           const MathLib::Vector3D& X2, const MathLib::Vector3D& S2, double startJD,
                           double finishJD, double geometry);
    ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& X1,
                           const MathLib::Vector3D& S1, MotionMath::BodyPtr next, double startJD,
                           double finishJD, double geometry);
    /// The speeds (Earth radii a day) with which the curve itself is laid at both ends.
    ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& X1,
                           const MathLib::Vector3D& S1, MotionMath::BodyPtr next, double startJD,
                           double finishJD, double startCurve, double finishCurve);
    ApolloTwoPointBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& X1,
                           const MathLib::Vector3D& S1, const MathLib::Vector3D& X2,
                           const MathLib::Vector3D& S2, double startJD, double finishJD,
                           double geometry);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    void CalculateCurveForm(double geometry);
    void CalculateCurveForm(double startCurve, double finishCurve);
    void FinishInit(double startJD, double finishJD);

    double startJD_ = 0, T_ = 0;
    MathLib::Vector3D X1_, S1_, X2_, S2_;
    MotionMath::Cubic curve_;
    double C1_ = 1, C2_ = 1, C_ = 1;  // The clock's rate at the start, at the end and on the way
    double T1_ = 0, T2_ = 0;          // End of slowing down, begin of speeding up
    double acc_ = 0;                  // Change of the clock's rate a day
};

}  // namespace Corvane::Astronomy
