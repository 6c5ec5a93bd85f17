#pragma once

#include "sky/render/surfaces/RingShadow.h"
#include "sky/render/surfaces/SolidSurface.h"

namespace Corvane::Sky {

/// A solid globe on which rings throw their shadow.
class SolidRingSurface : public SolidSurface, public RingShadow {
    ENGINE_CLASS(SolidRingSurface)
public:
    void UpdateMaterial() override;
};

}  // namespace Corvane::Sky
