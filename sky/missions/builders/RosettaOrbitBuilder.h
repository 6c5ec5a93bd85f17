#pragma once

#include <span>

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// To a comet and around it, ever closer, until it touches down.
class RosettaOrbitBuilder : public OrbitBuilder {
public:
    /// Builds anew, too, when the comet gets other elements.
    Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) override;
    static Orbits CreateOrbits(const MissionData& mission, SolarObject& parent);

    /// Between (date, pericentre, eccentricity) entries in order of date, with gentle starts and
    /// ends; beyond them the first or last one.
    static MathLib::Vector3D GetValue(double jd, std::span<const MathLib::Vector3D> data);
};

}  // namespace Corvane::Sky
