/*
 * Reports to the scene core when this layer is enabled and when it is disabled, passing itself
 * both times.
 */
#include "sky/render/surfaces/MissionsSurface.h"

#include "sky/model/SkyCoreBase.h"

ENGINE_REGISTER(Corvane::Sky::MissionsSurface, "Corvane.Sky.MissionsSurface")

namespace Corvane::Sky {

void MissionsSurface::Describe(Engine::ClassBuilder<MissionsSurface>&) {}

void MissionsSurface::OnEnableSurface() {
    SkyCoreBase::SurfaceEnabled(this);
}

void MissionsSurface::OnDisableSurface() {
    SkyCoreBase::SurfaceDisabled(this);
}

}  // namespace Corvane::Sky
