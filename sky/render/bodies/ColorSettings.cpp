/*
 * Bakes the lightingColor gradient into one texture that all instances share: lightingLut hands
 * out a static per-run reference, and RegenerateLightingLut passes it to Ramp::Bake, so the last
 * instance to regenerate decides its content.
 */
#include "sky/render/bodies/ColorSettings.h"

#include "engine/runtime/Application.h"
#include "sky/render/helpers/Ramp.h"

ENGINE_REGISTER(Corvane::Sky::ColorSettings, "Corvane.Sky.ColorSettings")

namespace Corvane::Sky {

void ColorSettings::Describe(Engine::ClassBuilder<ColorSettings>& c) {
    c.Field("lightingColor", &ColorSettings::lightingColor);
}

Engine::Ref<Engine::Texture2D>& ColorSettings::lightingLut() {
    static auto& texture = Engine::Application::PerRun<Engine::Ref<Engine::Texture2D>>();
    return texture;
}

void ColorSettings::RegenerateLightingLut() {
    Ramp::Bake(lightingLut(), lightingColor);
}

}  // namespace Corvane::Sky
