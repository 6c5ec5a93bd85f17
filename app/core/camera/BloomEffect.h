#pragma once

#include "app/core/camera/ImageEffect.h"

namespace Corvane::Kelvara2 {

/// What is brighter than 1 throws light on its surroundings. Everything else stays as it is.
class BloomEffect : public ImageEffect {
    ENGINE_CLASS(BloomEffect)
public:
    bool ResourcesUsable() override;
    void Apply(Engine::RenderTarget& source, Engine::RenderTarget& target) override;
    /// Only the light that is added to the picture, at half its size. The caller releases it.
    Target MakeGlow(Engine::RenderTarget& source);

private:
    Engine::Ref<Engine::Material> material_;
};

}  // namespace Corvane::Kelvara2
