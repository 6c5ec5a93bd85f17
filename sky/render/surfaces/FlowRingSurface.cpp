/*
 * Adds the shadow of rings to the drifting clouds: FlowSurface writes its values first, then
 * WriteRingShadow adds those for the rings.
 */
#include "sky/render/surfaces/FlowRingSurface.h"

ENGINE_REGISTER(Corvane::Sky::FlowRingSurface, "Corvane.Sky.FlowRingSurface")

namespace Corvane::Sky {

void FlowRingSurface::Describe(Engine::ClassBuilder<FlowRingSurface>& c) {
    // These fields are inherited and are registered here under this class.
    c.Field("shadowTexture", &FlowRingSurface::shadowTexture)
        .Field("maxRingRadius", &FlowRingSurface::maxRingRadius)
        .Field("minRingRadius", &FlowRingSurface::minRingRadius);
}

void FlowRingSurface::UpdateMaterial() {
    EnableKeyword(RingShadow::Keyword);
    FlowSurface::UpdateMaterial();
    WriteRingShadow(*this);
}

}  // namespace Corvane::Sky
