#pragma once

#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// The layer of a body whose spacecraft are listed. It draws nothing, but tells the scene core when
/// it opens and closes.
class MissionsSurface : public BaseSurface {
    ENGINE_CLASS(MissionsSurface)
public:
    using BaseSurface::UpdateTransformation;
    void UpdateTransformation() override {}
    void OnEnableSurface() override;
    void OnDisableSurface() override;
    bool IsReady() const override { return true; }
};

}  // namespace Corvane::Sky
