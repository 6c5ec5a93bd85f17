#pragma once

#include "sky/studio/BodyPicture.h"

/// Prints what a picture shows, one fact a line.
void PrintFacts(Corvane::Sky::BodyPicture& picture);

namespace Corvane::Sky {

/// The shadow that one sphere throws on another.
struct EclipseFact {
    // Radii at the distance of the body's centre, Earth radii
    double umbra = 0;
    double penumbra = 0;
    /// Where the shadow's axis meets the ground; none when it passes beside the body.
    std::optional<Standpoint::LonLat> axis;
};
/// None when no part of the shadow touches the body. Computed out of positions alone.
std::optional<EclipseFact> FindEclipse(SolarObject& caster, SolarObject& body, double JD);

}  // namespace Corvane::Sky
