#pragma once

#include <map>
#include <memory>
#include <string>

#include "astronomy/motion/IBodyMath.h"

/// Models of all bodies by name, made anew so that no test sees the caches of another. Pluto's own
/// way around the Sun is "pluto", its way around the common centre with Charon "plutoInPair".
std::map<std::string, std::shared_ptr<Corvane::Astronomy::IBodyMath>> MakeAllBodies();
