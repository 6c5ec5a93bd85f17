#pragma once

#include <memory>

#include "astronomy/orbits/EllipticalOrbit.h"

namespace Corvane::Astronomy::Planets::Theories {

/// A theory within its range of dates; before and after it the ellipses that fit its state there.
class MixedOrbit : public Orbit {
public:
    /// Julian dates, and the parent's mass in kg.
    MixedOrbit(std::unique_ptr<Orbit> orbit, double t0, double t1, double mass);

    MathLib::Vector3D positionAtTime(double jd) override { return At(jd).positionAtTime(jd); }
    MathLib::Vector3D velocityAtTime(double jd) override { return At(jd).velocityAtTime(jd); }
    double getPeriod() const override { return primary_->getPeriod(); }
    double getBoundingRadius() const override { return boundingRadius_; }

    /// From km and km/s in the orbit frame.
    static EllipticalOrbit StateVectorToOrbit(const MathLib::Vector3D& position,
                                              const MathLib::Vector3D& velocity, double mass,
                                              double t);

private:
    Orbit& At(double jd);

    std::unique_ptr<Orbit> primary_;
    EllipticalOrbit afterApprox_, beforeApprox_;
    double begin_, end_;
    double boundingRadius_;
};

}  // namespace Corvane::Astronomy::Planets::Theories
