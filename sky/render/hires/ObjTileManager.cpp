/*
 * Moves tiles between a list in use and a pool, handing out the one that has waited longest and
 * making a new one only when the pool is empty.
 */
#include "sky/render/hires/ObjTileManager.h"

#include <algorithm>

namespace Corvane::Sky::HiRes {

ObjTile& ObjTileManager::Activate() {
    if (inactive_.empty())
        inactive_.push_back(std::make_unique<ObjTile>());
    active_.push_back(std::move(inactive_.front()));
    inactive_.erase(inactive_.begin());
    return *active_.back();
}

void ObjTileManager::Deactivate(ObjTile& tile) {
    const auto found = std::ranges::find(active_, &tile, &std::unique_ptr<ObjTile>::get);
    if (found == active_.end())
        return;
    // Ownership moves first, as erasing would otherwise destroy the tile.
    inactive_.push_back(std::move(*found));
    active_.erase(found);
}

}  // namespace Corvane::Sky::HiRes
