#pragma once

#include <string>

#include "engine/render/Mesh.h"
#include "tools/deepsky/Nebula.h"

/// What `Sky/Tomography` shows of a nebula.
namespace Corvane::DeepSky {

/// Squares from −1 to 1 one behind the other, the farthest first.
Engine::Ref<Engine::Mesh> MakeGrid(int squares);

/// Those of all devices; answers the bytes written below content/data/DSOTomography/.
size_t WriteGrids();
size_t WriteSlices(const std::string& name, const Nebula::Sheet& sheet);

}  // namespace Corvane::DeepSky
