#pragma once

#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

/// A frame: edges and corners keep their width, the rest is stretched. A control smaller than its
/// borders shows them overlapping.
class Sprite9 : public SpriteBase {
    ENGINE_CLASS(Sprite9)

public:
    /// Points, and units of `uv_size` in the picture.
    float BorderLeft = 0;
    float BorderRight = 0;
    float BorderTop = 0;
    float BorderBottom = 0;

    void UpdateMesh() override;
};

}  // namespace Corvane::Interface
