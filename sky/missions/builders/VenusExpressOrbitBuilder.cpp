/*
 * Follows one table round the Sun and a second one near Venus, then stays for good on a fixed
 * ellipse. The last date of each table is the joint to the next segment. The cruise is corrected
 * to end on the second table.
 */
#include "sky/missions/builders/VenusExpressOrbitBuilder.h"

#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;

OrbitBuilder::Orbits VenusExpressOrbitBuilder::CreateOrbits(SolarObject& object,
                                                            MissionData& mission,
                                                            SolarObject* parent) {
    const std::string table = "MissionOrbits/" + object.name;
    const auto cruise = std::make_shared<SplineBodyMath>(table + "Sun");
    const Orbit splineSun =
        Segment(object.name + " splineSun", *Objects::sun(), SolarOrbit::Passing, cruise,
                cruise->FirstJD(), cruise->LastJD());
    const Orbit launch = CreateLaunch(mission, cruise, cruise->FirstJD());
    const auto arrival = std::make_shared<SplineBodyMath>(table + "Target");
    // Begins at the cruise's last date instead of its own first one, so the second table must
    // cover that date.
    const Orbit splineTarget = Segment(object.name + " splineTarget", *parent, SolarOrbit::Passing,
                                       arrival, cruise->LastJD(), arrival->LastJD());
    // Only the last half day of the cruise is bent; earlier dates keep their tabled course.
    cruise->FinishCorrection(*arrival, cruise->LastJD(), 0.5);

    constexpr double Eccentricity = 0.8403371451040925;
    // Pericentre in km, eccentricity, four angles in degrees, period in days (about 24.2 hours)
    // and epoch. These numbers are not fitted to the table, so a new table end needs matching
    // elements or the craft will jump at the joint.
    auto ellipse = std::make_shared<Planets::Theories::EllipticalOrbit>(
        6334.609418325292, Eccentricity, 91.17925950125336, 109.8033278065623, 101.1947249271743,
        11.49112446476343, 1.008307214240814, 2453855.567071759);
    const Orbit capture =
        Segment(object.name, *parent, SolarOrbit::Orbiting,
                std::make_shared<BodyMath>(std::move(ellipse), nullptr, BodyMath::EclipticFrame,
                                           BodyMath::EclipticFrame),
                arrival->LastJD(), Infinity, IsRegular(Eccentricity));
    return {launch, splineSun, splineTarget, capture};
}

}  // namespace Corvane::Sky
