/*
 * Adds the Earth's shadow to the solid globe: Init bakes the shadow ramp, which the base class
 * leaves out, and each UpdateMaterial places the shadow anew.
 */
#include "sky/render/surfaces/MoonSurface.h"

#include "sky/model/Objects.h"

ENGINE_REGISTER(Corvane::Sky::MoonSurface, "Corvane.Sky.MoonSurface")

namespace Corvane::Sky {

void MoonSurface::Describe(Engine::ClassBuilder<MoonSurface>&) {}

void MoonSurface::Init(BaseBody* body) {
    NewSolidSurface::Init(body);
    RegenerateShadowLut();
}

void MoonSurface::UpdateMaterial() {
    NewSolidSurface::UpdateMaterial();
    UpdateEclipse(Objects::earth());
}

}  // namespace Corvane::Sky
