#pragma once

#include <functional>
#include <vector>

#include "tools/calendar/Ephemeris.h"

namespace Corvane::Calendar {

/// Pluto as the giant planets pull it, from 1900 to 2100. The scene's fixed ellipse puts its
/// oppositions up to eight hours off.
class PlutoOrbit {
public:
    /// From the Sun, km, in the ecliptic of J2000.
    using Position = std::function<Vector3D(Body, double tt)>;

    explicit PlutoOrbit(const Position& planet);

    /// As above.
    Vector3D PositionAt(double tt) const;

private:
    struct State {
        Vector3D position, velocity, acceleration;  // AU, days
    };

    /// Every Step days from J2000, back into the past or on into the future.
    static std::vector<State> Follow(const Position& planet, double step);

    std::vector<State> past_, future_;
};

}  // namespace Corvane::Calendar
