#pragma once

#include <functional>

#include "astronomy/motion/BaseBodyMath.h"
#include "astronomy/motion/MotionMath.h"

namespace Corvane::Astronomy {

/// A point on the line through a big body and a small one that goes round it, which needs a cache.
/// The model's parent is the big body.
class LagrangeBodyMath : public BaseBodyMath {
public:
    static constexpr double EarthToSunMassRatio = 3.0032888285434113e-06;

    /// Added to every position, when set.
    std::function<MathLib::Vector3D(double jd)> GetDeviation;

    /// `number` 1, 2 or 3; `radiusCorr` scales the distance.
    LagrangeBodyMath(MotionMath::BodyPtr bigBody, MotionMath::BodyPtr smallBody, double massRatio,
                     double radiusCorr, int number);

    MathLib::Vector3D GetPosition(double jd) override;
    double OrbitPeriod(double jd) override { return smallBody_->OrbitPeriod(jd); }
    double OrbitSize(double jd) override { return smallBody_->OrbitSize(jd) * posCoef_; }

    /// The point's distance in distances of the small body; 1 for other numbers.
    static double PosCoef(double massRatio, int number);

    /// A wobble around the point, in Earth radii. `period` is that of its sideways swing; those
    /// upwards and along the line are kY and kZ times as fast, so the curve never closes.
    MathLib::Vector3D LissajoisDeviation(double jd, double fromJD, double period, double amplitude,
                                         double phaseDeg, double kY, double kZ, double cZ);

private:
    MotionMath::BodyPtr smallBody_;
    double posCoef_;
};

}  // namespace Corvane::Astronomy
