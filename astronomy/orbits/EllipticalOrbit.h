#pragma once

#include <utility>

#include "astronomy/orbits/Orbit.h"
#include "foundation/numbers/QuaternionD.h"

namespace Corvane::Astronomy::Planets::Theories {

/// An orbit by its elements; with an eccentricity above 1 a hyperbola. An exactly parabolic one
/// stays in the parent's centre.
class EllipticalOrbit : public Orbit {
public:
    /// One step of a solver: (eccentricity, mean anomaly, x) → the next x.
    using ProcessFunc = double (*)(double e, double M, double x);

    double pericenterDistance;  // km
    double eccentricity;
    double inclination;  // degrees, like the next three
    double ascendingNode;
    double argOfPeriapsis;
    double meanAnomalyAtEpoch;
    double period;  // days
    double epoch;   // Julian date
    MathLib::QuaternionD orbitPlaneRotation;

    EllipticalOrbit(double pericenterDistance, double eccentricity, double inclination,
                    double ascendingNode, double argOfPeriapsis, double meanAnomalyAtEpoch,
                    double period, double epoch, bool doLog = false);

    MathLib::Vector3D positionAtTime(double jd) override;
    MathLib::Vector3D velocityAtTime(double jd) override;
    double getPeriod() const override { return period; }
    /// Negative for a hyperbola.
    double getBoundingRadius() const override {
        return pericenterDistance * (1 + eccentricity) / (1 - eccentricity);
    }
    MathLib::Vector3D ellipseCenter() const;

    /// Radians both; fixed numbers of steps, so that each call costs the same.
    double eccentricAnomaly(double M) const;
    MathLib::Vector3D positionAtE(double E) const;
    MathLib::Vector3D velocityAtE(double E) const;

    /// Call it after changing the inclination, the node or the argument of periapsis.
    void RefreshPlaneRotation();
    // These leave the angles as they are.
    void SetPlaneRotation(const MathLib::Vector3D& ellipseAxis, double tilt);
    void SetPlaneRotation(const MathLib::Vector3D& ellipseAxis, const MathLib::Vector3D& ellipseUp);

    /// Degrees.
    static MathLib::QuaternionD PlaneRotation(double inclination, double ascendingNode,
                                              double argOfPeriapsis);
    /// With the apsis along a unit vector of the scene and the plane tilted about it, in radians.
    static MathLib::QuaternionD PlaneRotation(const MathLib::Vector3D& ellipseAxis, double tilt);
    /// The same with the pole of the orbit towards `ellipseUp`.
    static MathLib::QuaternionD PlaneRotation(const MathLib::Vector3D& ellipseAxis,
                                              const MathLib::Vector3D& ellipseUp);

    /// x and its last change, once that is below `err` or after `maxIter` steps. x0 is the mean
    /// anomaly, too.
    std::pair<double, double> solve_iteration(ProcessFunc f, double x0, double err,
                                              int maxIter) const;
    /// The same after exactly `maxIter` steps for the mean anomaly `argForF`.
    std::pair<double, double> solve_iteration_fixed(ProcessFunc f, double argForF, double x0,
                                                    int maxIter) const;
};

}  // namespace Corvane::Astronomy::Planets::Theories
