#pragma once

#include "sky/render/surfaces/FadingSurface.h"

namespace Corvane::Sky {

/// The haze and the jets of dust around a comet's nucleus: the Sun boils away its ice.
class ComaSurface : public FadingSurface {
    ENGINE_CLASS(ComaSurface)
public:
    /// How dense it is, 0 to 1, at a distance from the Sun in Earth radii.
    static float Density(double distance);

    void UpdateMaterial() override;
    void UpdateFadeColor(const Engine::Color& color) override;
    bool IsReady() const override { return true; }
    void OnMainSurfaceWillRender(const BaseBody::WillRenderInfo& info) override;
    void OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) override;
};

}  // namespace Corvane::Sky
