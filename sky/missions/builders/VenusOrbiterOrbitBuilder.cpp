/*
 * Builds a launch, a transfer round the Sun and an ellipse round Venus whose plane turns after
 * arrival. The two ends are made first, and the transfer is then spanned between the launch's last
 * position and the orbit's position at insertion. The table here gives dates and the first plane;
 * the size, shape and period come from the mission's own orbit data.
 */
#include "sky/missions/builders/VenusOrbiterOrbitBuilder.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Planets::Theories::EllipticalOrbit;

namespace {

struct Arrival {
    int32_t id;
    // The launch's length in days: 0.044 is about 63 minutes.
    double insertionJD, launchDays;
    // For the first two rows 78 and 25 degrees, for the third 81 and 10.
    double tilt, axisTurn;  // radians
};

constexpr Arrival Arrivals[] = {
    {198305301, 2445618, 0.044, 1.361356816555577, 0.4363323129985824},
    {198305401, 2445622, 0.044, 1.361356816555577, 0.4363323129985824},
    {197805101, 2443847, 0.047, 1.413716694115407, 0.17453292519943295},
};

const Arrival& ArrivalOf(int32_t id) {
    for (const Arrival& arrival : Arrivals)
        if (arrival.id == id)
            return arrival;
    throw Engine::ArgumentError("Unknown Venus Orbiter");
}

}  // namespace

OrbitBuilder::Orbits VenusOrbiterOrbitBuilder::CreateOrbits(SolarObject& object,
                                                            MissionData& mission,
                                                            SolarObject* parent) {
    constexpr double TurningRevolutions = 50;
    const Arrival& arrival = ArrivalOf(mission.id);
    // Must be set for these missions, as it is dereferenced at once.
    const OrbitData& data = *mission.OrbitData;
    const double insertionJD = arrival.insertionJD;
    const double launchEndJD = mission.launchJD + arrival.launchDays;
    const Orbit launch = CreateDirectLaunch(
        mission, launchEndJD, LaunchInclination(mission.launchSiteID), ModelOf(*parent).get());

    // The angles are left at 0 because SetPlaneRotation gives the plane below. With a mean anomaly
    // of 0 at insertionJD, the craft arrives at the pericentre.
    EllipticalOrbit ellipse(AstroConstants::Pericenter(data.SemiMajorAxis, data.Eccentricity),
                            data.Eccentricity, 0, 0, 0, 0, data.Period, insertionJD);
    const Vector3D away = parent->baseObject->GetPosition(insertionJD, {}).normalized();
    // The planet's direction from the Sun, turned about the up axis by axisTurn, sets how the
    // first plane lies. This has to come before the body is made from the ellipse and before its
    // rotation is handed to PlaneTurn.
    ellipse.SetPlaneRotation(QuaternionD::AngleAxis(arrival.axisTurn, Vector3D::up) * away,
                             arrival.tilt);
    const auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    // The turn is spread over 50 revolutions, so a period of one day makes it last 50 days.
    body->GetPlaneRotation = Flights::PlaneTurn(ellipse.orbitPlaneRotation, data, insertionJD,
                                                TurningRevolutions * data.Period);
    const Orbit capture = Segment(object.name, *parent, SolarOrbit::Orbiting, body, insertionJD,
                                  Infinity, IsRegular(data.Eccentricity));
    // Starts and ends at the real positions of its neighbours, so there is no gap at either joint.
    const Orbit transfer = Segment(
        object.name + " transvenus", *Objects::sun(), SolarOrbit::Passing,
        Flights::Spiral(MotionMath::RealPosition(*launch->bodyMath, launchEndJD),
                        MotionMath::RealPosition(*body, insertionJD), launchEndJD, insertionJD),
        launchEndJD, insertionJD);
    return {launch, transfer, capture};
}

}  // namespace Corvane::Sky
