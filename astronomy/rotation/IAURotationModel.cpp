/*
 * Turns a pole and a prime meridian, given in degrees, into rotations about the y and x axes.
 * ComputeSpin and ComputeEquatorOrientation both count days from J2000 and ask the derived class
 * for its angles through Meridian and Pole. Both read the flipped flag, and their results fit
 * together only if they see the same value. The derived classes here give a pole that drifts
 * evenly and, for the Moon, one with periodic terms on top.
 */
#include "astronomy/rotation/IAURotationModel.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::QuaternionD;
using MathLib::MathEx::Deg2Rad;

QuaternionD IAURotationModel::ComputeSpin(double t) const {
    const double W = Meridian(t - AstroConstants::J2000) + 180;
    return QuaternionD::YRotation(MathLib::MathEx::Remainder(flipped_ ? W : -W, 360.0) * Deg2Rad);
}

// A declination of 90° needs no tilt. The equator's ascending node lies 90° east of the pole's
// right ascension, hence ra + 90. When flipped, the extra half turn about x brings the other pole
// up and reverses the sense of turning about y, which is why ComputeSpin then drops its minus
// sign.
QuaternionD IAURotationModel::ComputeEquatorOrientation(double t) const {
    double ra, dec;
    Pole(t - AstroConstants::J2000, ra, dec);
    const QuaternionD tilt = QuaternionD::XRotation((dec - 90) * Deg2Rad);
    const QuaternionD turn = QuaternionD::YRotation(-(ra + 90) * Deg2Rad);
    return flipped_ ? QuaternionD::XRotation(std::numbers::pi) * tilt * turn : tilt * turn;
}

// A drift of −0.108° per century thus stops at −5.4° after 50 centuries.
void IAURotationModel::ClampCenturies(double& T) {
    T = MathLib::MathEx::clamp(T, -IauSecularTermValidCenturies, IauSecularTermValidCenturies);
}

IAUPrecessingRotationModel::IAUPrecessingRotationModel(double poleRa, double poleRaRate,
                                                       double poleDec, double poleDecRate,
                                                       double meridianAtEpoch, double rotationRate)
    : IAURotationModel(std::abs(360 / rotationRate)),
      poleRa_(poleRa),
      poleRaRate_(poleRaRate),
      poleDec_(poleDec),
      poleDecRate_(poleDecRate),
      meridianAtEpoch_(meridianAtEpoch),
      rotationRate_(rotationRate) {
    // A negative rate flips the body from the start, so Period() turns negative only if a caller
    // takes the flip back.
    SetFlipped(rotationRate < 0);
}

double IAUPrecessingRotationModel::Period() const {
    const double period = IAURotationModel::Period();
    return rotationRate_ < 0 && !IsFlipped() ? -period : period;
}

void IAUPrecessingRotationModel::Pole(double d, double& ra, double& dec) const {
    double T = d / 36525;
    ClampCenturies(T);
    ra = poleRa_ + T * poleRaRate_;
    dec = poleDec_ + T * poleDecRate_;
}

double IAUPrecessingRotationModel::Meridian(double d) const {
    return MathLib::MathEx::Remainder(meridianAtEpoch_ + rotationRate_ * d, 360.0);
}

namespace Rotation {
namespace {

/// Constant and daily change of the arguments E1 to E13, and the amplitudes that go with them:
/// sines for the pole's right ascension and the meridian, cosines for its declination. Degrees.
struct LunarTerm {
    double atEpoch, perDay, ra, dec, meridian;
};
constexpr LunarTerm LunarTerms[] = {
    {125.045, -0.0529921, -3.8787, 1.5419, 3.561},
    {250.089, -0.1059842, -0.1204, 0.0239, 0.1208},
    {260.008, 13.012009, 0.07, -0.0278, -0.0642},
    {176.625, 13.3407154, -0.0172, 0.0068, 0.0158},
    {357.529, 0.9856993, 0, 0, 0.0252},
    {311.589, 26.4057084, 0.0072, -0.0029, -0.0066},
    {134.963, 13.064993, 0, 0.0009, -0.0047},
    {276.617, 0.3287146, 0, 0, -0.0046},
    {34.226, 1.7484877, 0, 0, 0.0028},
    {15.134, -0.1589763, -0.0052, 0.0008, 0.0052},
    {119.743, 0.0036096, 0, 0, 0.004},
    {239.961, 0.1643573, 0, 0, 0.0019},
    {25.053, 12.9590088, 0.0043, -0.0009, -0.0044},
};

}  // namespace

void IAULunarRotationModel::Pole(double d, double& ra, double& dec) const {
    double T = d / 36525;
    ClampCenturies(T);
    ra = 269.9949 + 0.0013 * T;
    dec = 66.5392 + 0.013 * T;
    for (const LunarTerm& term : LunarTerms) {
        // Uses the unclamped d, so the periodic terms run on after the drift has stopped. At J2000
        // the first one moves the right ascension by −3.8787 · sin(125.045°), about −3.175°.
        const double E = (term.atEpoch + term.perDay * d) * Deg2Rad;
        ra += term.ra * std::sin(E);
        dec += term.dec * std::cos(E);
    }
}

// The square term is per day², not per century². Whole turns stay in the result until ComputeSpin
// removes them.
double IAULunarRotationModel::Meridian(double d) const {
    double W = 38.3213 + 13.17635815 * d - 1.4e-12 * d * d;
    for (const LunarTerm& term : LunarTerms)
        W += term.meridian * std::sin((term.atEpoch + term.perDay * d) * Deg2Rad);
    return W;
}

}  // namespace Rotation
}  // namespace Corvane::Astronomy::Planets::Theories
