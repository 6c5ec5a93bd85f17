#pragma once

#include <memory>

#include "astronomy/motion/IBodyMath.h"

/// The models of the planets' moons, made and shared like those of PrimaryPlanets. Positions are
/// relative to the planet; those of PlutoSystem to the pair's common centre.
namespace Corvane::Astronomy {

namespace MarsMoons {
std::shared_ptr<IBodyMath> phobos();
std::shared_ptr<IBodyMath> deimos();

struct Models {
    std::shared_ptr<IBodyMath> phobos, deimos;
};
/// A set of one's own; so are the others below.
Models MakeModels(std::shared_ptr<IBodyMath> mars);
}  // namespace MarsMoons

namespace JupiterMoons {
std::shared_ptr<IBodyMath> io();
std::shared_ptr<IBodyMath> europa();
std::shared_ptr<IBodyMath> ganymede();
std::shared_ptr<IBodyMath> callisto();

struct Models {
    std::shared_ptr<IBodyMath> callisto, ganymede, europa, io;
};
Models MakeModels(std::shared_ptr<IBodyMath> jupiter);
}  // namespace JupiterMoons

namespace SaturnMoons {
std::shared_ptr<IBodyMath> mimas();
std::shared_ptr<IBodyMath> enceladus();
std::shared_ptr<IBodyMath> tethys();
std::shared_ptr<IBodyMath> dione();
std::shared_ptr<IBodyMath> rhea();
std::shared_ptr<IBodyMath> titan();
std::shared_ptr<IBodyMath> hyperion();
std::shared_ptr<IBodyMath> iapetus();

struct Models {
    std::shared_ptr<IBodyMath> hyperion, iapetus, titan, rhea, dione, tethys, enceladus, mimas;
};
Models MakeModels(std::shared_ptr<IBodyMath> saturn);
}  // namespace SaturnMoons

namespace UranusMoons {
std::shared_ptr<IBodyMath> miranda();
std::shared_ptr<IBodyMath> ariel();
std::shared_ptr<IBodyMath> umbriel();
std::shared_ptr<IBodyMath> titania();
std::shared_ptr<IBodyMath> oberon();

struct Models {
    std::shared_ptr<IBodyMath> oberon, titania, umbriel, ariel, miranda;
};
Models MakeModels(std::shared_ptr<IBodyMath> uranus);
}  // namespace UranusMoons

namespace NeptuneMoons {
std::shared_ptr<IBodyMath> triton();
std::shared_ptr<IBodyMath> larissa();
std::shared_ptr<IBodyMath> proteus();
std::shared_ptr<IBodyMath> nereid();

struct Models {
    std::shared_ptr<IBodyMath> triton, larissa, proteus, nereid;
};
Models MakeModels(std::shared_ptr<IBodyMath> neptune);
}  // namespace NeptuneMoons

namespace PlutoSystem {
std::shared_ptr<IBodyMath> pluto();
std::shared_ptr<IBodyMath> charon();

struct Models {
    std::shared_ptr<IBodyMath> pluto, charon;
};
Models MakeModels();
}  // namespace PlutoSystem

}  // namespace Corvane::Astronomy
