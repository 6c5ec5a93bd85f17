/*
 * Computes position and velocity on a two-body orbit from its elements. A date becomes a mean
 * anomaly, eccentricAnomaly solves Kepler's equation for it, and positionAtE or velocityAtE
 * evaluates the conic in its own plane, with the focus in the origin and the pericentre on +x.
 * FromPlane then applies orbitPlaneRotation, which is stored apart from the angles and can be set
 * from them or from directions.
 */
#include "astronomy/orbits/EllipticalOrbit.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "astronomy/orbits/KeplerSolver.h"
#include "engine/core/Log.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Astronomy::Planets::Theories {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;

namespace {

/// From the plane frame, whose pole is +z, to the orbit frame's axes.
Vector3D FromPlane(const QuaternionD& rotation, double x, double y) {
    const Vector3D p = rotation * Vector3D(x, y, 0);
    return {p.x, p.z, -p.y};
}

}  // namespace

EllipticalOrbit::EllipticalOrbit(double pericenterDistance, double eccentricity, double inclination,
                                 double ascendingNode, double argOfPeriapsis,
                                 double meanAnomalyAtEpoch, double period, double epoch, bool doLog)
    : pericenterDistance(pericenterDistance),
      eccentricity(eccentricity),
      inclination(inclination),
      ascendingNode(ascendingNode),
      argOfPeriapsis(argOfPeriapsis),
      meanAnomalyAtEpoch(meanAnomalyAtEpoch),
      period(period),
      epoch(epoch) {
    RefreshPlaneRotation();
    if (doLog)
        Engine::Log::Info(
            fmt::format("EllipticalOrbit\nPericenter {}\nEcc {}\nInc {}\nAsc "
                        "{}\nArgOfP {}\nMA {}\nPeriod {}\nEpoch {}",
                        pericenterDistance, eccentricity, inclination, ascendingNode,
                        argOfPeriapsis, meanAnomalyAtEpoch, period, epoch));
}

// A changed angle has no effect on positions until this runs. It also overwrites a rotation set
// through SetPlaneRotation.
void EllipticalOrbit::RefreshPlaneRotation() {
    orbitPlaneRotation = PlaneRotation(inclination, ascendingNode, argOfPeriapsis);
}

// The three angles keep their old values, so they may no longer describe the plane afterwards.
void EllipticalOrbit::SetPlaneRotation(const Vector3D& ellipseAxis, double tilt) {
    orbitPlaneRotation = PlaneRotation(ellipseAxis, tilt);
}

void EllipticalOrbit::SetPlaneRotation(const Vector3D& ellipseAxis, const Vector3D& ellipseUp) {
    orbitPlaneRotation = PlaneRotation(ellipseAxis, ellipseUp);
}

QuaternionD EllipticalOrbit::PlaneRotation(double inclination, double ascendingNode,
                                           double argOfPeriapsis) {
    // Read from right to left: turn within the plane, tilt it, then swing the node round the pole.
    return QuaternionD::AngleAxis(ascendingNode * Deg2Rad, Vector3D::forward) *
           QuaternionD::AngleAxis(inclination * Deg2Rad, Vector3D::right) *
           QuaternionD::AngleAxis(argOfPeriapsis * Deg2Rad, Vector3D::forward);
}

QuaternionD EllipticalOrbit::PlaneRotation(const Vector3D& ellipseAxis, double tilt) {
    // The pericentre is on +x, so turning left (-x) onto ellipseAxis points that axis at the far
    // end of the ellipse. The tilt, in radians unlike the elements' angles, then turns the plane
    // about the axis without moving it.
    return QuaternionD::AngleAxis(std::numbers::pi / 2, Vector3D::left) *
           QuaternionD::AngleAxis(tilt, ellipseAxis) *
           QuaternionD::FromToRotation(Vector3D::left, ellipseAxis);
}

QuaternionD EllipticalOrbit::PlaneRotation(const Vector3D& ellipseAxis, const Vector3D& ellipseUp) {
    const QuaternionD q = QuaternionD::FromToRotation(Vector3D::left, ellipseAxis);
    // The turn after q brings the plane's normal onto ellipseUp. The axis stays in place if
    // ellipseUp is perpendicular to it; otherwise it shifts too.
    return QuaternionD::AngleAxis(std::numbers::pi / 2, Vector3D::left) *
           QuaternionD::FromToRotation(q * Vector3D::forward, ellipseUp) * q;
}

Vector3D EllipticalOrbit::positionAtTime(double jd) {
    // With 0 at the epoch and a period of 10 days, the mean anomaly 2.5 days later is a quarter
    // turn.
    return positionAtE(eccentricAnomaly(meanAnomalyAtEpoch * Deg2Rad +
                                        (jd - epoch) * 2 * std::numbers::pi / period));
}

Vector3D EllipticalOrbit::velocityAtTime(double jd) {
    return velocityAtE(eccentricAnomaly(meanAnomalyAtEpoch * Deg2Rad +
                                        (jd - epoch) * 2 * std::numbers::pi / period));
}

double EllipticalOrbit::eccentricAnomaly(double M) const {
    using namespace KeplerSolver;
    // The step count is fixed, without a test for convergence, so the higher ranges of
    // eccentricity get more steps and other step functions.
    const auto solve = [&](ProcessFunc step, double x0, int steps) {
        return solve_iteration_fixed(step, M, x0, steps).first;
    };
    if (eccentricity == 0 || eccentricity == 1)
        return M;
    if (eccentricity < 0.2)
        return solve(SolveKeplerFunc1, M, 5);
    if (eccentricity < 0.9)
        return solve(SolveKeplerFunc2, M, 6);
    if (eccentricity < 1)
        return solve(SolveKeplerLaguerreConway, StartOfEllipse(eccentricity, M), 8);
    return solve(SolveKeplerLaguerreConwayHyp, StartOfHyperbola(eccentricity, M), 30);
}

Vector3D EllipticalOrbit::positionAtE(double E) const {
    const double e = eccentricity, a = pericenterDistance / (1 - e);
    double x = 0, y = 0;
    if (e < 1) {
        x = a * (std::cos(E) - e);
        y = a * std::sqrt(1 - e * e) * std::sin(E);
    } else if (e > 1) {
        x = -a * (e - std::cosh(E));
        y = -a * std::sqrt(e * e - 1) * std::sinh(E);
    }
    return FromPlane(orbitPlaneRotation, x, y);
}

Vector3D EllipticalOrbit::velocityAtE(double E) const {
    const double e = eccentricity, a = pericenterDistance / (1 - e);
    const double n = 2 * std::numbers::pi / period;
    double x = 0, y = 0;
    if (e < 1) {
        // From the time derivative of M = E - e sin E: at e = 0.5, E runs at 2n in the pericentre
        // and at n/1.5 at the other end.
        const double rate = n / (1 - e * std::cos(E));
        x = -a * std::sin(E) * rate;
        y = a * std::sqrt(1 - e * e) * std::cos(E) * rate;
    } else if (e > 1) {
        // Here the equation is M = e sinh E - E, which gives this divisor.
        const double rate = n / (e * std::cosh(E) - 1);
        x = a * std::sinh(E) * rate;
        y = -a * std::sqrt(e * e - 1) * std::cosh(E) * rate;
    }
    return FromPlane(orbitPlaneRotation, x, y);
}

// The origin is the focus, so the centre of an ellipse lies a * e away from it, opposite the
// pericentre.
Vector3D EllipticalOrbit::ellipseCenter() const {
    return FromPlane(orbitPlaneRotation, -eccentricity * pericenterDistance / (1 - eccentricity),
                     0);
}

// x0 is both the mean anomaly and the first guess. The pair returned is the last value and its
// last change; with maxIter 0 it is x0 and 0.
std::pair<double, double> EllipticalOrbit::solve_iteration(ProcessFunc f, double x0, double err,
                                                           int maxIter) const {
    std::pair<double, double> result{x0, 0};
    for (int i = 0; i < maxIter; ++i) {
        const double next = f(eccentricity, x0, result.first);
        result = {next, next - result.first};
        if (std::abs(result.second) < err)
            break;
    }
    return result;
}

// Here the mean anomaly stays in argForF, so the guess may start elsewhere.
std::pair<double, double> EllipticalOrbit::solve_iteration_fixed(ProcessFunc f, double argForF,
                                                                 double x0, int maxIter) const {
    std::pair<double, double> result{x0, 0};
    for (int i = 0; i < maxIter; ++i) {
        const double next = f(eccentricity, argForF, result.first);
        result = {next, next - result.first};
    }
    return result;
}

}  // namespace Corvane::Astronomy::Planets::Theories
