/*
 * Turns a date into a position on a conic in three steps: days from perihelion, then an anomaly
 * from Kepler's or Barker's equation, then a point in the orbit plane that is rotated into space.
 * The eccentricity picks the formula in both eccentricAnomaly and positionAtE, and the two must
 * agree, as the meaning of E differs from case to case.
 */
#include "astronomy/orbits/CometOrbit.h"

#include <cmath>
#include <limits>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/orbits/KeplerSolver.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

namespace {

constexpr double EPSILON = 1e-10;  // radians, the last step of the solver

/// Elements from outside may be anything, so each solver has a limit of steps and stops at what is
/// no number.
template <class Step>
double Solve(Step step, double e, double M, double x, int limit) {
    for (int i = 0; i < limit; ++i) {
        const double next = step(e, M, x);
        const double change = std::abs(next - x);
        x = next;
        // Written as a negation so that NaN, for which this comparison is false, ends the loop
        // too.
        if (!(change >= EPSILON))
            break;
    }
    return x;
}

}  // namespace

CometOrbit::CometOrbit(double pericenterDistance, double eccentricity, double inclination,
                       double ascendingNode, double argOfPerhelion, double timeAtPerihelion,
                       double meanMotion)
    : pericenterDistance_(pericenterDistance),
      eccentricity_(eccentricity),
      timeAtPerihelion_(timeAtPerihelion),
      meanMotion_(meanMotion * Deg2Rad),
      ascendingNode_(ascendingNode * Deg2Rad),
      inclination_(inclination * Deg2Rad),
      argOfPerhelion_(argOfPerhelion * Deg2Rad) {}

Vector3D CometOrbit::positionAtTime(double jd) {
    return positionAtE(eccentricAnomaly(jd - timeAtPerihelion_));
}

double CometOrbit::eccentricAnomaly(double t) const {
    using namespace KeplerSolver;
    const double e = eccentricity_;
    if (e < 1) {
        // An ellipse repeats, so whole turns are dropped before solving. The open curves below
        // don't repeat and keep M as it is.
        const double M = MathLib::MathEx::Remainder(meanMotion_ * t, 2 * std::numbers::pi);
        return Solve(SolveKeplerLaguerreConway, e, M, StartOfEllipse(e, M), 11);
    }
    const double M = meanMotion_ * t;
    if (e > 1)
        return Solve(SolveKeplerLaguerreConwayHyp, e, M, StartOfHyperbola(e, M), 50);
    // Barker's equation. With the sign of M outside, nothing cancels long before the perihelion.
    const double c = std::cbrt(std::abs(M) + std::sqrt(M * M + 1));
    // This solves s³ + 3s = 2M: for M = 2, c is about 1.618 and the result 1, a true anomaly of 90
    // degrees.
    return std::copysign(c - 1 / c, M);
}

Vector3D CometOrbit::positionAtE(double E) const {
    // For a hyperbola a is negative, hence the minus signs there; for a parabola it is infinite
    // and not used.
    const double q = pericenterDistance_, e = eccentricity_, a = q / (1 - e);
    double x, y;
    if (e < 1) {
        x = a * (std::cos(E) - e);
        y = q * std::sqrt((1 + e) / (1 - e)) * std::sin(E);
    } else if (e > 1) {
        x = -a * (e - std::cosh(E));
        y = -a * std::sqrt(e * e - 1) * std::sinh(E);
    } else {
        x = q * (1 - E * E);
        y = 2 * q * E;
    }
    const double co = std::cos(argOfPerhelion_), so = std::sin(argOfPerhelion_);
    const double cn = std::cos(ascendingNode_), sn = std::sin(ascendingNode_);
    const double ci = std::cos(inclination_), si = std::sin(inclination_);
    // The plane is turned by the argument of perihelion, then the inclination, then the node.
    const double X = x * (co * cn - so * sn * ci) + y * (-co * sn * ci - so * cn);
    const double Y = x * (co * sn + so * cn * ci) + y * (co * cn * ci - so * sn);
    const double Z = x * so * si + y * co * si;
    // The pole moves from Z to the second axis; the minus keeps this a rotation and not a mirror
    // image.
    return Vector3D(X, Z, -Y) * AstroConstants::KmPerAu;
}

double CometOrbit::getPeriod() const {
    return isPeriodic() ? 2 * std::numbers::pi / meanMotion_
                        : std::numeric_limits<double>::infinity();
}

double CometOrbit::getBoundingRadius() const {
    // The aphelion distance: 1 AU with eccentricity 0.5 gives 3 AU.
    return isPeriodic() ? pericenterDistance_ * (1 + eccentricity_) / (1 - eccentricity_) *
                              AstroConstants::KmPerAu
                        : std::numeric_limits<double>::infinity();
}

}  // namespace Corvane::Astronomy::Planets::Theories
