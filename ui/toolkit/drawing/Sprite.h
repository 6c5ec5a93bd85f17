#pragma once

#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

/// A picture as large as the control.
class Sprite : public SpriteBase {
    ENGINE_CLASS(Sprite)

public:
    void UpdateMesh() override;
};

}  // namespace Corvane::Interface
