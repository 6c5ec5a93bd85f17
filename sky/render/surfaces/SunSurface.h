#pragma once

#include "engine/render/Texture.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// The plain Sun of slow devices: two textures that drift against each other, and a crown.
class SunSurface : public SolidSurface {
    ENGINE_CLASS(SunSurface)
public:
    /// The crown, a child with a renderer of its own; may be missing.
    Engine::Ref<Engine::Node> glowTransform;
    float Speed = 0.3f;
    MathLib::AnimatedFloat crownVisibility;
    Engine::Ref<Engine::Texture> gradientTexture;
    /// Above 0.001 the crown hides.
    static float& sunIntensity();

    /// Lays a disc before a sphere so that it covers the sphere's outline.
    static void PlaceObjectBeforeCamera(float radius, float shift,
                                        const Engine::Vector3& cameraPosition, float cameraDistance,
                                        const Engine::Vector3& basePosition, Engine::Node& node);

    using SolidSurface::UpdateTransformation;
    void Init(BaseBody* body) override;
    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void UpdateTransformation() override;
    void OnWillRender(Engine::Camera& camera) override;
    void OnEnable() override;

private:
    void FadeCrown();
};

}  // namespace Corvane::Sky
