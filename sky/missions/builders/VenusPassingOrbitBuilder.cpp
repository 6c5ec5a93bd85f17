/*
 * Sends craft past Venus, or into it, on arcs round the Sun that start where the direct launch
 * ends. PassOf picks the row for the mission, and its id then chooses between three shapes: a
 * circle-based arc with given velocities at both ends, one ellipse that runs on without end, or
 * three ellipses in a row. The launch has to be built first, because its last position is the
 * start of what follows.
 */
#include "sky/missions/builders/VenusPassingOrbitBuilder.h"

#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

namespace {

constexpr int32_t Venera7 = 197006001, Ikaros = 201002005;

struct Pass {
    int32_t id;
    // For the first row passJD is the mission's stopJD, so the distance there applies at the end
    // of the mission.
    double launchDays, passJD, distance;  // from Venus, Earth radii
    double inclination;
};

// Returns a copy because the table is local: some of its values depend on the mission and its
// launch site, so it cannot be a constant like those of other builders.
Pass PassOf(const MissionData& mission) {
    const double site = OrbitBuilder::LaunchInclination(mission.launchSiteID);
    const Pass passes[] = {
        {Venera7, 0.041, mission.stopJD, 1.1, site},
        {197808601, 0.049, 2443863.72222222, 5.336681839585622, 51.5},
        {198110601, 0.038, 2445029.75277778, 5.336681839585622, site},
        {198111001, 0.039, 2445033.83136574, 5.336681839585622, site},
        {Ikaros, 0.043, 2455538.81875, 12.556898446083817, site},
    };
    for (const Pass& pass : passes)
        if (pass.id == mission.id)
            return pass;
    throw Engine::ArgumentError("Unknown Venus Passing");
}

}  // namespace

OrbitBuilder::Orbits VenusPassingOrbitBuilder::CreateOrbits(SolarObject& object,
                                                            MissionData& mission,
                                                            SolarObject* parent) {
    const Pass pass = PassOf(mission);
    SolarObject& sun = *Objects::sun();
    const double startJD = mission.launchJD + pass.launchDays;
    const Orbit launch =
        CreateDirectLaunch(mission, startJD, pass.inclination, ModelOf(*parent).get());
    const auto passing = [&](const char* suffix, Body body, double from, double to) {
        return Segment(object.name + suffix, sun, SolarOrbit::Passing, std::move(body), from, to);
    };

    // Matches velocity as well as position at both ends. The craft leaves with the launch's final
    // velocity and arrives with 95% of that of Venus, 1.1 Earth radii from its centre.
    if (pass.id == Venera7) {
        Vector3D X1, S1, X2, S2;
        TwoPointSplineBodyMath::SetStartXS(*ModelOf(sun), *launch->bodyMath, startJD, X1, S1);
        TwoPointSplineBodyMath::SetFinishXS(*ModelOf(sun), *ModelOf(*parent), pass.passJD, X2, S2);
        return {launch, passing(" transvenus",
                                std::make_shared<TwoPointCircleBodyMath>(
                                    X1, Flights::PushedOut(X2, pass.distance), S1, S2 * 0.95,
                                    startJD, pass.passJD),
                                startJD, Infinity)};
    }

    // The end of the launch, not the Earth's centre, so the arc joins it without a jump.
    const Vector3D earth = MotionMath::RealPosition(*launch->bodyMath, startJD);
    const Vector3D venus = Flights::PushedOut(
        parent->baseObject->GetHeliocentricEclipticPosition(pass.passJD, false), pass.distance);
    const auto arc = [](const Vector3D& apsis, const Vector3D& point, double apsisJD,
                        double pointJD) {
        return std::make_shared<TwoPointEllipseBodyMath>(apsis, point, apsisJD, pointJD);
    };
    // Venus is the apsis, and the craft stays on the same ellipse after the pass.
    if (pass.id != Ikaros)
        return {launch,
                passing(" transvenus", arc(venus, earth, pass.passJD, startJD), startJD, Infinity)};

    // The first leg's length is used again for the later ones. If it is 200 days, the turn comes
    // 400 days after the start and the last ellipse is fitted to a point at 600.
    const double days = pass.passJD - startJD;
    const double turnJD = pass.passJD + days;
    // The second and third arcs share the apsis at 0.9 of the Earth point, so they meet at turnJD.
    // The last one ends a year after the moment of building, so its finish depends on when this
    // runs.
    return {launch,
            passing(" transvenus", arc(earth, venus, startJD, pass.passJD), startJD, pass.passJD),
            passing(" after1", arc(earth * 0.9, venus, turnJD, pass.passJD), pass.passJD, turnJD),
            passing(" after2", arc(earth * 0.9, venus * 1.1, turnJD, turnJD + days), turnJD,
                    TimeManager::Instance().NowJD() + 365)};
}

}  // namespace Corvane::Sky
