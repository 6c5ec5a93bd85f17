#include "sky/missions/builders/OsirisOrbitBuilder.h"

#include <cmath>
#include <numbers>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/motion/OrbitCache.h"
#include "astronomy/motion/SplineBodyMath.h"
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

constexpr double SampleJD = 2459051, ArrivalJD = 2458455.5;
constexpr double FirstPericentre = 10;                   // km
constexpr double FirstDistance = 0.0015696123057604772;  // the same in Earth radii
constexpr double Period = 1, BendDays = 100;

/// In which plane and from where the table of the way there reaches the asteroid
struct Arrival {
    Vector3D pole, place;

    Arrival(SplineBodyMath& way, IBodyMath& asteroid) {
        const auto offset = [&](double daysBefore) {
            const double jd = ArrivalJD - daysBefore;
            return way.GetPosition(jd) - MotionMath::RealPosition(asteroid, jd);
        };
        Vector3D now = offset(0), shortlyBefore = offset(0.004166666666666667);
        const Vector3D before = offset(0.20833333333333334);
        pole = Vector3D::Cross(now - shortlyBefore, before - shortlyBefore).normalized();
        if (pole.y > 0)
            pole = -pole;
        now -= pole * Vector3D::Dot(now, pole);
        shortlyBefore -= pole * Vector3D::Dot(shortlyBefore, pole);
        place = -(QuaternionD::AngleAxis(std::numbers::pi / 2, pole) *
                  (now - shortlyBefore).normalized()) *
                FirstDistance;
    }
};

/// The plane in which the table of the way back leaves the asteroid
QuaternionD DeparturePlane(SplineBodyMath& way, IBodyMath& asteroid, double departureJD) {
    const auto offset = [&](double jd) {
        return way.GetPosition(jd) - MotionMath::RealPosition(asteroid, jd);
    };
    const Vector3D first = offset(departureJD), next = offset(departureJD + 1);
    Vector3D up = Vector3D::Cross(first, next).normalized();
    if (up.y < 0)
        up = -up;
    return EllipticalOrbit::PlaneRotation(Vector3D::Cross(next - first, up).normalized(), up);
}

/// One ellipse whose height follows a table.
std::shared_ptr<DynamicEllipseBodyMath> StayAround(SolarObject& bennu, const Arrival& arrival,
                                                   const QuaternionD& departurePlane,
                                                   double departureJD) {
    constexpr double FirstEccentricity = 0.13513513513513511, LastEccentricity = 0.95;
    constexpr double SpeedUpDays = 30, LiftJD = SampleJD + 1, DescentJD = 2458550;
    const Vector3D axis = arrival.place.normalized();
    EllipticalOrbit ellipse(FirstPericentre, FirstEccentricity, 0, 0, 0, 0, Period, ArrivalJD);
    ellipse.SetPlaneRotation(axis, arrival.pole);
    const double speedUpJD = departureJD - SpeedUpDays;
    const double R = bennu.baseObject->Radius * AstroConstants::EarthRadiusKM;
    const std::vector<Flights::DatedHeight> heights{{ArrivalJD, FirstPericentre},
                                                    {DescentJD, R + 5},
                                                    {2458557, R + 3.8},
                                                    {2458572, R + 3.7},
                                                    {2458578, R + 3},
                                                    {2458585, R + 3},
                                                    {2458592, R + 3.8},
                                                    {2458599, R + 5},
                                                    {SampleJD - 0.17916666666666667, R + 0.7},
                                                    {SampleJD - 0.013888888888888888, R + 0.125},
                                                    {SampleJD - 0.006944444444444444, R + 0.055},
                                                    {SampleJD, R},
                                                    {LiftJD, R + 3},
                                                    {speedUpJD, R + 5},
                                                    {departureJD, R + 10}};
    const auto stay = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    stay->GetPericenter = [=](double jd) { return OsirisOrbitBuilder::GetValue(jd, heights); };
    stay->GetEccentricity = [=](double jd) {
        const double c = clamp01((departureJD - jd) / SpeedUpDays);
        return c * FirstEccentricity + (1 - c) * LastEccentricity;
    };
    const Vector3D asteroidPole = bennu.baseObject->GetLocalRotation(DescentJD) * Vector3D::up;
    stay->GetPlaneRotation = [=, first = ellipse.orbitPlaneRotation,
                              polar = EllipticalOrbit::PlaneRotation(
                                  axis, Vector3D::Cross(asteroidPole, arrival.place).normalized()),
                              last = departurePlane](double jd) {
        return jd < SampleJD
                   ? QuaternionD::Slerp(first, polar,
                                        clamp01((jd - ArrivalJD) / (DescentJD - ArrivalJD)))
                   : QuaternionD::Slerp(polar, last,
                                        clamp01((jd - LiftJD) / (departureJD - LiftJD)));
    };
    return stay;
}

/// In Utah. Bends the end of the way back so that it enters the air beside the field.
OrbitBuilder::Orbit Landing(const std::string& name, const std::shared_ptr<SplineBodyMath>& back,
                            double stopJD) {
    const Vector3D field{-113.636667, 40.494167, OrbitBuilder::MagicStationaryLift};
    SolarObject& earth = *Objects::earth();
    const OrbitBuilder::Body& ground = OrbitBuilder::ModelOf(earth);
    const double entryJD = back->LastJD();
    Vector3D position, speed;
    TwoPointSplineBodyMath::SetStartXS(*ground, *back, entryJD, position, speed);
    const Vector3D place = LaunchBodyMath::LocalRotation(*ground, stopJD) *
                           MathLib::MathEx::LonLatDegToDecart(field.x, field.y);
    const Vector3D pole = Vector3D::Cross(speed, place).normalized();
    const Vector3D entry = -Vector3D::Cross(speed, pole).normalized();
    back->FinishCorrection(
        ground->Cache()->GetPositionFromCache(entryJD) + entry * OrbitBuilder::MagicStationaryLift,
        entryJD, 30);
    return OrbitBuilder::Segment(
        name + " landing", earth, SolarOrbit::Orbiting,
        std::make_shared<LandingBodyMath>(ground, back, field, entryJD, stopJD), entryJD, stopJD);
}

}  // namespace

double OsirisOrbitBuilder::GetValue(double jd, std::span<const Flights::DatedHeight> data) {
    constexpr double NearGround = 0.5;  // km
    auto [from, to, share] = Flights::Find(data, jd, &Flights::DatedHeight::jd);
    if (from.height > NearGround && to.height < NearGround)
        share = 1 - std::sin((1 - share) * std::numbers::pi / 2);
    else if (from.height < NearGround && to.height > NearGround)
        share = std::sin(share * std::numbers::pi / 2);
    return (1 - share) * from.height + share * to.height;
}

OrbitBuilder::Orbits OsirisOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                      SolarObject*) {
    constexpr double QuarterHour = 0.010416666666666666;
    const std::string table = "MissionOrbits/" + object.name;
    SolarObject &sun = *Objects::sun(), &earth = *Objects::earth();
    SolarObject* bennu = Objects::Instance().FindSolarObjectById(2101955);
    if (!bennu)
        throw Engine::ArgumentError("the asteroid is missing");
    const Body& asteroid = ModelOf(*bennu);

    const auto there = std::make_shared<SplineBodyMath>(table + "1");
    const auto back = std::make_shared<SplineBodyMath>(table + "2");
    mission.stopJD = back->LastJD() + QuarterHour;
    const double startJD = mission.launchJD + 0.03;
    const Orbit spline1 =
        Segment(object.name + " spline1", sun, SolarOrbit::Passing, there, startJD, ArrivalJD);
    const Arrival arrival(*there, *asteroid);
    there->FinishCorrection(MotionMath::RealPosition(*asteroid, ArrivalJD) + arrival.place,
                            ArrivalJD, BendDays);

    // After a whole number of revolutions
    const double departureJD =
        back->FirstJD() - MathLib::MathEx::Remainder(back->FirstJD() - ArrivalJD, Period);
    const Orbit around = Segment(
        object.name + " around " + bennu->name, *bennu, SolarOrbit::Orbiting,
        StayAround(*bennu, arrival, DeparturePlane(*back, *asteroid, departureJD), departureJD),
        ArrivalJD, departureJD);

    const Orbit spline2 = Segment(object.name + " spline2", sun, SolarOrbit::Passing, back,
                                  departureJD, back->LastJD());
    back->SetMinValidDate(departureJD);
    back->StartCorrection(MotionMath::RealPosition(*around->bodyMath, departureJD), departureJD,
                          BendDays);
    const Orbit landing = Landing(object.name, back, mission.stopJD);
    const Orbit launch =
        Segment(object.name + " launch", earth, SolarOrbit::Orbiting,
                std::make_shared<LaunchBodyMath>(ModelOf(earth), there, mission.launchJD, startJD,
                                                 LaunchLonLatAlt(mission), 0),
                mission.launchJD, startJD);
    return {launch, spline1, around, spline2, landing};
}

}  // namespace Corvane::Sky
