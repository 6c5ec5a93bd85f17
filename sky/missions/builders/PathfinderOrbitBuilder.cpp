#include "sky/missions/builders/PathfinderOrbitBuilder.h"

#include "astronomy/motion/LandingBodyMath.h"
#include "astronomy/motion/TwoPointSplineBodyMath.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

using namespace Astronomy;
using MathLib::Vector3D;

OrbitBuilder::Orbits PathfinderOrbitBuilder::CreateOrbits(SolarObject& object, MissionData& mission,
                                                          SolarObject* parent) {
    constexpr double EntryJD = 2450634.19619213, LandingJD = 2450634.2061921298;
    const Body &sun = ModelOf(*Objects::sun()), &mars = ModelOf(*parent);
    const double startJD = mission.launchJD + 0.055;
    const Orbit launch = CreateDirectLaunch(mission, startJD, 0, mars.get());
    const Orbit ground = CreateStationary(mission, *parent, LandingJD);

    Vector3D position, speed;
    TwoPointSplineBodyMath::SetFinishXS(*sun, *mars, EntryJD, position, speed);
    const Vector3D approach =
        (speed.normalized() * 10 - ground->bodyMath->GetPosition(EntryJD)).normalized();
    const Orbit landing =
        Segment(object.name + " landing", *parent, SolarOrbit::Orbiting,
                std::make_shared<LandingBodyMath>(mars, StationaryLonLatAlt(mission, *parent),
                                                  approach, EntryJD, LandingJD),
                EntryJD, LandingJD);
    return {launch,
            Segment(object.name + " transmars", *Objects::sun(), SolarOrbit::Passing,
                    std::make_shared<TwoPointSplineBodyMath>(sun, launch->bodyMath,
                                                             landing->bodyMath, startJD, EntryJD),
                    startJD, EntryJD),
            landing, ground};
}

}  // namespace Corvane::Sky
