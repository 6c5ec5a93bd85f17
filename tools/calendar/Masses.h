#pragma once

#include "tools/calendar/Ephemeris.h"

/// What pulls small bodies. In AU and days.
namespace Corvane::Calendar {

/// Gauss's constant squared.
constexpr double SunGravity = 0.01720209895 * 0.01720209895;

struct PlanetMass {
    Body planet;
    double share;  // of the Sun's
};
constexpr PlanetMass InnerPlanets[] = {{Body::Mercury, 1 / 6023600.0},
                                       {Body::Venus, 1 / 408523.7},
                                       {Body::Earth, 1 / 328900.6},
                                       {Body::Mars, 1 / 3098708.0}};
constexpr PlanetMass Giants[] = {{Body::Jupiter, 1 / 1047.3486},
                                 {Body::Saturn, 1 / 3497.898},
                                 {Body::Uranus, 1 / 22902.98},
                                 {Body::Neptune, 1 / 19412.24}};

}  // namespace Corvane::Calendar
