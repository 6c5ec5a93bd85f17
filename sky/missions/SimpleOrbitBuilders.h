#pragma once

#include "sky/model/missions/OrbitBuilder.h"

/// The builders whose recipe is a few lines long. Segments take the craft's name with a word behind
/// it, trajectory tables ("MissionOrbits/…") the name with a suffix.
namespace Corvane::Sky {

/// A fixed point, where a record's kind has no builder.
ORBIT_BUILDER(DefaultOrbitBuilder);
/// One orbit around the parent, by the record's elements.
ORBIT_BUILDER(OrbitingOrbitBuilder);
/// Resting at a place of the parent.
ORBIT_BUILDER(StationaryOrbitBuilder);
/// Hanging above a place of the parent.
ORBIT_BUILDER(PassingOrbitBuilder);
/// An Earth satellite: ascent, the way onto its orbit, the record's elements.
ORBIT_BUILDER(GeocentricOrbitBuilder);
/// Away from the Sun for ever.
ORBIT_BUILDER(FarOrbitBuilder);
/// A table of the way there, then ellipses around the Sun.
ORBIT_BUILDER(HeliocentricOrbitBuilder);
/// The same around a planet.
ORBIT_BUILDER(PlanetOrbiterOrbitBuilder);
ORBIT_BUILDER(GalileoOrbitBuilder);
ORBIT_BUILDER(LroOrbitBuilder);
/// Falls from a craft that passes or orbits the parent.
ORBIT_BUILDER(ProbeOrbitBuilder);
ORBIT_BUILDER(SantaOrbitBuilder);
/// A halo around the point between Sun and Earth by a plainer way than `LagrangeOrbitBuilder`.
ORBIT_BUILDER(SohoOrbitBuilder);

}  // namespace Corvane::Sky
