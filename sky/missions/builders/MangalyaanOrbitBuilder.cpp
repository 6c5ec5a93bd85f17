/*
 * Builds the flight as four segments in order of time: a launch, widening ellipses around the
 * Earth, a transfer around the Sun and an orbit of the parent with no end. The two ellipse bodies
 * are made first, because the launch and the transfer take their end motions from them.
 * Neighbouring segments share a date, so a change to it has to reach both sides of the joint.
 */
#include "sky/missions/builders/MangalyaanOrbitBuilder.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

OrbitBuilder::Orbits MangalyaanOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                          SolarObject* parent) {
    constexpr double InsertionJD = 2456925, DepartureJD = 2456627.304861111;
    constexpr double FirstRadius = 6562.13, LastPerigee = 6971, LastApogee = 221371;  // km
    SolarObject& earth = *Objects::earth();

    const double orbitJD = mission.launchJD + 0.1;
    EllipticalOrbit circle(FirstRadius, 0, 0, 0, 0, 0, 0.06, orbitJD);
    circle.SetPlaneRotation(earth.baseObject->GetPosition(DepartureJD, {}).normalized(),
                            -std::numbers::pi / 2);
    const auto growing = std::make_shared<DynamicEllipseBodyMath>(circle, BodyMath::EclipticFrame);
    // Runs from 0 at orbitJD to 1 at DepartureJD and is clamped outside. The functions below copy
    // it by value, since they live on in the body after this method returns.
    const auto share = [=](double jd) { return clamp01((jd - orbitJD) / (DepartureJD - orbitJD)); };
    const auto perigee = [=](double jd) {
        return FirstRadius * (1 - share(jd)) + LastPerigee * share(jd);
    };
    growing->GetPericenter = perigee;
    // Apogee and perigee give the eccentricity as (a - p) / (a + p), written with their ratio. At
    // first both are 6562.13, so it is 0; at the end 221371 / 6971 is 31.76 and it reaches 1 - 2 /
    // 32.76, about 0.94.
    growing->GetEccentricity = [=](double jd) {
        const double apogee = FirstRadius * (1 - share(jd)) + LastApogee * share(jd);
        return 1 - 2 / (apogee / perigee(jd) + 1);
    };
    // This date, not DepartureJD, ends the ellipses and starts the transfer.
    const double leavingJD = growing->CalculateDynamicPeriods(orbitJD, DepartureJD);
    const Orbit geo =
        Segment(object.name + " geo", earth, SolarOrbit::Orbiting, growing, orbitJD, leavingJD);
    const Orbit launch = CreateLaunch(mission, growing, orbitJD);

    constexpr double TurningDays = 50;
    const OrbitData& data = *mission.OrbitData;
    const EllipticalOrbit ellipse(AstroConstants::Pericenter(data.SemiMajorAxis, data.Eccentricity),
                                  data.Eccentricity, 180, 0, 0, 0, data.Period, InsertionJD);
    const auto capture = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    capture->GetPlaneRotation =
        Flights::PlaneTurn(ellipse.orbitPlaneRotation, data, InsertionJD, TurningDays);
    const Orbit orbit = Segment(object.name, *parent, SolarOrbit::Orbiting, capture, InsertionJD,
                                Infinity, IsRegular(data.Eccentricity));

    const auto transfer = std::make_shared<TwoPointSplineBodyMath>(
        ModelOf(*Objects::sun()), growing, capture, leavingJD, InsertionJD);
    // Blends the distances at both ends, which are taken once here: halfway through the transfer
    // it gives (h1 + h2) / 2.
    transfer->GetAltitude =
        [=, h1 = MotionMath::RealPosition(*growing, leavingJD).magnitude(),
         h2 = MotionMath::RealPosition(*capture, InsertionJD).magnitude()](double jd) {
            const double t = clamp01((jd - leavingJD) / (InsertionJD - leavingJD));
            return h1 * (1 - t) + h2 * t;
        };
    return {launch, geo,
            Segment(object.name + " transmars", *Objects::sun(), SolarOrbit::Passing, transfer,
                    leavingJD, InsertionJD),
            orbit};
}

}  // namespace Corvane::Sky
