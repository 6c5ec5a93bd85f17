#pragma once

#include <vector>

#include "foundation/numbers/Vector3D.h"

/// Motion around one body. Vectors count from its centre in J2000 ecliptic axes: km and km/s.
namespace Corvane::Missions {

using MathLib::Vector3D;

constexpr double SecondsPerDay = 86400;
/// Between two Julian dates.
inline double Seconds(double from, double to) {
    return (to - from) * SecondsPerDay;
}

struct State {
    Vector3D r, v;
};
inline State operator+(const State& a, const State& b) {
    return {a.r + b.r, a.v + b.v};
}
inline State operator-(const State& a, const State& b) {
    return {a.r - b.r, a.v - b.v};
}

/// Where a body on this conic is some seconds later; `mu` is the centre's gravity in km³/s².
State Propagate(const State& state, double mu, double seconds);

/// Angles in radians. The semi-major axis of a hyperbola is negative.
struct Elements {
    double semiMajorAxis, eccentricity, inclination, node, argOfPericentre, meanAnomaly;

    double Pericentre() const { return semiMajorAxis * (1 - eccentricity); }
    double Apocentre() const { return semiMajorAxis * (1 + eccentricity); }
};
Elements ElementsOf(const State& state, double mu);
/// Seconds.
double PeriodOf(double semiMajorAxis, double mu);

/// The two speeds of a way from one point to another.
struct Transfer {
    Vector3D from, to;
};
/// All conics that lead from r1 to r2 in this time and run anticlockwise seen from the north: first
/// the direct one, then for each number of whole revolutions the two that there are.
/// The method is D. Izzo's, Celestial Mechanics and Dynamical Astronomy 121 (2015), 1–15.
std::vector<Transfer> Lambert(const Vector3D& r1, const Vector3D& r2, double seconds, double mu,
                              int maxRevolutions = 0);

/// The state at the pericentre of a conic with this pole, nearest point and speed far away.
/// `speed` far away is squared and may be negative: then it is an ellipse.
State AtPericentre(const Vector3D& towards, const Vector3D& pole, double distance,
                   double squaredSpeedFarAway, double mu);

}  // namespace Corvane::Missions
