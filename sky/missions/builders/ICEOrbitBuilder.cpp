#include "sky/missions/builders/ICEOrbitBuilder.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/HaloBodyMath.h"
#include "astronomy/motion/LagrangeBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;
using Planets::Theories::EllipticalOrbit;

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double HaloDriftJD = 2445079, HaloExitJD = 2445296.5, TailJD = 2445325.5,
                 MoonJD = 2445691.2805555556, CometJD = 2446319.9597222223;

Vector3D Turned(double angle, const Vector3D& axis, const Vector3D& v) {
    return QuaternionD::AngleAxis(angle, axis) * v;
}

/// Wide ellipses through the Earth's tail, always away from the Sun; at last past the Moon.
std::shared_ptr<DynamicEllipseBodyMath> TailOrbit(const OrbitBuilder::Body& earth, IBodyMath& halo,
                                                  double outer, const Vector3D& moon) {
    constexpr double Near = 3;  // Earth radii
    constexpr double FirstApoapsisJD = 2445371, LastApoapsisJD = 2445664;
    const double far = (outer - 1) * AstroConstants::AU;
    const std::vector<double> epochs{TailJD, 2445427, 2445445.5, 2445608.5, 2445625.5, 2445693.5};
    const std::vector<double> apoapses{far, 85, far, 80, far, 90};

    const double first = (earth->GetPosition(FirstApoapsisJD) * (outer - 1)).magnitude();
    EllipticalOrbit ellipse(Near * AstroConstants::EarthRadiusKM, (first - Near) / (first + Near),
                            0, 0, 0, 0, (epochs[1] - epochs[0]) * 4, TailJD);
    ellipse.SetPlaneRotation(-halo.GetPosition(HaloExitJD).normalized(), -Pi / 2);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    body->SetEpoches(epochs);
    body->GetPlaneRotation = [earth](double jd) {
        return EllipticalOrbit::PlaneRotation(-earth->GetPosition(jd).normalized(), -Pi / 2);
    };
    body->GetEccentricity = [=, body = body.get()](double jd) {
        const double apoapsis = apoapses[body->EpochIndex(jd)];
        return (apoapsis - Near) / (apoapsis + Near);
    };
    const Vector3D beside = moon + Turned(0.9424777960769379, Vector3D::down, moon.normalized());
    const Vector3D gap = beside - body->GetPosition(MoonJD);
    body->GetCorrection = [=](double jd) {
        return gap * clamp01((jd - LastApoapsisJD) / (MoonJD - LastApoapsisJD));
    };
    return body;
}

/// From the Moon through the comet's tail and on around the Sun until it comes near the Earth
/// again.
std::shared_ptr<DynamicEllipseBodyMath> CometOrbit(const Vector3D& comet, const Vector3D& moon) {
    constexpr double ReturnJD = 2456880.2611111114, TurnedJD = 2463089;
    constexpr double Perihelion = 139126019.751;           // km
    constexpr double PerihelionRadii = 21837.39126526448;  // the same
    constexpr double TailKm = 7862;                        // behind the comet
    const double distance = comet.magnitude();
    const EllipticalOrbit ellipse(
        Perihelion, (distance - PerihelionRadii) / (distance + PerihelionRadii),
        std::asin(comet.y / distance) * -57.29577951308232, 105.77, 90, 0, 355, CometJD - 177.5);
    auto body = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);

    const Vector3D level = -Vector3D{comet.x, 0, comet.z}.normalized();
    const auto plane = [&](double angle) {
        return EllipticalOrbit::PlaneRotation(Turned(angle, Vector3D::up, level), -Pi / 2);
    };
    body->GetPlaneRotation = [first = ellipse.orbitPlaneRotation,
                              second = plane(0.22689280275926285), last = plane(Pi)](double jd) {
        return jd < ReturnJD ? QuaternionD::Slerp(first, second,
                                                  clamp01((jd - CometJD) / (ReturnJD - CometJD)))
                             : QuaternionD::Slerp(second, last,
                                                  clamp01((jd - ReturnJD) / (TurnedJD - ReturnJD)));
    };
    body->GetMeanAnomalyInEpoch = [](double jd) {
        return clamp01((jd - CometJD) / (ReturnJD - CometJD)) * 41.69;
    };
    const Vector3D gap = moon - body->GetPosition(MoonJD);
    const Vector3D toTail = comet.normalized() * (TailKm / AstroConstants::EarthRadiusKM);
    const Vector3D off = comet + toTail - body->GetPosition(CometJD);
    body->GetCorrection = [=](double jd) {
        const double onTheWay = clamp01((jd - MoonJD) / (CometJD - MoonJD));
        const double after = clamp01((jd - CometJD) / (ReturnJD - CometJD));
        return gap * (1 - onTheWay) + off * (onTheWay - after);
    };
    return body;
}

}  // namespace

OrbitBuilder::Orbits ICEOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                   SolarObject*) {
    SolarObject &sun = *Objects::sun(), &earth = *Objects::earth();
    const Body& centre = ModelOf(earth);
    SolarObject* comet = Objects::Instance().FindSolarObjectById(1000032);
    if (!comet)
        throw Engine::ArgumentError("the comet is missing");
    const double inner = LagrangeBodyMath::PosCoef(LagrangeBodyMath::EarthToSunMassRatio, 1);
    const double outer = LagrangeBodyMath::PosCoef(LagrangeBodyMath::EarthToSunMassRatio, 2);
    const Vector3D atMoon = MotionMath::PositionAround(*centre, *ModelOf(*Objects::moon()), MoonJD);
    const Vector3D earthThen = MotionMath::PositionAround(*ModelOf(sun), *centre, MoonJD);
    const Vector3D atComet = MotionMath::PositionAround(*ModelOf(sun), *ModelOf(*comet), CometJD);

    const double launchEndJD = mission.launchJD + 0.07, haloJD = launchEndJD + 40;
    const double haloPeriod = (HaloDriftJD - haloJD) / 7.875;
    const auto around =
        std::make_shared<HaloBodyMath>(centre, haloJD, inner, 100, haloPeriod, Pi / 4);
    around->GetCenter = [=](double jd) {
        const double drift =
            jd < HaloDriftJD
                ? 0
                : 0.5 - 0.5 * std::cos((jd - HaloDriftJD) / (HaloExitJD - HaloDriftJD) * Pi);
        return inner + (outer - inner) * (drift + 0.03 * std::cos((jd - haloJD) / haloPeriod * Pi));
    };
    const auto nearEarth = [&](const char* suffix, Body body, double from, double to) {
        return Segment(object.name + suffix, earth, SolarOrbit::Orbiting, std::move(body), from,
                       to);
    };
    const Orbit halo = nearEarth(" halo", around, haloJD, HaloExitJD);

    const Vector3D start =
        Turned(5.340707511102648, Vector3D::up, centre->GetPosition(launchEndJD).normalized()) *
        1.1;
    const Vector3D speed = Vector3D::Cross(start, Vector3D::up).normalized() * 104.71975511965978;
    const Orbit pass = nearEarth(" pass",
                                 std::make_shared<ApolloTwoPointBodyMath>(
                                     centre, start, speed, around, launchEndJD, haloJD, 5, 10),
                                 launchEndJD, haloJD);
    const Orbit launch = CreateLaunch(mission, pass->bodyMath, launchEndJD);

    constexpr double MoonPassDays = 0.07;
    const Orbit ellipses = nearEarth(" ellipses", TailOrbit(centre, *around, outer, atMoon),
                                     TailJD - 1, MoonJD - MoonPassDays);
    const Orbit spline1 = nearEarth(" spline1",
                                    std::make_shared<TwoPointSplineBodyMath>(
                                        centre, around, ellipses->bodyMath, HaloExitJD, TailJD - 1),
                                    HaloExitJD, TailJD - 1);
    const Orbit ellipses2 =
        Segment(object.name + " ellipses2", sun, SolarOrbit::Orbiting,
                CometOrbit(atComet, earthThen + atMoon +
                                        Turned(Pi / 2, Vector3D::down, atMoon.normalized())),
                MoonJD);
    const Orbit spline2 = nearEarth(
        " spline2",
        std::make_shared<TwoPointSplineBodyMath>(centre, ellipses->bodyMath, ellipses2->bodyMath,
                                                 MoonJD - MoonPassDays, MoonJD),
        MoonJD - MoonPassDays, MoonJD);
    return {launch, pass, halo, spline1, ellipses, spline2, ellipses2};
}

}  // namespace Corvane::Sky
