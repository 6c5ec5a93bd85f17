#pragma once

#include "engine/core/Event.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// A flat dot of constant size on the screen: a body that is too far away for a surface.
class SpriteSurface : public BaseSurface {
    ENGINE_CLASS(SpriteSurface)
public:
    /// Set while a picture of another size than the screen is taken.
    static bool& noPixelScale();

    void OnFrame() override;
    void UpdateMaterial() override;
    bool IsReady() const override { return true; }
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info);

    void OnWillRender(Engine::Camera& camera) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Subscription sorted_;
};

}  // namespace Corvane::Sky
