#pragma once

#include "engine/core/Event.h"
#include "resources/loader/LodResourceLoaderObject.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseLoadingSurface.h"

namespace Corvane::Sky {

/// The boiling globe of a star. Its maps hold intensities; three colours make any type of star of
/// them.
class NewStarSurface : public BaseLoadingSurface {
    ENGINE_CLASS(NewStarSurface)
public:
    int RenderQueueOffset = 0;
    float Power = 3;
    float Density = 10;
    float AnimationSpeed = 10;  // seconds for one cycle
    // Above 1 where a channel shall burn out. Call `UpdateColors` afterwards.
    Engine::Vector3 detailColor, detail2Color, activityColor;
    BaseBody::WillRenderInfo info;

    LodResourceLoaderObject* lodLoader() const;
    void UpdateColors();

    void UpdateMaterial() override;
    void ConfigureLoader() override;
    void LoadingComplete(int lod) override;
    void OnWillRender(Engine::Camera& camera) override;
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& seen);
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& order);

    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Material* SharedMaterial() const;

    Engine::Subscription willRender_, sorted_;
};

}  // namespace Corvane::Sky
