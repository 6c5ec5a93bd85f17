#include "sky/missions/builders/GenesisOrbitBuilder.h"

#include <algorithm>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/ApolloTwoPointBodyMath.h"
#include "astronomy/motion/HaloBodyMath.h"
#include "astronomy/motion/LagrangeBodyMath.h"
#include "astronomy/motion/SplineBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MotionMath::Blend;

OrbitBuilder::Orbits GenesisOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                       SolarObject*) {
    constexpr double HaloJD = 2452200, DriftJD = 2453006.9565217393,
                     DriftEndJD = 2453249.0434782607;
    constexpr double HaloPeriod = -161.3913043478261, JoinDays = 15;
    SolarObject& earth = *Objects::earth();
    const Body& centre = ModelOf(earth);
    // The points on both sides of the Earth, in distances of the Earth from the Sun
    const double inner = LagrangeBodyMath::PosCoef(LagrangeBodyMath::EarthToSunMassRatio, 1);
    const double outer = LagrangeBodyMath::PosCoef(LagrangeBodyMath::EarthToSunMassRatio, 2);

    const double startJD = mission.launchJD + 0.05;
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, nullptr);
    const auto back = std::make_shared<SplineBodyMath>("MissionOrbits/" + object.name);
    back->SetMaxValidDate(back->LastJD());
    const double leavingJD = back->FirstJD() - JoinDays, joiningJD = back->FirstJD() + JoinDays;
    const Orbit spline = Segment(object.name + " spline", earth, SolarOrbit::Passing, back,
                                 joiningJD, back->LastJD());

    const double radius = (1 - inner) * AstroConstants::AU / 2;
    const auto halo = std::make_shared<HaloBodyMath>(centre, HaloJD, inner, radius, HaloPeriod, 0);
    halo->GetCenter = [=](double jd) {
        const double weight = Blend(std::clamp((jd - DriftJD) / (DriftEndJD - DriftJD), 0.0, 1.0));
        return outer * weight + inner * (1 - weight);
    };
    halo->GetRadius = [=](double jd) {
        const double days = std::max(0.0, std::min(jd - DriftJD, DriftEndJD - jd));
        return radius * (1 - 0.35 * Blend(2 * days / (DriftEndJD - DriftJD)));
    };
    const Orbit halo1 =
        Segment(object.name + " halo1", earth, SolarOrbit::Orbiting, halo, HaloJD, leavingJD);
    return {
        launch,
        Segment(object.name + " pass1", earth, SolarOrbit::Passing,
                std::make_shared<ApolloTwoPointBodyMath>(centre, launch->bodyMath, halo, startJD,
                                                         HaloJD, 1),
                startJD, HaloJD),
        halo1,
        Segment(object.name + " pass2", earth, SolarOrbit::Passing,
                std::make_shared<TwoPointSplineBodyMath>(centre, halo, back, leavingJD, joiningJD),
                leavingJD, joiningJD),
        spline};
}

}  // namespace Corvane::Sky
