#pragma once

#include "engine/core/Event.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// A glowing layer around a body, which fades in and out and then reports to the surface queue. It
/// hears of each camera that is about to draw the body or the layer, and of the body's place in the
/// draw order.
class FadingSurface : public BaseSurface {
    ENGINE_CLASS(FadingSurface)
public:
    MathLib::AnimatedFloat alphaAnim;
    float animationTime = 0.3f;  // seconds

    void Init(BaseBody* body) override;
    void Show() override;
    void Hide() override;
    void OnFrame() override;
    // These layers have no use for the body's matrix.
    using BaseSurface::UpdateTransformation;
    void UpdateTransformation() override {}

    virtual void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) = 0;
    virtual void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) = 0;

    void OnEnable() override;
    void OnWillRender(Engine::Camera& camera) override;
    void OnDisable() override;

protected:
    /// False while nothing moves the fade on: it then ends at once.
    virtual bool CanFade() const { return true; }
    /// One frame's step of the fade; answers where it is, 0 to 1.
    float StepFade();

private:
    void ShowAtOnce();

    Engine::Subscription willRender_, sorted_;
};

}  // namespace Corvane::Sky
