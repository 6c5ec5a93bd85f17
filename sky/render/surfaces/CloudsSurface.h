#pragma once

#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// A globe with one layer of clouds that drifts to the east.
class CloudsSurface : public SolidSurface {
    ENGINE_CLASS(CloudsSurface)
public:
    Engine::Vector2 CloudsOffset() const { return _cloudsOffset; }
    void SetCloudsOffset(const Engine::Vector2& offset) { _cloudsOffset = offset; }
    /// The faint light of the clouds at night. It keeps a warm share of what is set.
    const Engine::Color& CloudsColor() const { return _cloudsColor; }
    void SetCloudsColor(const Engine::Color& color);

    void UpdateMaterial() override;
    void UpdateColors(const Engine::Color& color) override;

private:
    Engine::Vector2 _cloudsOffset;
    Engine::Color _cloudsColor{0, 0, 0, 0};
};

}  // namespace Corvane::Sky
