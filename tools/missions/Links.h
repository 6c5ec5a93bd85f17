#pragma once

#include <vector>

#include "tools/missions/Catalogue.h"
#include "tools/missions/Plan.h"

namespace Corvane::Missions {

/// Fills in which bodies each spacecraft of the catalogue belongs to and when, from the finished
/// flights in the registry and the fly-bys of their plans.
void AddLinks(Catalogue& catalogue, const std::vector<Plan>& plans);

}  // namespace Corvane::Missions
