#pragma once

#include "sky/model/missions/OrbitBuilder.h"

namespace Corvane::Sky {

/// From Rosetta down to the comet, where it bounces twice before it rests.
class PhilaeOrbitBuilder : public OrbitBuilder {
public:
    /// Builds anew, too, when the comet gets other elements.
    Orbits CreateOrbits(SolarObject& object, MissionData& mission, SolarObject* parent) override;
    static Orbits CreateOrbits(const MissionData& mission, SolarObject& parent);
};

}  // namespace Corvane::Sky
