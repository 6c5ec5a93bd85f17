#pragma once

#include <string>
#include <vector>

#include "tools/missions/Bodies.h"

namespace Corvane::Missions {

/// What is near a flight: its curve must be the finer the nearer it comes to one of these.
using Neighbours = std::vector<Body>;

/// A trajectory table as `SplineBodyMath` reads it: the path around a centre from one date to
/// another, with as few records as follow it closely. There is one at each mark between them, so
/// that no short encounter is missed. The curve misses the path by `finest` of the distance to the
/// nearest body at most.
std::string TrajectoryTable(const Path& path, const Path& centre, double fromJD, double toJD,
                            const Neighbours& neighbours, std::vector<double> marks = {},
                            double finest = 1e-4);

/// One line of an element table.
struct Ellipse {
    double epoch;
    Elements elements;
    double period;  // days
};

/// The ellipse through a state; its period follows from its size.
Ellipse EllipseAt(double jd, const State& state, double gravity);

/// An element table as `MultiEllipseBodyMath` reads it.
std::string EllipseTable(const std::vector<Ellipse>& ellipses);

}  // namespace Corvane::Missions
