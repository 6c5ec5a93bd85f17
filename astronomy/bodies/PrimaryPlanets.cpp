#include "astronomy/bodies/PrimaryPlanets.h"

#include "astronomy/bodies/SharedModels.h"
#include "astronomy/motion/BodyMath.h"
#include "astronomy/orbits/EllipticalOrbit.h"
#include "astronomy/rotation/IAURotationModel.h"
#include "astronomy/rotation/RotationModels.h"
#include "astronomy/theories/LunarElp82Orbit.h"
#include "astronomy/theories/VSOP87Orbits.h"

namespace Corvane::Astronomy::PrimaryPlanets {

using namespace Planets::Theories;
using Planets::Theories::Rotation::IAULunarRotationModel;
using Planets::Theories::Rotation::UniformRotationModel;
using std::make_shared;

Models MakeModels() {
    const auto& ecliptic = BodyMath::EclipticFrame;
    const auto& equator = BodyMath::EquatorFrame;
    Models models;
    models.sun = make_shared<BodyMath>(make_shared<SunOrbit>(),
                                       make_shared<SimpleRotationModel>(0, 90, 25.05f, true),
                                       ecliptic, ecliptic);
    const auto planet = [&](const char* theory, BodyMath::RotationPtr rotation,
                            const BodyMath::FramePtr& bodyFrame) {
        return make_shared<BodyMath>(VSOP87Orbits::CreateVSOP87Orbit(theory), std::move(rotation),
                                     bodyFrame, models.sun);
    };

    models.earth = planet("vsop87-earth", make_shared<EarthRotationModel>(), ecliptic);
    models.moon = make_shared<BodyMath>(make_shared<LunarElp82Orbit>(),
                                        make_shared<IAULunarRotationModel>(), equator, ecliptic);
    models.saturn = planet(
        "vsop87-saturn",
        make_shared<UniformRotationModel>(0.44400925916666667, 358.93f, 2451545, 28.052f, 169.528f),
        ecliptic);
    models.uranus = planet(
        "vsop87-uranus",
        make_shared<UniformRotationModel>(0.7183333333333333, 331.13f, 2451545, 97.722f, 167.647f),
        ecliptic);
    models.mars = planet("vsop87-mars",
                         make_shared<IAUPrecessingRotationModel>(317.68143, -0.1061, 52.8865,
                                                                 -0.0609, 176.63, 350.89198226),
                         equator);
    models.mercury = planet(
        "vsop87-mercury",
        make_shared<IAUPrecessingRotationModel>(281.01, -0.033, 61.45, -0.005, 329.5988, 6.1385108),
        equator);
    // Its pole is the northern one, although it turns backwards about it.
    const auto venusRotation =
        make_shared<IAUPrecessingRotationModel>(272.76, 0, 67.16, 0, 160.2, -1.4813688);
    venusRotation->SetFlipped(false);
    models.venus = planet("vsop87-venus", venusRotation, equator);
    models.jupiter = planet(
        "vsop87-jupiter",
        make_shared<UniformRotationModel>(0.41366470833333335, 334.0f, 2451545, 2.22f, 337.8f),
        ecliptic);
    models.neptune = planet(
        "vsop87-neptune",
        make_shared<UniformRotationModel>(0.67125, 228.66f, 2451545, 28.03f, 49.24f), ecliptic);
    models.pluto = make_shared<BodyMath>(
        make_shared<EllipticalOrbit>(4428386066.315085, 0.2501753599414292, 17.16199718711267,
                                     110.287812906307, 113.3691987692342, 37.59868860482319,
                                     90602.24500390254, 2457218),
        make_shared<SimpleRotationModel>(300, 42.95f, 6.387206f), ecliptic, models.sun);
    return models;
}

namespace {

const Models& Shared() {
    return SharedModels<Models, MakeModels>();
}

}  // namespace

std::shared_ptr<IBodyMath> sun() {
    return Shared().sun;
}
std::shared_ptr<IBodyMath> earth() {
    return Shared().earth;
}
std::shared_ptr<IBodyMath> moon() {
    return Shared().moon;
}
std::shared_ptr<IBodyMath> mercury() {
    return Shared().mercury;
}
std::shared_ptr<IBodyMath> venus() {
    return Shared().venus;
}
std::shared_ptr<IBodyMath> mars() {
    return Shared().mars;
}
std::shared_ptr<IBodyMath> jupiter() {
    return Shared().jupiter;
}
std::shared_ptr<IBodyMath> saturn() {
    return Shared().saturn;
}
std::shared_ptr<IBodyMath> uranus() {
    return Shared().uranus;
}
std::shared_ptr<IBodyMath> neptune() {
    return Shared().neptune;
}
std::shared_ptr<IBodyMath> pluto() {
    return Shared().pluto;
}

}  // namespace Corvane::Astronomy::PrimaryPlanets
