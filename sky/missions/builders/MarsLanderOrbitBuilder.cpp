/*
 * Flies a craft along a table of positions around the Sun, then down a curve to a fixed place on
 * the parent body. The cruise is loaded before the other segments, since its dates bound them;
 * launch and drop then attach to its start and end.
 */
#include "sky/missions/builders/MarsLanderOrbitBuilder.h"

#include <algorithm>

#include "astronomy/motion/BezierBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;

namespace {

constexpr int32_t Opportunity = 200303201;

double LandingJD(int32_t id) {
    switch (id) {
        case 200302701:
            return 2453008.690972222;
        case Opportunity:
            return 2453029.7118055555;
        case 201107001:
            return 2456145.720798611;
        case 200703401:
            return 2454612.495648148;
        default:
            throw Engine::ArgumentError("Unknown Mars Lander");
    }
}

}  // namespace

OrbitBuilder::Orbits MarsLanderOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                          SolarObject* parent) {
    constexpr double ShortestDrop = 0.1;  // days
    const double landingJD = LandingJD(mission.id);
    const auto cruise = std::make_shared<SplineBodyMath>("MissionOrbits/" + object.name);
    // Leaves at least 0.1 days, or 2.4 hours, for the drop: a table that runs up to the landing or
    // past it is cut off there, while one that ends sooner makes the drop longer.
    const double dropJD = std::min(cruise->LastJD(), landingJD - ShortestDrop);
    const Orbit spline = Segment(object.name + " spline", *Objects::sun(), SolarOrbit::Passing,
                                 cruise, cruise->FirstJD(), dropJD);
    Orbit launch;
    if (mission.id == Opportunity) {
        // Here the launch sets the joint: the segment starts 0.06 days after liftoff and the
        // cruise is corrected to the launch motion. In the other branch the launch ends at the
        // first date of the table.
        spline->startJD = mission.launchJD + 0.06;
        launch = CreateDirectLaunch(mission, spline->startJD, 0, ModelOf(*parent).get());
        cruise->StartCorrection(*launch->bodyMath, spline->startJD, 1);
    } else {
        launch = CreateLaunch(mission, cruise, spline->startJD);
    }
    cruise->SetMinValidDate(spline->startJD);

    const Orbit ground = CreateStationary(mission, *parent, landingJD);
    auto drop = std::make_shared<BezierBodyMath>(ModelOf(*parent), cruise, ground->bodyMath, dropJD,
                                                 landingJD, 0.1, 1);
    drop->SetLanding(1);
    return {launch, spline,
            Segment(object.name + " drop", *parent, SolarOrbit::Orbiting, std::move(drop), dropJD,
                    landingJD),
            ground};
}

}  // namespace Corvane::Sky
