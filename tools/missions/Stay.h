#pragma once

#include <string>
#include <vector>

#include "tools/missions/Plan.h"
#include "tools/missions/TableFiles.h"

namespace Corvane::Missions {

/// How an orbit lies in space.
struct Attitude {
    Vector3D nearest;  // direction of the nearest point
    Vector3D pole;     // seen from there the craft runs anticlockwise
};

/// An orbit around a body that is kept for some time.
struct Orbit {
    double jd;             // from then on
    double nearest;        // km from the centre
    double semiMajorAxis;  // km
    double inclination;    // degrees against the body's equator

    double Eccentricity() const { return 1 - nearest / semiMajorAxis; }
};

/// A row "orbit|date|lowest|highest|inclination". Both lengths are heights ("200 km") or distances
/// from the centre in radii ("1.3 R"); the second may be a period instead ("116 d").
Orbit ReadOrbit(const Plan& plan, const BarRow& row, const Body& body);
std::vector<Orbit> ReadOrbits(const Plan& plan, const Body& body);

/// For a craft that comes with this speed from far away and is to pass at a distance, in an orbit
/// that is tilted against the body's equator as far as the way there allows.
Attitude ArrivalAttitude(const Body& body, double jd, const Vector3D& incoming, double distance,
                         double inclination);
/// The same apsis in a plane of another inclination.
Attitude Tilted(const Attitude& attitude, const Vector3D& bodyPole, double inclination);

/// Around the body's centre, at the nearest point.
State AtNearest(const Body& body, const Attitude& attitude, const Orbit& orbit);

/// Lines at the beginning and the end of each orbit. From one to the next the plane turns at a
/// farthest point and the size changes on the way down from there. With `endsNearest` the last
/// orbit is made to fit so that its end is a nearest point.
std::vector<Ellipse> EllipsesOf(const Body& body, Attitude attitude, std::vector<Orbit> orbits,
                                double endJD, bool endsNearest = false);

/// The place on such a list of ellipses, as `MultiEllipseBodyMath` finds it between two lines of
/// one orbit.
State OnEllipses(const std::vector<Ellipse>& ellipses, double gravity, double jd);

State StateOf(const Elements& elements, double gravity);

}  // namespace Corvane::Missions
