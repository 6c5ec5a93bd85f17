#pragma once

#include "astronomy/rotation/RotationModel.h"

namespace Corvane::Astronomy::Planets::Theories {

/// A fixed pole and an even spin.
class SimpleRotationModel : public RotationModel {
public:
    inline static const MathLib::QuaternionD equatorial2ecliptic =
        MathLib::QuaternionD::AngleAxis(-0.4090928022894658, MathLib::Vector3D::right);

    /// The pole in degrees, in equatorial or ecliptic coordinates; days.
    SimpleRotationModel(double northPoleRA, double northPoleDec, double period,
                        bool ecliptic = false);

    double Period() const override { return period_; }
    MathLib::QuaternionD ComputeSpin(double t) const override;
    MathLib::QuaternionD ComputeEquatorOrientation(double) const override { return orientation_; }

    /// The part of a turn at the date, in (−1, 0].
    static double GetRotation(double t, double rp);

private:
    MathLib::QuaternionD northPoleRotation(double raDeg, double decDeg) const;

    double period_;
    bool ecliptic_;
    MathLib::QuaternionD orientation_;
};

namespace Rotation {

/// An even spin about a pole that is given by the equator's inclination and node.
class UniformRotationModel : public RotationModel {
public:
    /// Days, degrees, Julian date, degrees.
    UniformRotationModel(double period, double offset, double epoch, double inclination,
                         double ascendingNode);

    double Period() const override { return period_; }
    MathLib::QuaternionD ComputeSpin(double t) const override;
    MathLib::QuaternionD ComputeEquatorOrientation(double t) const override;

protected:
    double period_, offset_, epoch_, inclination_, ascendingNode_;  // radians
};

/// The same with a node that runs once round in `precPeriod` days; 0 keeps it.
class PrecessingRotationModel : public UniformRotationModel {
public:
    PrecessingRotationModel(double period, double offset, double epoch, double inclination,
                            double ascendingNode, double precPeriod);

    MathLib::QuaternionD ComputeEquatorOrientation(double t) const override;

private:
    double precessionPeriod_;
};

}  // namespace Rotation

/// The Earth with its precession over 10,000 centuries.
class EarthRotationModel : public RotationModel {
public:
    static constexpr double P03LP_VALID_CENTURIES = 5000;

    double Period() const override { return 0.9972695583333334; }
    bool IsPeriodic() const { return true; }
    /// Its zero meridian runs 0.3° ahead of published sidereal time.
    MathLib::QuaternionD ComputeSpin(double t) const override;
    MathLib::QuaternionD ComputeEquatorOrientation(double t) const override;
};

}  // namespace Corvane::Astronomy::Planets::Theories
