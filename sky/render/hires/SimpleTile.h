#pragma once

#include <cstddef>

namespace Corvane::Sky::HiRes {

/// The address of a tile. Level 0 is a whole face, each further one halves its tiles both ways.
struct SimpleTile {
    int x = 0, y = 0;
    int level = 0;
    int objIndex = 0;  // Number of the face

    /// Becomes its parent; a whole face stays.
    void LevelUp() {
        if (level == 0)
            return;
        --level;
        x >>= 1;
        y >>= 1;
    }

    bool operator==(const SimpleTile&) const = default;
};

struct SimpleTileComparer {
    size_t operator()(const SimpleTile& tile) const {
        return size_t(tile.level) * 10000 + tile.x * 100 + tile.y + tile.objIndex * 100000;
    }
};

}  // namespace Corvane::Sky::HiRes
