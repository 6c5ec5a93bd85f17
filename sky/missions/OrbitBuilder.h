#pragma once

#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "sky/missions/MissionData.h"
#include "sky/model/BaseSolarObject.h"

namespace Corvane::Sky {

class SolarObject;

/// Turns a record of the mission catalogue into the segments of a flight.
class OrbitBuilder {
public:
    virtual ~OrbitBuilder() = default;

    /// `parent` is the body that the record names, or null.
    virtual std::vector<BaseSolarObject::OrbitPtr> CreateOrbits(SolarObject& object,
                                                                const MissionData& mission,
                                                                SolarObject* parent) = 0;

    /// Whether an orbit is round enough for evenly spaced samples.
    static bool IsRegular(double eccentricity) { return std::abs(eccentricity) < 0.6; }

    /// Which builder makes which kind. Builders add themselves from static objects.
    using Maker = std::function<std::unique_ptr<OrbitBuilder>()>;
    static std::map<OrbitKind, Maker>& Makers();
};

}  // namespace Corvane::Sky
