/*
 * Bakes a colour function or a gradient into a narrow texture. A texture that already fits is
 * written again in place, so its holders keep the same object.
 */
#include "sky/render/helpers/Ramp.h"

#include "sky/render/helpers/Helper.h"

namespace Corvane::Sky::Ramp {

void Bake(Engine::Ref<Engine::Texture2D>& ramp, const std::function<Engine::Color(float)>& colour) {
    if (!ramp || ramp->Width() != 1 || ramp->Height() != Steps)
        ramp = Helper::CreateTempTexture2D(1, Steps, Engine::TextureFormat::RGBA32, false, false);
    // The last row is taken at 63 / 64, never at 1.
    for (int i = 0; i < Steps; ++i)
        ramp->SetPixel(0, i, colour(static_cast<float>(i) / Steps));
    ramp->SetWrap(Engine::WrapMode::Clamp);
    ramp->Apply();
}

void Bake(Engine::Ref<Engine::Texture2D>& ramp, const Engine::Gradient& gradient) {
    Bake(ramp, [&](float t) { return gradient.Evaluate(t); });
}

}  // namespace Corvane::Sky::Ramp
