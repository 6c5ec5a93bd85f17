#pragma once

#include "tools/craft/Solid.h"

namespace Corvane::Craft {

/// A piece of a model that touches nothing of the rest.
struct LoosePiece {
    int triangles = 0;
    Vector3 centre;
};

/// What floats beside the largest piece. Pieces touch when they come closer than `gap`.
std::vector<LoosePiece> FindLoosePieces(const Solid& solid, float gap);

}  // namespace Corvane::Craft
