/*
 * Turns running time into the phase of the clouds and writes it to the shared material together
 * with their intensity.
 */
#include "sky/render/surfaces/FlowSurface.h"

#include <cmath>

#include "engine/runtime/Time.h"
#include "sky/render/surfaces/FlowPhase.h"

ENGINE_REGISTER(Corvane::Sky::FlowSurface, "Corvane.Sky.FlowSurface")

namespace Corvane::Sky {

Engine::Vector4 FlowPhase(double seconds, float cycle) {
    // In double precision: the program may run for days.
    const float phase = static_cast<float>(std::fmod(seconds / cycle, 0.5));
    // With a cycle of 10, 7 seconds give 0.2, 0.7 and a weight of 0.6. At the wrap the second
    // sample starts again at 0.5, just where the first has arrived, with a weight of 1.
    return {phase, phase + 0.5f, Engine::Math::PingPong((phase + 0.5f) * 2, 1), 0};
}

void FlowSurface::Describe(Engine::ClassBuilder<FlowSurface>& c) {
    c.Field("cloudsSpeed", &FlowSurface::cloudsSpeed)
        .Field("cloudsIntensity", &FlowSurface::cloudsIntensity);
}

void FlowSurface::UpdateMaterial() {
    NewSolidSurface::UpdateMaterial();
    if (auto* material = SharedMaterial()) {
        material->SetVector("_AnimPhase", FlowPhase(Engine::Time::Now(), cloudsSpeed));
        material->SetFloat("_CloudsIntensity", cloudsIntensity);
    }
}

}  // namespace Corvane::Sky
