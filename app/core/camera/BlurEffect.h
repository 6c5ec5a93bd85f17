#pragma once

#include "app/core/camera/ImageEffect.h"

namespace Corvane::Kelvara2 {

/// Makes a picture as soft as frosted glass.
class BlurEffect : public ImageEffect {
    ENGINE_CLASS(BlurEffect)
public:
    /// How often the picture is halved before it is blurred.
    int downsample = 2;

    void Apply(Engine::RenderTarget& source, Engine::RenderTarget& target) override;
};

}  // namespace Corvane::Kelvara2
