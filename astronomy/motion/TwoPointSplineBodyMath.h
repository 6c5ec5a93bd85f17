#pragma once

#include <functional>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// One cubic curve from a state (position and speed, Earth radii and days) to another. A state that
/// isn't given is read from a model, which needs a cache like the parent.
class TwoPointSplineBodyMath : public BaseBodyMath {
public:
    /// Sets the distance from the parent's centre, when set.
    std::function<double(double jd)> GetAltitude;

    TwoPointSplineBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                           MotionMath::BodyPtr next, double startJD, double finishJD);
    TwoPointSplineBodyMath(MotionMath::BodyPtr parent, MotionMath::BodyPtr from,
                           const MathLib::Vector3D& X2, const MathLib::Vector3D& S2, double startJD,
                           double finishJD);
    TwoPointSplineBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& X1,
                           const MathLib::Vector3D& S1, MotionMath::BodyPtr next, double startJD,
                           double finishJD);
    TwoPointSplineBodyMath(MotionMath::BodyPtr parent, const MathLib::Vector3D& X1,
                           const MathLib::Vector3D& S1, const MathLib::Vector3D& X2,
                           const MathLib::Vector3D& S2, double startJD, double finishJD);

    MathLib::Vector3D GetPosition(double jd) override;

    static void SetStartXS(IBodyMath& parent, IBodyMath& from, double startJD,
                           MathLib::Vector3D& X1, MathLib::Vector3D& S1);
    static void SetFinishXS(IBodyMath& parent, IBodyMath& next, double finishJD,
                            MathLib::Vector3D& X2, MathLib::Vector3D& S2);

private:
    void FinishInit(const MathLib::Vector3D& X1, const MathLib::Vector3D& S1,
                    const MathLib::Vector3D& X2, const MathLib::Vector3D& S2, double duration);

    double startJD_;
    MotionMath::Cubic curve_;
};

}  // namespace Corvane::Astronomy
