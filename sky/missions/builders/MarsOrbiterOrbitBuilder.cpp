/*
 * Joins a direct launch to an orbit of the parent body by one spline around the Sun. Two mission
 * ids are known, and they differ in their dates and in how the orbit behaves: one keeps its
 * ellipse, the other has plane and eccentricity changed over time. Launch and capture are built
 * before the spline, which takes its ends from their motion.
 */
#include "sky/missions/builders/MarsOrbiterOrbitBuilder.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

OrbitBuilder::Orbits MarsOrbiterOrbitBuilder::CreateOrbits(SolarObject& object,
                                                           MissionData& mission,
                                                           SolarObject* parent) {
    constexpr int32_t Reconnaissance = 200502901, Mars3 = 197104901;
    // The choices below know just these two cases, so another id has to stop here before it would
    // take the dates of Reconnaissance.
    if (mission.id != Reconnaissance && mission.id != Mars3)
        throw Engine::ArgumentError("Unknown Mars Orbiter");
    const bool isMars3 = mission.id == Mars3;
    const double insertionJD = isMars3 ? 2441288 : 2453805.3916666666;
    const double startJD = mission.launchJD + (isMars3 ? 0.012 : 0.043);
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, ModelOf(*parent).get());

    const OrbitData& data = *mission.OrbitData;
    const double pericentre = AstroConstants::Pericenter(data.SemiMajorAxis, data.Eccentricity);
    // Direction of the parent at insertion, in degrees from the forward axis. The ellipses are
    // turned 90 degrees from it, one to each side.
    const double towardsMars =
        Vector3D::Angle(Vector3D::forward, parent->baseObject->GetPosition(insertionJD, {})) *
        MathLib::MathEx::Rad2Deg;
    std::shared_ptr<DynamicEllipseBodyMath> capture;
    if (isMars3) {
        const EllipticalOrbit ellipse(pericentre, data.Eccentricity, data.Inclination, 0,
                                      towardsMars - 90, 0, data.Period, insertionJD);
        capture = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    } else {
        // Braking in the air makes a wide ellipse round.
        constexpr double FirstEccentricity = 0.5, TurningDays = 50;
        const EllipticalOrbit ellipse(pericentre, FirstEccentricity, 0, 0, towardsMars + 90, 180,
                                      data.Period, insertionJD);
        capture = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
        capture->GetPlaneRotation =
            Flights::PlaneTurn(ellipse.orbitPlaneRotation, data, insertionJD, TurningDays);
        capture->GetEccentricity = [=, last = data.Eccentricity, period = data.Period](double jd) {
            // Holds 0.5 for the first half period, then falls in a straight line over two periods
            // to the value of the record: 1.5 periods after insertion t is 0.5, which gives the
            // mean of both. At 0.5 the far end of an ellipse is three times as distant as the near
            // one, so this draws it in.
            const double t = clamp01((jd - insertionJD - 0.5 * period) / (2 * period));
            return FirstEccentricity * (1 - t) + last * t;
        };
    }
    const Orbit orbit = Segment(object.name, *parent, SolarOrbit::Orbiting, capture, insertionJD);
    return {launch,
            Segment(object.name + " transmars", *Objects::sun(), SolarOrbit::Passing,
                    std::make_shared<TwoPointSplineBodyMath>(
                        ModelOf(*Objects::sun()), launch->bodyMath, capture, startJD, insertionJD),
                    startJD, insertionJD),
            orbit};
}

}  // namespace Corvane::Sky
