/*
 * Builds the chains of segments for two pairs of orbiter and lander at Mars, with one table row
 * per pair. The orbit is computed first because both kinds of mission depend on it: the orbiter's
 * transfer ends at its pericentre, and the lander's descent begins on the same model. An orbiter
 * gets launch, transfer and orbit; a lander gets only its descent and its place on the ground.
 * `parent` must be the planet, not null.
 */
#include "sky/missions/builders/VikingOrbitBuilder.h"

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

namespace {

/// Orbiter and lander fly together.
struct Arrival {
    int32_t orbiter, lander;
    double arrivalJD, pericentreJD, landingJD;
    double eccentricity, period, altitude;  // days, km
    double tilt, launchDays;                // radians
};

// Whole periods lie between the arrivals, on 19 June 1976 at 16:38 and on 7 August at 11:29, and
// the passages of the pericentre from which the landers left.
constexpr Arrival Arrivals[] = {
    {197507501, 197507503, 2442949.193, 2442979.86875, 2442979.995138889, 0.880095, 1.917231, 320,
     -1.790707812546182, 0.05},
    {197508301, 197508303, 2442997.978, 2443025.3194328705, 2443025.442939815, 0.817425, 1.012628,
     302, -1.319468914507713, 0.057},
};

// Both numbers of a pair lead to the same row, so the two flights share one orbit. A number that
// is in no row throws.
const Arrival& ArrivalOf(int32_t id) {
    for (const Arrival& arrival : Arrivals)
        if (arrival.orbiter == id || arrival.lander == id)
            return arrival;
    throw Engine::ArgumentError("Unknown Viking");
}

}  // namespace

OrbitBuilder::Orbits VikingOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                      SolarObject* parent) {
    const Arrival& arrival = ArrivalOf(mission.id);
    // The pericentre passage nearest to the arrival
    const double revolutions =
        std::trunc((arrival.pericentreJD - arrival.arrivalJD) / arrival.period + 0.5);
    // Going back by whole periods starts the orbit close to the arrival and still keeps it in
    // phase with the landing. In the first row 30.67575 / 1.917231 is about 16.00003, so 16
    // periods are taken off and orbitJD is 2442949.19305.
    const double orbitJD = arrival.pericentreJD - arrival.period * revolutions;
    const double pericentre =
        parent->baseObject->Radius * AstroConstants::EarthRadiusKM + arrival.altitude;
    // With the Sun as origin, the normalized position of Mars points away from the Sun, so the
    // pericentre lies over the far side.
    const Vector3D mars = parent->baseObject->GetPosition(orbitJD, {});
    const Vector3D apsis =
        mars + mars.normalized() * (pericentre * AstroConstants::EarthRadiusKMInverse);
    auto ellipse = std::make_shared<Planets::Theories::EllipticalOrbit>(
        pericentre, arrival.eccentricity, 0, 0, 0, 0, arrival.period, orbitJD);
    // The zero angles above don't orient the ellipse; this direction and the tilt do, and the
    // direction must match `apsis`, where the transfer ends.
    ellipse->SetPlaneRotation((apsis - mars).normalized(), arrival.tilt);
    // The lander needs it, too: its way begins there.
    const Orbit orbiting =
        Segment(object.name + " orbiting", *parent, SolarOrbit::Orbiting,
                std::make_shared<BodyMath>(std::move(ellipse), nullptr, BodyMath::EclipticFrame,
                                           BodyMath::EclipticFrame),
                orbitJD);

    if (mission.id == arrival.lander) {
        const Orbit ground = CreateStationary(mission, *parent, arrival.landingJD);
        return {Segment(object.name + " landing", *parent, SolarOrbit::Orbiting,
                        std::make_shared<LandingBodyMath>(ModelOf(*parent), orbiting->bodyMath,
                                                          ground->bodyMath, arrival.pericentreJD,
                                                          arrival.landingJD),
                        arrival.pericentreJD, arrival.landingJD),
                ground};
    }

    const double startJD = mission.launchJD + arrival.launchDays;
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, ModelOf(*parent).get());
    // The transfer starts where the launch model is at startJD; any other point would make the
    // craft jump between the segments.
    const Vector3D earth = MotionMath::RealPosition(*launch->bodyMath, startJD);
    return {launch,
            Segment(object.name + " transmars", *Objects::sun(), SolarOrbit::Passing,
                    std::make_shared<TwoPointEllipseBodyMath>(apsis, earth, orbitJD, startJD),
                    startJD, orbitJD),
            orbiting};
}

}  // namespace Corvane::Sky
