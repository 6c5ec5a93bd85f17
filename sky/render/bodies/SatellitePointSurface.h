#pragma once

#include "sky/render/bodies/SatelliteSurface.h"

namespace Corvane::Sky {

/// A satellite from afar: a dot of constant size on the screen.
class SatellitePointSurface : public SatelliteSurface {
    ENGINE_CLASS(SatellitePointSurface)
public:
    static constexpr float PixelSize = 8;

    void OnStart() override;
    void OnFrame() override;
    void UpdateTransformation() override;
};

}  // namespace Corvane::Sky
