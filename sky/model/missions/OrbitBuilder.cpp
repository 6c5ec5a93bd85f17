/*
 * Makes flight segments by pairing a motion model with a parent body, a kind of orbit and a span
 * of Julian dates. The creators pick the model (a point turning with its parent, an ellipse or a
 * launch curve) and hand it to Segment, where the SolarOrbit is built. The two launch creators set
 * out from the Earth whatever the record says, and read the model of its first segment, so the
 * Earth must have its orbits by then.
 */
#include "sky/model/missions/OrbitBuilder.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "engine/core/Log.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/LaunchSitesProvider.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

namespace {

constexpr double DefaultAltitude = 2;  // radii of the parent

/// A point that turns with the parent, at a distance in radii of it.
OrbitBuilder::Body FixedPoint(SolarObject& parent, double latitude, double longitude,
                              double distance) {
    // Latitude comes before longitude here, the reverse of the vector in StationaryLonLatAlt. The
    // distance counts from the centre: a parent of radius 0.5 and a factor of 2 put the point at
    // 1.0.
    return std::make_shared<StationaryBodyMath>(parent.baseObject->OrbitByJD(0).bodyMath, latitude,
                                                longitude, parent.baseObject->Radius * distance);
}

}  // namespace

Vector3D OrbitBuilder::LaunchLonLatAlt(const MissionData& mission) {
    return LaunchSitesProvider::LonLatAlt(mission.launchSiteID);
}

Vector3D OrbitBuilder::StationaryLonLatAlt(const MissionData& mission, SolarObject& parent) {
    // The third value is measured from the centre, so a radius of 0.5 gives 0.505.
    // CreateStationary uses the same lift, so a model that ends here meets the resting segment.
    // The record must have its OrbitData.
    return {mission.OrbitData->Longitude, mission.OrbitData->Latitude,
            parent.baseObject->Radius * MagicStationaryLift};
}

const OrbitBuilder::Body& OrbitBuilder::ModelOf(SolarObject& body) {
    // The reference points into the segment, so copy it if the segment may be replaced. A body
    // without segments makes at() throw.
    return body.baseObject->orbits().at(0)->bodyMath;
}

OrbitBuilder::Orbit OrbitBuilder::Segment(std::string name, SolarObject& parent,
                                          SolarOrbit::OrbitType type, Body body, double startJD,
                                          double finishJD, bool isRegular, double accuracy) {
    auto orbit = std::make_shared<SolarOrbit>(std::move(name), parent.baseObject.get(), type,
                                              std::move(body), isRegular, accuracy);
    orbit->startJD = startJD;
    orbit->finishJD = finishJD;
    return orbit;
}

OrbitBuilder::Orbit OrbitBuilder::CreateDefault(const MissionData& mission, SolarObject* parent) {
    if (!parent) {
        Engine::Log::Info("Parent for mission " + mission.name + " is null");
        // The parent is dereferenced below, so the Sun stands in for a missing one.
        parent = Objects::sun();
    }
    // Two radii from the centre is one above the surface. The endless span covers every date.
    return Segment(mission.name, *parent, SolarOrbit::Passing,
                   FixedPoint(*parent, 0, 0, DefaultAltitude), -Infinity, Infinity, false, 1);
}

OrbitBuilder::Orbit OrbitBuilder::CreateOrbiting(const MissionData& mission, SolarObject& parent,
                                                 std::shared_ptr<const ReferenceFrame> orbitFrame) {
    const OrbitData& o = *mission.OrbitData;
    // The ellipse is described by its pericentre, so the record's semi-major axis is converted
    // first.
    auto ellipse = std::make_shared<Planets::Theories::EllipticalOrbit>(
        AstroConstants::Pericenter(o.SemiMajorAxis, o.Eccentricity), o.Eccentricity, o.Inclination,
        o.AscendingNode, o.ArgOfPericenter, o.MeanAnomaly, o.Period, o.Epoch);
    auto body = std::make_shared<BodyMath>(std::move(ellipse), nullptr, BodyMath::EquatorFrame,
                                           std::move(orbitFrame));
    // An eccentricity of 0.3 counts as regular; 0.6 doesn't, since the limit itself is excluded.
    return Segment(mission.name, parent, SolarOrbit::Orbiting, std::move(body), -Infinity, Infinity,
                   IsRegular(o.Eccentricity));
}

OrbitBuilder::Orbit OrbitBuilder::CreateStationary(const MissionData& mission, SolarObject& parent,
                                                   double startJD, double finishJD) {
    return Segment(mission.name, parent, SolarOrbit::Stationary,
                   FixedPoint(parent, mission.OrbitData->Latitude, mission.OrbitData->Longitude,
                              MagicStationaryLift),
                   startJD, finishJD, true, 1);
}

OrbitBuilder::Orbit OrbitBuilder::CreatePassing(const MissionData& mission, SolarObject& parent) {
    const OrbitData& o = *mission.OrbitData;
    // The record's Orbit serves as a distance in radii: 3 means two radii above the ground.
    return Segment(mission.name, parent, SolarOrbit::Passing,
                   FixedPoint(parent, o.Latitude, o.Longitude, o.Orbit), -Infinity, Infinity, false,
                   1);
}

OrbitBuilder::Orbit OrbitBuilder::CreateLaunch(const MissionData& mission, Body next,
                                               double finishJD) {
    SolarObject& earth = *Objects::earth();
    // The model and the segment get the same dates, so the curve covers exactly the time in which
    // it is shown.
    return Segment(mission.name + " launch", earth, SolarOrbit::Orbiting,
                   std::make_shared<LaunchBodyMath>(
                       ModelOf(earth), std::move(next), mission.launchJD, finishJD,
                       LaunchLonLatAlt(mission), LaunchInclination(mission.launchSiteID)),
                   mission.launchJD, finishJD);
}

OrbitBuilder::Orbit OrbitBuilder::CreateDirectLaunch(const MissionData& mission, double finishJD,
                                                     double inclination, IBodyMath* target) {
    SolarObject& earth = *Objects::earth();
    auto launch = std::make_shared<LaunchBodyMath>(ModelOf(earth), nullptr, mission.launchJD,
                                                   finishJD, LaunchLonLatAlt(mission), inclination);
    // This has to precede the call of Segment, which moves the pointer away. Without a target the
    // given inclination stands uncorrected.
    if (target)
        launch->SetAxisCorrection(*target);
    return Segment(mission.name + " launch", earth, SolarOrbit::Orbiting, std::move(launch),
                   mission.launchJD, finishJD);
}

}  // namespace Corvane::Sky
