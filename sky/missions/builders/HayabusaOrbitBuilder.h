#pragma once

#include <span>

#include "sky/missions/builders/Flights.h"
#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To an asteroid, around it with touches of its ground, and back.
class HayabusaOrbitBuilder : public OrbitBuilder {
public:
    Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) override;

    /// Between entries in order of date; beyond them the first or last one. Starts and ends are
    /// gentle.
    static double GetValue(double jd, std::span<const Flights::DatedHeight> data);
};

}  // namespace Corvane::Sky
