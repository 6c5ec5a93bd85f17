#include "sky/missions/builders/HayabusaOrbitBuilder.h"

#include <cmath>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/motion/DynamicEllipseBodyMath.h"
#include "astronomy/motion/MultiEllipseBodyMath.h"
#include "astronomy/motion/TwoPointCircleBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;
using MathLib::MathEx::clamp01;

double HayabusaOrbitBuilder::GetValue(double jd, std::span<const Flights::DatedHeight> data) {
    const auto [from, to, share] = Flights::Find(data, jd, &Flights::DatedHeight::jd);
    const double weight = MotionMath::Blend(share);
    return (1 - weight) * from.height + weight * to.height;
}

OrbitBuilder::Orbits HayabusaOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                        SolarObject* parent) {
    constexpr double ArrivalJD = 2458296.5243055555, LeavingJD = 2458824,
                     ReturnJD = 2459189.2277777777;
    constexpr double RoundingDays = 7, BendDays = 100;
    const double R = parent->baseObject->Radius * AstroConstants::EarthRadiusKM;

    const Planets::Theories::EllipticalOrbit ellipse(20, 0.9, -5, 90, 0, 0, 1, ArrivalJD);
    const std::vector<Flights::DatedHeight> heights{{ArrivalJD, 20},
                                                    {2458320, R + 6},
                                                    {2458332, R + 5},
                                                    {2458336, R + 0.851},
                                                    {2458363, R + 20},
                                                    {2458374, R + 0.6},
                                                    {2458383, R + 0.055},
                                                    {2458395, R + 0.051},
                                                    {2458407, R + 0.0223},
                                                    {2458417, R + 0.012},
                                                    {2458424, R + 2.2},
                                                    {2458454, R + 110},
                                                    {2458494, R + 20},
                                                    {2458535.675694444, R + 20},
                                                    {2458536.4625, R},
                                                    {2458536.9006944443, R + 17},
                                                    {2458674.7708333335, R + 20},
                                                    {2458675.5208333335, R},
                                                    {2458676.2708333335, R + 20}};
    // The last whole revolution
    const double departureJD =
        LeavingJD - MathLib::MathEx::Remainder(LeavingJD - ArrivalJD, ellipse.period);
    const auto stay = std::make_shared<DynamicEllipseBodyMath>(ellipse, BodyMath::EclipticFrame);
    stay->GetEccentricity = [](double jd) {
        return (1 - clamp01((jd - ArrivalJD) / RoundingDays)) * 0.9;
    };
    stay->GetPericenter = [=](double jd) { return GetValue(jd, heights); };
    const auto share = [=](double jd) { return clamp01((departureJD - jd) / RoundingDays); };
    stay->GetInclination = [=](double jd) { return share(jd) * -5 + (1 - share(jd)) * -25; };
    stay->GetAscendingNode = [=](double jd) { return (1 - share(jd)) * 250 + share(jd) * 90; };
    const Orbit target = Segment(object.name + " target", *parent, SolarOrbit::Orbiting, stay,
                                 ArrivalJD, departureJD);

    const auto cruise =
        std::make_shared<MultiEllipseBodyMath>("MissionOrbits/" + object.name + "Elements");
    // The asteroid as it is drawn: its model is 90 km beside that, and the craft 20 km above it.
    const Vector3D drawn = parent->baseObject->GetHeliocentricEclipticPosition(ArrivalJD, false);
    const Vector3D gap = drawn + stay->GetPosition(ArrivalJD) - cruise->GetPosition(ArrivalJD);
    cruise->GetCorrection = [=](double jd) {
        return gap * (1 - clamp01((ArrivalJD - jd) / BendDays));
    };
    SolarObject &sun = *Objects::sun(), &earth = *Objects::earth();
    const Orbit ellipses = Segment(object.name + " ellipses", sun, SolarOrbit::Orbiting, cruise,
                                   cruise->FirstJD(), ArrivalJD);
    const Orbit launch = CreateLaunch(mission, cruise, cruise->FirstJD());

    Vector3D X1, S1, X2, S2;
    TwoPointSplineBodyMath::SetStartXS(*ModelOf(sun), *stay, departureJD, X1, S1);
    TwoPointSplineBodyMath::SetFinishXS(*ModelOf(sun), *ModelOf(earth), ReturnJD, X2, S2);
    X2 += X2.normalized() * (earth.baseObject->Radius * MagicStationaryLift);
    auto way = std::make_shared<TwoPointCircleBodyMath>(X1, X2, S1, S2, departureJD, ReturnJD);
    way->SetMaxValidDate(ReturnJD);
    return {launch, ellipses, target,
            Segment(object.name + " circle", sun, SolarOrbit::Orbiting, std::move(way), departureJD,
                    ReturnJD)};
}

}  // namespace Corvane::Sky
