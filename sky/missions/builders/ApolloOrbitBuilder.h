#pragma once

#include <functional>

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To the Moon's surface and back. All dates of a flight stand in a table.
class ApolloOrbitBuilder : public OrbitBuilder {
public:
    /// Degrees, of the Moon's orbit against the ecliptic.
    static constexpr double MoonInclination = 5.145;

    /// In which plane a craft arrives that is to circle the Moon in this one: that of the Moon's
    /// own orbit, or the same the other way round.
    static double StartInclination(double inclination) {
        return inclination > 90 && inclination < 270 ? MoonInclination + 180 : MoonInclination;
    }
    /// From the start inclination to the flight's own during the first revolution, and back during
    /// the last one before `departureJD`.
    static std::function<double(double jd)> TurningInclination(double inclination, double period,
                                                               double insertionJD,
                                                               double departureJD = Infinity);

    Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) override;
};

}  // namespace Corvane::Sky
