#pragma once

#include "ui/toolkit/drawing/Sprite9.h"

namespace Corvane::Interface {

/// A frame whose material may bring a second texture, "_MaskTex", which is stretched by borders of
/// its own. Its coordinates are the mesh's second ones.
class MaskedSprite : public Sprite9 {
    ENGINE_CLASS(MaskedSprite)

public:
    /// As those of the picture.
    float mask_uv_left = 0;
    float mask_uv_top = 0;
    float mask_uv_width = 0;
    float mask_uv_height = 0;
    Engine::Vector2 mask_uv_size;
    float MaskBorderLeft = 0;
    float MaskBorderRight = 0;
    float MaskBorderTop = 0;
    float MaskBorderBottom = 0;

    void UpdateMesh() override;
    Engine::Vector2 ScaledUVMaskSize() const;
    void UpdateMasked();
};

}  // namespace Corvane::Interface
