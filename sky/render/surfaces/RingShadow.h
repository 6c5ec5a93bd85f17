#pragma once

#include "engine/math/Matrix4x4.h"
#include "engine/render/Texture.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// What globes with rings have besides: the shadow of the rings on them.
class RingShadow {
public:
    /// Opacity over the radius, in alpha. None: the strip of the body's own ring.
    Engine::Ref<Engine::Texture> shadowTexture;
    // Earth radii
    float maxRingRadius = 40;
    float minRingRadius = 20;

    /// From the receiver's frame to one in which the shadow of a disc is the unit circle in x and y
    /// and the light comes along z. All zeros with the light in the disc's plane.
    static Engine::Matrix4x4 CalculateCircleShadowMatrix(float occluderRadius,
                                                         const Engine::Vector3& occluderPosition,
                                                         const Engine::Vector3& occluderUp,
                                                         const Engine::Vector3& lightSourcePosition,
                                                         const Engine::Vector3& receiverPosition,
                                                         float uniformScale);

protected:
    static constexpr const char* Keyword = "RINGSHADOW_ON";

    /// After the globe has updated its material with the keyword on.
    void WriteRingShadow(const BaseSurface& globe) const;

private:
    Engine::Ref<Engine::Texture> TextureFor(const BaseBody& body) const;
};

}  // namespace Corvane::Sky
