#include "sky/render/bodies/ColorSettings.h"

#include "engine/runtime/Application.h"
#include "sky/render/helpers/Ramp.h"

ENGINE_REGISTER(Corvane::Sky::ColorSettings, "Corvane.Sky.ColorSettings")

namespace Corvane::Sky {

void ColorSettings::Describe(Engine::ClassBuilder<ColorSettings>& c) {
    c.Field("lightingColor", &ColorSettings::lightingColor);
}

Engine::Ref<Engine::Texture2D>& ColorSettings::lightingLut() {
    static Engine::Ref<Engine::Texture2D> texture;
    static const bool cleared = (Engine::Application::OnReset([] { texture = nullptr; }), true);
    (void)cleared;
    return texture;
}

void ColorSettings::RegenerateLightingLut() {
    Ramp::Bake(lightingLut(), lightingColor);
}

}  // namespace Corvane::Sky
