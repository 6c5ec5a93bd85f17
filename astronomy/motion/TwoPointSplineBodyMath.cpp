/*
 * Joins two states with a single cubic in time. The constructors differ in which end is read from
 * a neighbouring model and which is given; all of them set startJD_ first and end in FinishInit,
 * which builds the curve. The models are used during construction and not kept, so a later change
 * in them doesn't move the curve.
 */
#include "astronomy/motion/TwoPointSplineBodyMath.h"

#include <algorithm>

namespace Corvane::Astronomy {

using MathLib::Vector3D;

void TwoPointSplineBodyMath::SetStartXS(IBodyMath& parent, IBodyMath& from, double startJD,
                                        Vector3D& X1, Vector3D& S1) {
    MotionMath::StateBefore(parent, from, startJD, X1, S1);
}

void TwoPointSplineBodyMath::SetFinishXS(IBodyMath& parent, IBodyMath& next, double finishJD,
                                         Vector3D& X2, Vector3D& S2) {
    MotionMath::StateAfter(parent, next, finishJD, X2, S2);
}

TwoPointSplineBodyMath::TwoPointSplineBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                               MotionMath::BodyPtr next, double startJD,
                                               double finishJD)
    : startJD_(startJD) {
    Vector3D X1, S1, X2, S2;
    SetStartXS(*parent, *from, startJD, X1, S1);
    SetFinishXS(*parent, *next, finishJD, X2, S2);
    FinishInit(X1, S1, X2, S2, finishJD - startJD);
}

// X2 and S2 have to be in the frame and units of the state read from `from`, since both ends go
// into one curve.
TwoPointSplineBodyMath::TwoPointSplineBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                                               const Vector3D& X2, const Vector3D& S2,
                                               double startJD, double finishJD)
    : startJD_(startJD) {
    Vector3D X1, S1;
    SetStartXS(*parent, *from, startJD, X1, S1);
    FinishInit(X1, S1, X2, S2, finishJD - startJD);
}

TwoPointSplineBodyMath::TwoPointSplineBodyMath(MotionMath::BodyPtr parent, const Vector3D& X1,
                                               const Vector3D& S1, MotionMath::BodyPtr next,
                                               double startJD, double finishJD)
    : startJD_(startJD) {
    Vector3D X2, S2;
    SetFinishXS(*parent, *next, finishJD, X2, S2);
    FinishInit(X1, S1, X2, S2, finishJD - startJD);
}

// With both states given, nothing has to be read from a model, so the parent goes unused.
TwoPointSplineBodyMath::TwoPointSplineBodyMath(MotionMath::BodyPtr, const Vector3D& X1,
                                               const Vector3D& S1, const Vector3D& X2,
                                               const Vector3D& S2, double startJD, double finishJD)
    : startJD_(startJD) {
    FinishInit(X1, S1, X2, S2, finishJD - startJD);
}

void TwoPointSplineBodyMath::FinishInit(const Vector3D& X1, const Vector3D& S1, const Vector3D& X2,
                                        const Vector3D& S2, double duration) {
    curve_ = MotionMath::Cubic::Between(X1, S1, X2, S2, duration);
    orbitPeriod_ = MotionMath::PeriodBetween(X1, X2, duration);
    // The size comes from the two ends; neither a bulge between them nor a GetAltitude set later
    // changes it.
    orbitSize_ = std::max(X1.magnitude(), X2.magnitude());
    curvature_ = MotionMath::FineCurvature;
    minValidDate_ = startJD_;
}

Vector3D TwoPointSplineBodyMath::GetPosition(double jd) {
    // The curve counts days from the start: at startJD_ its argument is 0, which gives X1.
    const Vector3D position = curve_.At(jd - startJD_);
    // With GetAltitude the curve gives just the direction, and its length is replaced.
    return GetAltitude ? position.normalized() * GetAltitude(jd) : position;
}

}  // namespace Corvane::Astronomy
