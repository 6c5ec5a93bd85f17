/*
 * Leads a probe along a table whose start is bent to meet the craft that carries it. The mission's
 * id picks one of two endings: a hit inside the target body, with the table as the sole segment,
 * or a landing that passes from the table to a fixed point on the ground. Other ids throw, and so
 * does a missing carrier, so the carrier has to be built first.
 */
#include "sky/missions/builders/SplineLanderOrbitBuilder.h"

#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;

OrbitBuilder::Orbits SplineLanderOrbitBuilder::CreateOrbits(SolarObject& object,
                                                            MissionData& mission,
                                                            SolarObject* parent) {
    constexpr int32_t Huygens = 199706103, Impactor = 200500104, Saturn = 6;
    if (mission.id != Huygens && mission.id != Impactor)
        throw Engine::ArgumentError("Unknown Spline Lander");
    const Objects& objects = Objects::Instance();
    const bool lands = mission.id == Huygens;
    SolarObject* tableParent = lands ? objects.FindSolarObjectById(Saturn) : parent;
    MissionSolarObject* carrier = objects.FindMissionById(lands ? 199706101 : 200500101);
    if (!carrier)
        throw Engine::ArgumentError("the craft that carries it must stand before it");

    const auto way = std::make_shared<SplineBodyMath>("MissionOrbits/" + object.name);
    const double firstJD = way->FirstJD(), lastJD = way->LastJD();
    // For the lander the spline segment stops 0.1225 days, about 2 hours 56 minutes, before the
    // table ends; the landing segment covers the rest.
    const double endJD = lastJD - (lands ? 0.1225 : 0);
    const Orbit spline = Segment(object.name + " spline", *tableParent, SolarOrbit::Passing, way,
                                 mission.launchJD, endJD);
    // The landing is still given `way` after endJD, so its dates must stay valid to the end of the
    // table.
    way->SetMaxValidDate(lastJD);
    // The start and finish corrections get half of the way each, so that neither shifts the
    // other's end.
    const double half = (endJD - firstJD) / 2;
    way->StartCorrection(*carrier->baseObject->OrbitByJD(firstJD).bodyMath, firstJD, half);

    // The aim point is 0.85 of the radius from the body's centre, in the direction of the table's
    // position at firstJD.
    if (!lands) {
        // Into the body, a little below its ground
        const auto inside =
            way->GetPosition(firstJD).normalized() * parent->baseObject->Radius * 0.85;
        way->FinishCorrection(parent->baseObject->GetPosition(lastJD, {}) + inside, lastJD, half);
        return {spline};
    }
    // Made before the landing, which needs its body as the goal. It stays for 0.05 days, or 72
    // minutes.
    const Orbit ground = CreateStationary(mission, *parent, lastJD, lastJD + 0.05);
    return {spline,
            Segment(object.name + " landing", *parent, SolarOrbit::Orbiting,
                    std::make_shared<LandingBodyMath>(ModelOf(*parent), way, ground->bodyMath,
                                                      endJD, lastJD),
                    endJD, lastJD),
            ground};
}

}  // namespace Corvane::Sky
