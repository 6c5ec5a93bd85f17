/*
 * Draws a flight past Venus to Halley's comet as three arcs of ellipses round the Sun after the
 * launch. Each arc takes its end point from the one before, so they must be built in order: to
 * Venus, a 45-day correction, then on to the comet. Dates come from the tour that matches the
 * mission's id, and an unknown id throws.
 */
#include "sky/missions/builders/VegaOrbitBuilder.h"

#include "astronomy/motion/TwoPointEllipseBodyMath.h"
#include "engine/core/Errors.h"
#include "sky/missions/builders/Flights.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

namespace {

struct Tour {
    int32_t id;
    double venusJD, halleyJD;
    double halleyDistance;  // Earth radii, like the next one
    Vector3D halley;        // where it is, for a catalogue without the comet
};

constexpr Tour Tours[] = {
    {198412501, 2446228, 2446495.8056, 1.39538534, {15818.9484, -1544.5549, 16696.9768}},
    {198412801, 2446232, 2446498.8056, 1.26039869, {17436.8689, -2004.6436, 16588.0141}},
};

const Tour& TourOf(int32_t id) {
    for (const Tour& tour : Tours)
        if (tour.id == id)
            return tour;
    throw Engine::ArgumentError("Unknown Vega");
}

// Zero gives 0, so a comet at y = 0 is not shifted at all.
double Sign(double value) {
    return value > 0 ? 1 : value < 0 ? -1 : 0;
}

}  // namespace

OrbitBuilder::Orbits VegaOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                    SolarObject* parent) {
    constexpr double CorrectionDays = 45;
    const Tour& tour = TourOf(mission.id);
    const auto fromSun = [](SolarObject& body, double jd) {
        return body.baseObject->GetHeliocentricEclipticPosition(jd, false);
    };
    // 0.08 days, about 115 minutes, are left for the launch.
    const double startJD = mission.launchJD + 0.08;
    const double correctionJD = tour.venusJD + CorrectionDays;
    // The first point is an apsis of the ellipse, whether the craft reaches it first or last;
    // `from` and `to` alone set the span that is flown. On the way to Venus the apsis is the later
    // point.
    const auto arc = [&](const char* suffix, const Vector3D& apsis, const Vector3D& point,
                         double apsisJD, double pointJD, double from, double to) {
        return Segment(object.name + suffix, *Objects::sun(), SolarOrbit::Passing,
                       std::make_shared<TwoPointEllipseBodyMath>(apsis, point, apsisJD, pointJD),
                       from, to);
    };

    // Both ends are moved off the planets' centres, so the arc does not run through them.
    const Vector3D earth = Flights::PushedOut(fromSun(*Objects::earth(), startJD), 1.5);
    const Vector3D venus = Flights::PushedOut(fromSun(*parent, tour.venusJD), 5);
    const Orbit toVenus =
        arc(" transvenus", venus, earth, tour.venusJD, startJD, startJD, tour.venusJD);
    const Orbit launch = CreateLaunch(mission, toVenus->bodyMath, startJD);
    // Reads the first ellipse 45 days beyond the end of its segment and draws that point 5% closer
    // to the Sun. The correction thus starts at the same Venus point but ends on a slightly
    // tighter path.
    const Vector3D turn = toVenus->bodyMath->GetPosition(correctionJD) * 0.95;
    const Orbit correction =
        arc(" correction", venus, turn, tour.venusJD, correctionJD, tour.venusJD, correctionJD);

    constexpr int32_t Halley = 1000036;  // A server may write its name in another way.
    SolarObject* comet = Objects::Instance().FindSolarObjectById(Halley);
    Vector3D halley = comet ? fromSun(*comet, tour.halleyJD) : tour.halley;
    // Shifts the goal towards y = 0 by the passing distance: for the first tour's stored place,
    // -1544.5549 becomes about -1543.1595.
    halley.y -= tour.halleyDistance * Sign(halley.y);
    return {launch, toVenus, correction,
            arc(" transhalley", turn, halley, correctionJD, tour.halleyJD, correctionJD, Infinity)};
}

}  // namespace Corvane::Sky
