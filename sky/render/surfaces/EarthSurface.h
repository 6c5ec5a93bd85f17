#pragma once

#include "sky/render/surfaces/NewSolidSurface.h"

namespace Corvane::Sky {

/// The Earth: clouds that drift, city lights that come up as it fills the screen, the Moon's
/// shadow.
class EarthSurface : public NewSolidSurface {
    ENGINE_CLASS(EarthSurface)
public:
    float cloudsSpeed = 10;  // seconds for one cycle of the clouds

    void Init(BaseBody* body) override;
    void UpdateMaterial() override;
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info);

    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Subscription willRender_;
};

}  // namespace Corvane::Sky
