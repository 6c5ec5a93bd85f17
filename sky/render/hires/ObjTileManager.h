#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sky/render/hires/ObjTile.h"

namespace Corvane::Sky::HiRes {

/// The tiles of one layer. Those that aren't needed wait with their materials for the next use.
class ObjTileManager {
public:
    std::string name;  // Of the layer

    ObjTile& Activate();
    void Deactivate(ObjTile& tile);
    const std::vector<std::unique_ptr<ObjTile>>& Active() const { return active_; }

private:
    std::vector<std::unique_ptr<ObjTile>> active_, inactive_;
};

}  // namespace Corvane::Sky::HiRes
