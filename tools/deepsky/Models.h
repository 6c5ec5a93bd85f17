#pragma once

#include <string>
#include <vector>

#include "tools/deepsky/CloudModel.h"

namespace Corvane::DeepSky {

/// Of all kinds of galaxies and globular clusters in the packaged catalogue: "Galaxy_Sb",
/// "Globular_5".
std::vector<std::string> ModelNames();
CloudModel MakeModel(const std::string& name);
/// As large as the node that shows it expects.
Engine::Ref<Engine::Mesh> ToMesh(const std::string& name, const CloudModel& model);

/// A galaxy of radius 1 with its disc in the plane y = 0. Seen from above, its arms turn clockwise
/// on their way outwards. Throws a FormatError for a type that has no recipe.
CloudModel MakeGalaxy(const std::string& type);
/// A globular cluster of radius 1. Class 1 has the most crowded middle, 12 the loosest.
CloudModel MakeGlobular(int concentrationClass);

}  // namespace Corvane::DeepSky
