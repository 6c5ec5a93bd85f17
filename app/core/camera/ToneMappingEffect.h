#pragma once

#include "app/core/camera/ImageEffect.h"

namespace Corvane::Kelvara2 {

/// Brings colours above 1 to the screen: the brighter they are, the nearer to a warm white. Others
/// stay as they are.
class ToneMappingEffect : public ImageEffect {
    ENGINE_CLASS(ToneMappingEffect)
public:
    /// Added to the picture before; none is legal.
    Target glow;

    bool ResourcesUsable() override;
    void Apply(Engine::RenderTarget& source, Engine::RenderTarget& target) override;
    /// Null is the screen. Both have the same size.
    void ApplyTo(Engine::RenderTarget& source, Engine::RenderTarget* target);

private:
    Engine::Ref<Engine::Material> material_;
};

}  // namespace Corvane::Kelvara2
