#include "sky/missions/builders/PhilaeOrbitBuilder.h"

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/StationaryBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "engine/core/Errors.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::QuaternionD;
using MathLib::Vector3D;

namespace {

struct Touch {
    double jd, longitude, latitude;
    double distance;  // km from the comet's centre
    double speed;     // Earth radii a day, of the way that ends here
};

constexpr Touch Touches[] = {
    {2456974.1486574076, -14.3, -11.6, 2.3825, 0.01},
    {2456974.1805555555, -2, -8, 2.42, 0.01},
    {2456974.22599537, 3.8, 3.8, 2.544, 0.007},
    {2456974.2300578705, 5.6, 5.6, 2.531, 0.01},
};

double Distance(const Touch& touch) {
    return OrbitBuilder::MagicStationaryLift * touch.distance *
           AstroConstants::EarthRadiusKMInverse;
}

}  // namespace

OrbitBuilder::Orbits PhilaeOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                      SolarObject* parent) {
    if (auto* craft = dynamic_cast<MissionSolarObject*>(&object))
        craft->FollowElementsOf(*parent->baseObject, mission,
                                [=, &comet = *parent] { return CreateOrbits(mission, comet); });
    return CreateOrbits(mission, *parent);
}

OrbitBuilder::Orbits PhilaeOrbitBuilder::CreateOrbits(const MissionData& mission,
                                                      SolarObject& parent) {
    const Body& comet = ModelOf(parent);
    MissionSolarObject* carrier = Objects::Instance().MissionByName("Rosetta");
    if (!carrier)
        throw Engine::ArgumentError("the craft that carries it must stand before it");
    const auto direction = [&](const Touch& touch) {
        return parent.baseObject->GetLocalRotation(touch.jd) *
               MathLib::MathEx::LonLatDegToDecart(touch.longitude, touch.latitude);
    };

    const Touch &first = Touches[0], &last = Touches[3];
    const Vector3D down = direction(first);
    Orbits orbits{
        Segment(mission.name + " landing", parent, SolarOrbit::Passing,
                std::make_shared<TwoPointSplineBodyMath>(
                    comet, carrier->baseObject->OrbitByJD(mission.launchJD).bodyMath,
                    down * Distance(first), -down * first.speed, mission.launchJD, first.jd),
                mission.launchJD, first.jd)};
    for (int i = 1; i <= 3; ++i) {
        const Touch &from = Touches[i - 1], &to = Touches[i];
        const Vector3D p = direction(from), q = direction(to);
        const QuaternionD turn = QuaternionD::FromToRotation(p, q);
        auto bounce = std::make_shared<TwoPointSplineBodyMath>(
            comet, p * Distance(from), turn * p * to.speed, q * Distance(to),
            QuaternionD::Inverse(turn) * -q * to.speed, from.jd, to.jd);
        bounce->SetMaxValidDate(to.jd);
        orbits.push_back(Segment(mission.name + " spline " + std::to_string(i), parent,
                                 SolarOrbit::Passing, std::move(bounce), from.jd, to.jd));
    }
    orbits.push_back(Segment(
        mission.name, parent, SolarOrbit::Stationary,
        std::make_shared<StationaryBodyMath>(comet, last.latitude, last.longitude, Distance(last)),
        last.jd, mission.stopJD, true, 1));
    return orbits;
}

}  // namespace Corvane::Sky
