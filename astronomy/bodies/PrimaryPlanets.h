#pragma once

#include <memory>

#include "astronomy/motion/IBodyMath.h"

/// The models of the Sun, the planets and the Moon: which theory, which rotation, which frames.
/// They are made together at the first use and shared by the scene, the moons and the missions
/// until the layer ends.
namespace Corvane::Astronomy::PrimaryPlanets {

std::shared_ptr<IBodyMath> sun();
std::shared_ptr<IBodyMath> earth();
std::shared_ptr<IBodyMath> moon();
std::shared_ptr<IBodyMath> mercury();
std::shared_ptr<IBodyMath> venus();
std::shared_ptr<IBodyMath> mars();
std::shared_ptr<IBodyMath> jupiter();
std::shared_ptr<IBodyMath> saturn();
std::shared_ptr<IBodyMath> uranus();
std::shared_ptr<IBodyMath> neptune();
std::shared_ptr<IBodyMath> pluto();

struct Models {
    std::shared_ptr<IBodyMath> sun, earth, moon, saturn, uranus, mars, mercury, venus, jupiter,
        neptune, pluto;
};
/// A set of one's own: a model remembers the last date, which others may have asked for.
Models MakeModels();

}  // namespace Corvane::Astronomy::PrimaryPlanets
