#include "sky/render/bodies/ColorSettings.h"

#include "engine/runtime/Application.h"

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
    constexpr int Steps = 64;
    auto& lut = lightingLut();
    if (!lut || lut->Width() != 1 || lut->Height() != Steps)
        lut = Engine::Make<Engine::Texture2D>(1, Steps, Engine::TextureFormat::RGBA32, false);
    for (int i = 0; i < Steps; ++i)
        lut->SetPixel(0, i, lightingColor.Evaluate(float(i) / Steps));
    lut->SetWrap(Engine::WrapMode::Clamp);
    lut->Apply();
}

}  // namespace Corvane::Sky
