#pragma once

#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// The rings of a planet, with its shadow on them. They fade in and out, but report each change at
/// once.
class RingSurface : public SolidSurface {
    ENGINE_CLASS(RingSurface)
public:
    MathLib::AnimatedFloat anim;  // share of the opacity
    float animationTime = 0.35f;  // seconds

    void Init(BaseBody* body) override;
    void Show() override;
    void Hide() override;
    void UpdateMaterial() override;
    void ConfigureLoader() override;

private:
    /// Turns the ring's shadow side away from the light and makes it as long as it falls.
    void PlaceShadow(Engine::Material& material);
};

}  // namespace Corvane::Sky
