#pragma once

#include <span>

#include "sky/missions/builders/Flights.h"
#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To an asteroid, around it with one touch of its ground, and back.
class OsirisOrbitBuilder : public OrbitBuilder {
public:
    Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) override;

    /// Between entries in order of date; beyond them the first or last one. Evenly, but gently to
    /// and from the ground.
    static double GetValue(double jd, std::span<const Flights::DatedHeight> data);
};

}  // namespace Corvane::Sky
