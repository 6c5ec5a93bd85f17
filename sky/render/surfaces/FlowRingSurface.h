#pragma once

#include "sky/render/surfaces/FlowSurface.h"
#include "sky/render/surfaces/RingShadow.h"

namespace Corvane::Sky {

/// Drifting clouds under rings.
class FlowRingSurface : public FlowSurface, public RingShadow {
    ENGINE_CLASS(FlowRingSurface)
public:
    void UpdateMaterial() override;
};

}  // namespace Corvane::Sky
