#pragma once

#include "sky/render/surfaces/NewSolidSurface.h"

namespace Corvane::Sky {

/// A globe of clouds that drift with the winds.
class FlowSurface : public NewSolidSurface {
    ENGINE_CLASS(FlowSurface)
public:
    float cloudsSpeed = 10;  // seconds for one cycle
    float cloudsIntensity = 1;

    void UpdateMaterial() override;
};

}  // namespace Corvane::Sky
