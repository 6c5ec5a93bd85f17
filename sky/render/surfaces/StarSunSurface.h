#pragma once

#include "engine/core/Event.h"
#include "engine/render/Texture2D.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// The Sun from afar: a star among stars, whose size follows the viewer's distance from the origin
/// of the solar system.
class StarSunSurface : public BaseSurface {
    ENGINE_CLASS(StarSunSurface)
public:
    Engine::Ref<Engine::Material> material;
    float scale = 1;
    Engine::Ref<Engine::Texture2D> firstStarTexture;
    float selectionTime = 0;  // when the shader's clock began
    float scaleFactor = 64;
    float minMagnitude = 0;
    float maxMagnitude = 6;
    float scaleMultiplier = 1.2f;
    bool usePixelSize = false;  // the Sun's true size instead

    // Pixels
    static float SunMinRadius();
    static float SunMaxRadius();
    float RadiusScale(float magnitude, float zoom) const;
    float CalculateScale(float magnitude, float zoom) const;

    void UpdateMesh();
    Engine::Vector3 GetStarPositionForMesh() const;

    void UpdateMaterial() override;
    using BaseSurface::UpdateTransformation;
    void UpdateTransformation() override {}
    bool IsReady() const override { return true; }
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info);

    void OnCreate() override;
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Subscription sorted_;
};

}  // namespace Corvane::Sky
