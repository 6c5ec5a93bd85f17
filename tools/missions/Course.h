#pragma once

#include <vector>

#include "tools/missions/Plan.h"
#include "tools/missions/Stay.h"
#include "tools/missions/TableFiles.h"

namespace Corvane::Missions {

/// What comes out of a flight's rows.
struct Course {
    Path path{};                      // from the Sun
    std::vector<Ellipse> ellipses{};  // the orbits at its end or around the Sun
    Neighbours neighbours{};
    std::vector<Ellipse> moonOrbit{};  // of a craft that goes on from the Earth to the Moon
    std::vector<double> marks{};       // dates of encounters
    double finest = 1e-4;  // how far a table may miss the path, as a share of the distance
};

// Each reads the rows that belong to it; tools/missions/README.md tells them.

/// From body to body, and into orbits around the last one.
Course AroundSun(const Plan& plan);
/// Circles around a small body.
Course AroundSmallBody(const Plan& plan);
/// Ellipses around the Earth whose far ends point to the Moon.
Course AroundEarth(const Plan& plan);
/// The same, then to a point beside the Moon and into an orbit of it.
Course ToMoonPoint(const Plan& plan);
/// Straight to the Moon.
Course ToMoon(const Plan& plan);
/// Out to the Moon several times, then around the Sun beside the Earth.
Course PastMoon(const Plan& plan);
/// To a point on the line through Sun and Earth.
Course ToSunPoint(const Plan& plan);
/// From far away to a place on the ground.
Course Home(const Plan& plan);

// For these

/// From one path to another between two dates.
Path Switch(Path before, Path after, double fromJD, double toJD);
/// With a body, on the conic through a state around its centre at a date.
Path OnConic(const Body& body, const State& state, double jd);
Path WithBody(const Body& body, Path around);

/// Leaves a tour for an orbit around its last body, whose nearest point is reached at the last
/// stop's date.
Path Arrive(const Tour& tour, Path path, const Attitude& attitude, const Orbit& orbit);

constexpr double BrakeDays = 0.0025;  // before and after a nearest point

}  // namespace Corvane::Missions
