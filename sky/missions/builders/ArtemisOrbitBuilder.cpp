/*
 * Builds the path of one of two craft from three tables: ellipses around the Earth, a spline
 * between Earth and Moon, and ellipses around the Moon. An extra starting orbit sets the two craft
 * apart and lets the shift fade until the first table takes over. The launch is made last because
 * it has to end on that shifted orbit. The parent passed in is not used; Earth and Moon are looked
 * up directly.
 */
#include "sky/missions/builders/ArtemisOrbitBuilder.h"

#include <algorithm>

#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Sky {

using namespace Astronomy;

OrbitBuilder::Orbits ArtemisOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    SolarObject& earth = *Objects::earth();
    const std::string table = "MissionOrbits/" + object.name;
    const double launchEndJD = mission.launchJD + 0.06;
    // The craft start one behind the other on one orbit.
    const double ahead = mission.id == 200700403 ? 48 : -18;  // degrees

    const auto crossing = std::make_shared<SplineBodyMath>(table);
    const Orbit spline = Segment(object.name + " spline", earth, SolarOrbit::Passing, crossing,
                                 crossing->FirstJD(), crossing->LastJD());
    const auto ellipses = std::make_shared<MultiEllipseBodyMath>(table + "EarthElements");
    const bool isRegular = IsRegular(ellipses->MaxEccentricity());
    const Orbit geo = Segment(object.name + " geo", earth, SolarOrbit::Orbiting, ellipses,
                              launchEndJD, crossing->FirstJD(), isRegular);

    auto first = ellipses->FirstOrbit();
    const double meanAnomaly = first.meanAnomalyAtEpoch, firstJD = ellipses->FirstJD();
    first.meanAnomalyAtEpoch += ahead;
    const auto startOrbit =
        std::make_shared<DynamicEllipseBodyMath>(first, BodyMath::EclipticFrame);
    // The share runs from 0 at the end of the launch to 1 at the first date of the table, so the
    // shift shrinks to nothing and the orbit meets `geo` there. With 48 degrees the craft is 24
    // ahead at half time; with -18 it is 9 behind. The table must begin after `launchEndJD`, or
    // the division fails.
    startOrbit->GetMeanAnomalyInEpoch = [=](double jd) {
        const double share = MathLib::MathEx::clamp01((jd - launchEndJD) / (firstJD - launchEndJD));
        return meanAnomaly + (1 - share) * ahead;
    };
    // In front of the other ellipses, so that it counts where both are valid.
    const Orbit start = Segment(object.name + " start", earth, SolarOrbit::Orbiting, startOrbit,
                                launchEndJD, firstJD, IsRegular(first.eccentricity));

    const auto moonEllipses = std::make_shared<MultiEllipseBodyMath>(table + "MoonElements");
    const Orbit lunar =
        Segment(object.name + " lunar", *Objects::moon(), SolarOrbit::Orbiting, moonEllipses,
                crossing->LastJD(),
                std::max(moonEllipses->LastJD(), TimeManager::Instance().NowJD() + 365), isRegular);
    // Fits the last day of the spline to the Moon ellipses, where the next segment takes over.
    crossing->FinishCorrection(*moonEllipses, crossing->LastJD(), 1);

    const Orbit launch =
        Segment(object.name + " launch", earth, SolarOrbit::Orbiting,
                std::make_shared<LaunchBodyMath>(ModelOf(earth), startOrbit, mission.launchJD,
                                                 launchEndJD, LaunchLonLatAlt(mission), 0),
                mission.launchJD, launchEndJD);
    return {launch, start, geo, spline, lunar};
}

}  // namespace Corvane::Sky
