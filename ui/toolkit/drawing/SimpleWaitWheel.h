#pragma once

#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Interface {

/// Turns while something is being waited for.
class SimpleWaitWheel : public Sprite {
    ENGINE_CLASS(SimpleWaitWheel)

public:
    /// Half turns a second.
    float Speed = 1;

    void OnFrame() override;
};

}  // namespace Corvane::Interface
