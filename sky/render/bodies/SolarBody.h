#pragma once

#include "sky/render/bodies/BaseBody.h"

namespace Corvane::Sky {

/// A body seen from near: as large and turned as it is.
class SolarBody : public BaseBody {
    ENGINE_CLASS(SolarBody)
public:
    void OnFrame() override;
    void UpdateScale() override;
    void UpdateTransformation() override;
};

}  // namespace Corvane::Sky
