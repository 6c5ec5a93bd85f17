#pragma once

#include "foundation/numbers/Cache.h"
#include "sky/render/bodies/BaseBody.h"

namespace Corvane::Sky {

/// A body that is too small to show a surface.
class PointBody : public BaseBody {
    ENGINE_CLASS(PointBody)
public:
    PointBody();

    void UpdateScale() override;

private:
    MathLib::Cache<IBodyProvider*, int, double> _scaleCached;  // the last radius seen
};

}  // namespace Corvane::Sky
