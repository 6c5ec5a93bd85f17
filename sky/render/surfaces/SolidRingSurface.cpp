/*
 * Draws a globe with the shadow of rings on it: the keyword is switched on before the base class
 * updates the material, and the shadow's values are written after that.
 */
#include "sky/render/surfaces/SolidRingSurface.h"

ENGINE_REGISTER(Corvane::Sky::SolidRingSurface, "Corvane.Sky.SolidRingSurface")

namespace Corvane::Sky {

void SolidRingSurface::Describe(Engine::ClassBuilder<SolidRingSurface>& c) {
    c.Field("shadowTexture", &SolidRingSurface::shadowTexture)
        .Field("maxRingRadius", &SolidRingSurface::maxRingRadius)
        .Field("minRingRadius", &SolidRingSurface::minRingRadius);
}

void SolidRingSurface::UpdateMaterial() {
    EnableKeyword(RingShadow::Keyword);
    SolidSurface::UpdateMaterial();
    WriteRingShadow(*this);
}

}  // namespace Corvane::Sky
