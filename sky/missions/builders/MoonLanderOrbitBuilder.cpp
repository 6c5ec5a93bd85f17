/*
 * Builds flights to the ground of the Moon in one of five ways, chosen by mission id in
 * CreateOrbits and carried out by a Flight that exists just for that call. Each way returns its
 * segments in order of time, and neighbours meet at a shared date. Where a segment takes its end
 * motion from a neighbour's body, that body has to be built first, so the building order differs
 * from the order of the list. Positions are in Earth radii but ellipses take km, so values are
 * converted where one feeds the other.
 */
#include "sky/missions/builders/MoonLanderOrbitBuilder.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/missions/builders/ApolloOrbitBuilder.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

namespace {

// Turns the Earth radii of positions into the km that ellipses take.
constexpr double Km = AstroConstants::EarthRadiusKM;

/// What the ways of all landers need.
class Flight {
public:
    using Body = OrbitBuilder::Body;
    using Orbit = OrbitBuilder::Orbit;
    using Orbits = OrbitBuilder::Orbits;

    // Holds references to the mission, the Moon and the shared pointers of both models, so these
    // must outlive the Flight; the name alone is copied.
    Flight(const std::string& name, const MissionData& mission, SolarObject& moon)
        : name_(name),
          mission_(mission),
          moon_(moon),
          earthBody_(OrbitBuilder::ModelOf(*Objects::earth())),
          moonBody_(OrbitBuilder::ModelOf(moon)) {}

    Orbits RaisesItsOrbit();
    Orbits CirclesFirst(double insertionJD, double landingJD);
    Orbits Crashes();
    Orbits GoesStraightDown(double launchDays, double landingJD);
    struct CirclePlan;
    Orbits LandsFromCircle(const CirclePlan& plan);

private:
    /// An ellipse that changes, and when it is flown.
    struct Ellipse {
        std::shared_ptr<DynamicEllipseBodyMath> body;
        double startJD, finishJD;
    };
    Ellipse WayToMoon(const EllipticalOrbit& last) const;
    Ellipse ShrinkingOrbit(IBodyMath& way, double startJD, double landingJD,
                           const Vector3D& place) const;

    /// Passing flights count from the Earth until they reach the Moon.
    Orbit Around(const char* suffix, SolarObject& body, Body model, double from, double to,
                 bool isRegular = false) const {
        return OrbitBuilder::Segment(name_ + suffix, body, SolarOrbit::Orbiting, std::move(model),
                                     from, to, isRegular);
    }
    Orbit Passing(const char* suffix, SolarObject& body, Body model, double from, double to) const {
        return OrbitBuilder::Segment(name_ + suffix, body, SolarOrbit::Passing, std::move(model),
                                     from, to);
    }
    Orbit Launch(double finishJD, double inclination) const {
        return OrbitBuilder::CreateDirectLaunch(mission_, finishJD, inclination, moonBody_.get());
    }
    /// `ground` is a place on the Moon or a body that stands there.
    Orbit Landing(const Body& from, const auto& ground, double startJD, double finishJD) const {
        return Around(" landing", moon_,
                      std::make_shared<LandingBodyMath>(moonBody_, from, ground, startJD, finishJD),
                      startJD, finishJD);
    }
    Vector3D MoonAt(double jd) const {
        return MotionMath::PositionAround(*earthBody_, *moonBody_, jd);
    }
    double MoonRadiusKm() const { return moon_.baseObject->Radius * Km; }

    std::string name_;
    const MissionData& mission_;
    SolarObject& moon_;
    SolarObject& earth_ = *Objects::earth();
    const Body &earthBody_, &moonBody_;
};

/// Ever wider ellipses around the Earth, one to the Moon, an orbit that shrinks there.
OrbitBuilder::Orbits Flight::RaisesItsOrbit() {
    constexpr double LandingJD = 2458734, StopJD = 2458748;
    const auto ellipses =
        std::make_shared<MultiEllipseBodyMath>("MissionOrbits/" + name_ + "Elements");
    const double firstJD = ellipses->FirstJD();
    const Ellipse transfer = WayToMoon(ellipses->LastOrbit());
    // Others can only start from the motion of a segment that is there.
    const Orbit raising = Around(" ellipses", earth_, ellipses, firstJD, transfer.startJD);
    const Orbit launch = Around(" launch", earth_,
                                std::make_shared<LaunchBodyMath>(
                                    earthBody_, ellipses, OrbitBuilder::LaunchLonLatAlt(mission_),
                                    Vector3D::up, mission_.launchJD, firstJD),
                                mission_.launchJD, firstJD);
    const Orbit orbiting =
        Around(" orbiting", earth_, transfer.body, transfer.startJD, transfer.finishJD);

    const Vector3D place = OrbitBuilder::StationaryLonLatAlt(mission_, moon_);
    const Ellipse shrinking = ShrinkingOrbit(*transfer.body, transfer.finishJD, LandingJD, place);
    const Orbit moonDynamic =
        Around(" MoonDynamic", moon_, shrinking.body, shrinking.startJD, shrinking.finishJD);
    return {launch,
            raising,
            orbiting,
            moonDynamic,
            Landing(shrinking.body, place, shrinking.finishJD, LandingJD),
            OrbitBuilder::CreateStationary(mission_, moon_, LandingJD, StopJD)};
}

/// Half an ellipse from the last one around the Earth, while its plane turns into the right one.
Flight::Ellipse Flight::WayToMoon(const EllipticalOrbit& last) const {
    constexpr double MoonDistance = 407000;               // km, for the period of the transfer
    constexpr double HeightAtMoon = 0.01569612305760477;  // 100 km in Earth radii
    const double low = last.pericenterDistance,
                 high = low * (1 + last.eccentricity) / (1 - last.eccentricity);
    // Kepler's third law: the period grows with the long axis to the power 1.5, so an axis four
    // times as long takes eight times the time. A nominal distance has to do here, because the
    // true one is read at finishJD, which itself depends on this period.
    const double period = last.period * std::pow((low + MoonDistance) / (low + high), 1.5);
    // Half a period leads from the near end to the far one, where the Moon has to be on that date.
    const double startJD = 2458706.888851715 + last.period, finishJD = startJD + period / 2;
    Vector3D X, V;
    TwoPointSplineBodyMath::SetStartXS(*earthBody_, *moonBody_, finishJD, X, V);
    // The far end lies behind the centre of the Moon as seen from the Earth, by its radius and 100
    // km.
    const Vector3D apocentre = X + X.normalized() * (moon_.baseObject->Radius + HeightAtMoon);
    const double farthest = apocentre.magnitude() * Km;
    EllipticalOrbit ellipse(low, (farthest - low) / (low + farthest), 0, 0, 0, 0, period, startJD);
    ellipse.orbitPlaneRotation = last.orbitPlaneRotation;
    const auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    // Starts in the plane of the last ellipse, so the joint has no jump, and ends with the near
    // end opposite to the Moon and the pole square to its motion. Functions like this one stay in
    // the body after the Flight is gone, so they have to copy values and must not use its members.
    body->GetPlaneRotation =
        [=, from = last.orbitPlaneRotation,
         to = EllipticalOrbit::PlaneRotation(-apocentre.normalized(),
                                             Vector3D::Cross(X, V).normalized())](double jd) {
            return QuaternionD::Slerp(from, to, clamp01((jd - startJD) / (finishJD - startJD)));
        };
    return {body, startJD, finishJD};
}

/// From where `way` meets the Moon down to a low circle over the landing place.
Flight::Ellipse Flight::ShrinkingOrbit(IBodyMath& way, double startJD, double landingJD,
                                       const Vector3D& place) const {
    constexpr double FirstEccentricity = 0.5, RoundingDays = 7;
    constexpr double LastHeight = 30;  // km above the landing place
    Vector3D X, V;
    TwoPointSplineBodyMath::SetStartXS(*moonBody_, way, startJD, X, V);
    // The distance at arrival becomes the near end. The period is three times that of a circle
    // with this radius and speed, 2 * pi * X / V: 0.3 Earth radii at 20 a day make 0.28 days.
    EllipticalOrbit ellipse(X.magnitude() * Km, FirstEccentricity, 0, 0, 0, 0,
                            6 * std::numbers::pi * X.magnitude() / V.magnitude(), startJD);
    const Vector3D pole = Vector3D::Cross(X, V).normalized();
    ellipse.SetPlaneRotation(X.normalized(), pole.y < 0 ? -pole : pole);
    // Leaves three periods for the landing segment, which starts at this date.
    const double finishJD = landingJD - 3 * ellipse.period;
    const auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    // Falls from 0.5 to 0 in seven days, with 0.25 after 3.5, and the orbit stays round from then
    // on.
    body->GetEccentricity = [=](double jd) {
        return (1 - clamp01((jd - startJD) / RoundingDays)) * FirstEccentricity;
    };
    // The place holds longitude, latitude and distance from the centre. An orbit inclined by the
    // latitude just reaches that latitude at its highest point, so the last plane takes it as its
    // inclination.
    body->GetPlaneRotation =
        [=, from = ellipse.orbitPlaneRotation,
         to = EllipticalOrbit::PlaneRotation(place.y, ellipse.ascendingNode,
                                             ellipse.argOfPeriapsis)](double jd) {
            return QuaternionD::Slerp(from, to, clamp01((jd - startJD) / (finishJD - startJD)));
        };
    // Keeps the first distance until one period before finishJD and then sinks in a straight line;
    // half a period before the end c is 0.5, which gives the mean of both.
    body->GetPericenter = [=, first = ellipse.pericenterDistance, period = ellipse.period,
                           lowest = place.z * Km + LastHeight](double jd) {
        const double c = clamp01((finishJD - jd) / period);
        return c * first + (1 - c) * lowest;
    };
    return {body, startJD, finishJD};
}

/// Into an orbit of the Moon that gets round within one revolution.
OrbitBuilder::Orbits Flight::CirclesFirst(double insertionJD, double landingJD) {
    constexpr double Period = 0.15, FirstEccentricity = 0.5;
    const double launchEndJD = mission_.launchJD + 0.08, descentJD = landingJD - 3 * Period;
    const Orbit launch = Launch(launchEndJD, 0);

    EllipticalOrbit ellipse(MoonRadiusKm() + 100, FirstEccentricity, 0, 0, 0, 180, Period,
                            insertionJD);
    const Vector3D moon = MoonAt(insertionJD).normalized();
    // Square to the path of the Moon, from its places one day apart. Crashes and GoesStraightDown
    // cross them in the other order, which gives the opposite pole, so an angle about it turns the
    // other way.
    const Vector3D pole = Vector3D::Cross(MoonAt(insertionJD - 1), moon).normalized();
    // The direction lies 75 degrees from the line Earth to Moon and, as the pole is square to that
    // line, within the plane of the Moon's path.
    ellipse.SetPlaneRotation(QuaternionD::AngleAxis(-1.3089969389957472, pole) * moon,
                             std::numbers::pi / 2);
    const auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    // The sine rounds the orbit quickly at first and gently at the end: 0.5 at insertion, about
    // 0.15 after half a period and 0 after a whole one.
    body->GetEccentricity = [=](double jd) {
        const double share = clamp01((jd - insertionJD) / Period);
        return FirstEccentricity * (1 - std::sin(share * std::numbers::pi / 2));
    };
    const Orbit orbiting = Around(" orbiting", moon_, body, insertionJD, descentJD);
    const Orbit spline =
        Passing(" spline", earth_,
                std::make_shared<ApolloTwoPointBodyMath>(earthBody_, launch->bodyMath, body,
                                                         launchEndJD, insertionJD, 1),
                launchEndJD, insertionJD);
    const Orbit surface = OrbitBuilder::CreateStationary(mission_, moon_, landingJD);
    return {launch, spline, orbiting, Landing(body, surface->bodyMath, descentJD, landingJD),
            surface};
}

// Two segments and no stay: the flight from the Earth ends on the ground, and stopJD is the moment
// of impact.
OrbitBuilder::Orbits Flight::Crashes() {
    const double launchEndJD = mission_.launchJD + 0.008333333333333333, stopJD = mission_.stopJD;
    const Vector3D place = OrbitBuilder::StationaryLonLatAlt(mission_, moon_);
    const Vector3D moon = moon_.baseObject->GetEclipticPosition(stopJD);
    // Turns the direction of the place with the Moon at stopJD, sets it at its distance from the
    // centre and adds the Moon's own position, so that the flight aims at the ground and not at
    // the centre.
    const Vector3D impact = moon + LaunchBodyMath::LocalRotation(*moonBody_, stopJD) *
                                       MathLib::MathEx::LonLatDegToDecart(place.x, place.y) *
                                       place.z;
    const Vector3D forward = moon.normalized();
    const Vector3D pole =
        Vector3D::Cross(forward, moon_.baseObject->GetEclipticPosition(stopJD - 1)).normalized();
    // The launch heads midway between the Moon and the pole, 45 degrees from each, as they are
    // square to each other.
    const Orbit launch =
        Around(" launch", earth_,
               std::make_shared<LaunchBodyMath>(earthBody_, OrbitBuilder::LaunchLonLatAlt(mission_),
                                                (forward + pole).normalized(), pole,
                                                mission_.launchJD, launchEndJD),
               mission_.launchJD, launchEndJD);
    // Arrives with a velocity of length 10 that points away from the Earth, tilted about 5.7
    // degrees from the line to the Moon, away from the pole.
    auto way = std::make_shared<ApolloTwoPointBodyMath>(earthBody_, launch->bodyMath, impact,
                                                        10 * (forward - 0.1 * pole).normalized(),
                                                        launchEndJD, stopJD, 1);
    way->SetMaxValidDate(stopJD);
    return {launch, Passing(" spline", earth_, std::move(way), launchEndJD, stopJD)};
}

// Without an orbit of the Moon: the flight from the Earth ends 0.01 days, or 14.4 minutes, before
// the landing, and a short drop counted from the Moon does the rest. launchDays is the length of
// the launch.
OrbitBuilder::Orbits Flight::GoesStraightDown(double launchDays, double landingJD) {
    constexpr double DropDays = 0.01;
    const double launchEndJD = mission_.launchJD + launchDays, dropJD = landingJD - DropDays;
    const Orbit surface =
        OrbitBuilder::CreateStationary(mission_, moon_, landingJD, mission_.stopJD);
    const Orbit launch =
        Launch(launchEndJD, OrbitBuilder::LaunchInclination(mission_.launchSiteID));

    const Vector3D place = surface->bodyMath->GetPosition(landingJD);
    const Vector3D moon = MoonAt(landingJD);
    const Vector3D pole = Vector3D::Cross(moon, MoonAt(landingJD - 1)).normalized();
    const Vector3D speed =
        20 * (QuaternionD::AngleAxis(-0.5235987755982988, pole) * moon.normalized());
    // Aims at the point from which this velocity, 20 long and 30 degrees off the line to the Moon,
    // would reach the place in the time left: 0.01 days at 20 make 0.2 Earth radii, about 1274 km.
    const Orbit spline = Passing(" spline", earth_,
                                 std::make_shared<ApolloTwoPointBodyMath>(
                                     earthBody_, launch->bodyMath, moon + place - DropDays * speed,
                                     speed, launchEndJD, dropJD, 1),
                                 launchEndJD, dropJD);
    // Takes over the motion of the spline and slows from 20 to 5, ending straight down, against
    // the direction of the place from the centre.
    const Orbit drop =
        Passing(" drop", moon_,
                std::make_shared<TwoPointSplineBodyMath>(
                    moonBody_, spline->bodyMath, place, -place.normalized() * 5, dropJD, landingJD),
                dropJD, landingJD);
    return {launch, spline, drop, surface};
}

// One row of Circles, which fills these fields by position, so their order is part of the table.
// The period, lead and launchDays are in days; lead is how long before the landing the craft
// leaves its orbit.
struct Flight::CirclePlan {
    int32_t id;
    double inclination, insertionJD, period;
    double pericentre, apocentre;  // km above the ground
    double epoch, landingJD, lead, launchDays;
};

OrbitBuilder::Orbits Flight::LandsFromCircle(const CirclePlan& plan) {
    const double launchEndJD = mission_.launchJD + plan.launchDays;
    const double descentJD = plan.landingJD - plan.lead;
    const Orbit surface =
        OrbitBuilder::CreateStationary(mission_, moon_, plan.landingJD, mission_.stopJD);
    const Orbit launch =
        Launch(launchEndJD, OrbitBuilder::LaunchInclination(mission_.launchSiteID));

    const double low = MoonRadiusKm() + plan.pericentre, high = MoonRadiusKm() + plan.apocentre;
    // The same as (high - low) / (high + low): equal heights give 0, while 90 and 100 km over a
    // radius of about 1737 km give 10 / 3664, about 0.003.
    const EllipticalOrbit ellipse(low, 2 / (low / high + 1) - 1,
                                  ApolloOrbitBuilder::StartInclination(plan.inclination), 0, 0, 0,
                                  plan.period, plan.epoch);
    const auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    body->GetInclination =
        ApolloOrbitBuilder::TurningInclination(plan.inclination, plan.period, plan.insertionJD);
    const Orbit seleno = Around(" seleno", moon_, body, plan.insertionJD, descentJD, true);
    const Orbit landing = Landing(body, surface->bodyMath, descentJD, plan.landingJD);
    const Orbit spline =
        Passing(" spline", earth_,
                std::make_shared<ApolloTwoPointBodyMath>(earthBody_, launch->bodyMath, body,
                                                         launchEndJD, plan.insertionJD, 0.7),
                launchEndJD, plan.insertionJD);
    return {launch, spline, seleno, landing, surface};
}

// In each row lead is three times the period, so the two have to change together: 3 * 0.0819444 is
// 0.2458333. The epoch is independent of the insertion and lies after it in the first row but
// before it in the second.
constexpr Flight::CirclePlan Circles[] = {
    {197009501, 141, 2440905.465, 0.08055555555555556, 85, 85, 2440905.5, 2440907.657523148,
     3 * 0.08055555555555556, 0.055},
    {197300101, 60, 2441695.470972222, 0.08194444444444444, 90, 100, 2441694.5, 2441698.440972222,
     0.24583333333333335, 0.056},
    {197408401, 138, 2442353.547333333, 0.08263888888888889, 94, 104, 2442353.5, 2442357.5,
     0.24791666666666667, 0.055},
};

}  // namespace

OrbitBuilder::Orbits MoonLanderOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                          SolarObject* parent) {
    Flight flight(object.name, mission, *parent);
    switch (mission.id) {
        case 201904201:
            return flight.RaisesItsOrbit();
        case 201307001:
            return flight.CirclesFirst(2456632.9118055557, 2456641.0493055554);
        case 201810301:
            return flight.CirclesFirst(2458465.0, 2458486.601388889);
        case 195901401:
            return flight.Crashes();
        case 196600601:
            return flight.GoesStraightDown(0.055, 2439160.281597222);
        case 196604501:
            return flight.GoesStraightDown(0.017, 2439278.762222222);
        case 196800101:
            return flight.GoesStraightDown(0.03, 2439865.5455590277);
        default:
            // An id without a case of its own is looked up in the table, and the throw is reached
            // when no row has it either.
            for (const Flight::CirclePlan& plan : Circles)
                if (plan.id == mission.id)
                    return flight.LandsFromCircle(plan);
            throw Engine::ArgumentError("Unknown Moon Lander");
    }
}

}  // namespace Corvane::Sky
