/*
 * Turns a Julian date into two quaternions, the spin about the pole and the direction of the pole,
 * for bodies with a fixed pole, with a precessing node, and for the Earth. Constructors take
 * degrees and store radians or a finished quaternion, so the date methods work in days and
 * radians. PrecessingRotationModel inherits its spin from UniformRotationModel and replaces just
 * the pole.
 */
#include "astronomy/rotation/RotationModels.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/frames/PrecessionSeries.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using std::numbers::pi;

namespace {

// floor rather than truncation keeps dates before the epoch continuous: -0.25 gives 0.75, not
// -0.25.
double Fraction(double x) {
    return x - std::floor(x);
}

}  // namespace

// orientation_ has to stay declared after ecliptic_, because northPoleRotation reads that flag
// while the members are being initialised.
SimpleRotationModel::SimpleRotationModel(double northPoleRA, double northPoleDec, double period,
                                         bool ecliptic)
    : period_(period),
      ecliptic_(ecliptic),
      orientation_(northPoleRotation(northPoleRA, northPoleDec)) {}

QuaternionD SimpleRotationModel::northPoleRotation(double raDeg, double decDeg) const {
    // A declination of 90° gives no tilt and leaves the pole on +y; 0° tips it by a quarter turn.
    const QuaternionD p = QuaternionD::AngleAxis((decDeg - 90) * Deg2Rad, Vector3D::forward);
    const QuaternionD r = QuaternionD::AngleAxis(raDeg * Deg2Rad, Vector3D::up);
    return ecliptic_ ? r * p : equatorial2ecliptic * r * p;
}

double SimpleRotationModel::GetRotation(double t, double rp) {
    // With a period of 10 days, 2.5 days after J2000 gives -0.25. A period of -10 gives -0.75, the
    // same attitude as +0.25, so a negative period reverses the spin.
    return -Fraction((t - AstroConstants::J2000) / rp);
}

QuaternionD SimpleRotationModel::ComputeSpin(double t) const {
    return QuaternionD::AngleAxis(2 * pi * GetRotation(t, period_), Vector3D::up);
}

namespace Rotation {

UniformRotationModel::UniformRotationModel(double period, double offset, double epoch,
                                           double inclination, double ascendingNode)
    : period_(period),
      offset_(offset * Deg2Rad),
      epoch_(epoch),
      inclination_(inclination * Deg2Rad),
      ascendingNode_(ascendingNode * Deg2Rad) {}

QuaternionD UniformRotationModel::ComputeSpin(double t) const {
    // The added half turn is part of the zero meridian: at the epoch with no offset the angle is
    // -π, not 0. Removing it would shift longitudes by 180°.
    const double turns = Fraction((t - epoch_) / period_) + 0.5;
    return QuaternionD::YRotation(-2 * pi * turns - offset_);
}

QuaternionD UniformRotationModel::ComputeEquatorOrientation(double) const {
    return QuaternionD::XRotation(-inclination_) * QuaternionD::YRotation(-ascendingNode_);
}

PrecessingRotationModel::PrecessingRotationModel(double period, double offset, double epoch,
                                                 double inclination, double ascendingNode,
                                                 double precPeriod)
    : UniformRotationModel(period, offset, epoch, inclination, ascendingNode),
      precessionPeriod_(precPeriod) {}

QuaternionD PrecessingRotationModel::ComputeEquatorOrientation(double t) const {
    // The node runs backwards from the spin's own epoch: a quarter of the period later it is 90°
    // less. The test for 0 avoids a division by zero.
    const double turns = precessionPeriod_ != 0 ? (t - epoch_) / precessionPeriod_ : 0;
    return QuaternionD::XRotation(-inclination_) *
           QuaternionD::YRotation(-(ascendingNode_ - 2 * pi * turns));
}

}  // namespace Rotation

QuaternionD EarthRotationModel::ComputeSpin(double t) const {
    // 24 / 23.9344694 is the inverse of the value Period() returns, so the two must change
    // together.
    const double turns = (t - AstroConstants::J2000) * 24 / 23.9344694 - 0.7218138888888889;
    return QuaternionD::YRotation(-MathLib::MathEx::Remainder(turns * 2 * pi, 2 * pi));
}

QuaternionD EarthRotationModel::ComputeEquatorOrientation(double t) const {
    // Beyond the limits the pole stays where it was at the limit, while the spin goes on.
    const double T = MathLib::MathEx::clamp((t - AstroConstants::J2000) / 36525,
                                            -P03LP_VALID_CENTURIES, P03LP_VALID_CENTURIES);
    constexpr double ArcSecond = Deg2Rad / 3600;
    const PrecessionAngles precession = PrecessionAngles::PrecObliquity_P03LP(T);
    const EclipticPole pole = EclipticPole::EclipticPrecession_P03LP(T);
    const double PA = pole.PA * ArcSecond, QA = pole.QA * ArcSecond;

    // e and its conjugate put the tilt about an axis in the xy plane. With PA and QA both 0 the
    // product is the identity.
    const QuaternionD e = QuaternionD::ZRotation(std::atan2(PA, QA));
    const QuaternionD ecliptic =
        QuaternionD::Conjugate(e) * QuaternionD::XRotation(std::asin(std::hypot(PA, QA))) * e;
    const QuaternionD q = QuaternionD::XRotation(precession.epsA * ArcSecond) *
                          QuaternionD::ZRotation(-precession.pA * ArcSecond) *
                          QuaternionD::Conjugate(ecliptic);
    // The opposite quarter turns restate q, whose precession is about z, in axes where the pole is
    // y. Turns about x, such as the obliquity, pass through unchanged.
    return QuaternionD::XRotation(pi / 2) * q * QuaternionD::XRotation(-pi / 2);
}

}  // namespace Corvane::Astronomy::Planets::Theories
