#pragma once

#include "sky/render/surfaces/NewSolidSurface.h"

namespace Corvane::Sky {

/// The Moon, on which the Earth's shadow falls.
class MoonSurface : public NewSolidSurface {
    ENGINE_CLASS(MoonSurface)
public:
    void Init(BaseBody* body) override;
    void UpdateMaterial() override;
};

}  // namespace Corvane::Sky
