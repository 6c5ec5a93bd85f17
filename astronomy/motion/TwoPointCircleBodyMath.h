#pragma once

#include <functional>

#include "astronomy/motion/BaseBodyMath.h"

namespace Corvane::Astronomy {

/// An arc about the vertical axis from one state to another; radius, height and angle each follow a
/// curve of their own.
class TwoPointCircleBodyMath : public BaseBodyMath {
public:
    /// Replace the curves, when set.
    std::function<double(double jd)> GetRadius, GetY;

    TwoPointCircleBodyMath(const MathLib::Vector3D& X1, const MathLib::Vector3D& X2,
                           const MathLib::Vector3D& S1, const MathLib::Vector3D& S2, double JD1,
                           double JD2);

    MathLib::Vector3D GetPosition(double jd) override;

private:
    struct End {
        End(const MathLib::Vector3D& position, const MathLib::Vector3D& speed);
        MathLib::Vector3D level;          // The horizontal part of the position
        double radius, height;            // Earth radii
        double dRadius, dHeight, dAngle;  // A day
    };

    End first_, last_;
    double JD1_, T_, angle_;
};

}  // namespace Corvane::Astronomy
