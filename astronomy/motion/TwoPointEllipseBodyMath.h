#pragma once

#include "astronomy/motion/BaseBodyMath.h"

namespace Corvane::Astronomy {

/// A conic from one of its apsides to a second point, passed at an even angular speed.
class TwoPointEllipseBodyMath : public BaseBodyMath {
public:
    /// Turns the finished arc; for points that are told in another frame.
    MathLib::QuaternionD orbitFrame;

    TwoPointEllipseBodyMath(const MathLib::Vector3D& apsis, const MathLib::Vector3D& pt,
                            double apsisJD, double ptJD);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    double JD1_;
    MathLib::Vector3D C_;   // The centre, half as high as both points
    MathLib::Vector3D X1_;  // Direction of the apsis from there
    MathLib::Vector3D axis_;
    double A_, E_;  // Semi-major axis, eccentricity
};

}  // namespace Corvane::Astronomy
