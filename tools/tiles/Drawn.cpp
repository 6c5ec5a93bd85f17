#include "engine/core/Errors.h"
#include "tools/tiles/Worlds.h"

namespace Corvane::Maps {

std::vector<TileKind> DrawnMaps(const std::string& world) {
    throw Engine::ArgumentError("no such world: " + world);
}

}  // namespace Corvane::Maps
