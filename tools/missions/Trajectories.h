#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "tools/missions/Plan.h"

namespace Corvane::Missions {

/// Computes the tables of a flight: bytes by file name, such as "Voyager 2.bytes". The registry
/// must hold the bodies of the solar system.
std::map<std::string, std::string> TablesOf(const Plan& plan);

}  // namespace Corvane::Missions
