#include "app/core/camera/BloomEffect.h"

#include <array>

ENGINE_REGISTER(Corvane::Kelvara2::BloomEffect, "BloomEffect")

namespace Corvane::Kelvara2 {

using Engine::RenderTarget;

namespace {

enum Pass { Bright, Halve, Add };

// Of the light, from the narrowest glow to the widest
constexpr std::array Strengths = {0.05f, 0.08f, 0.1f, 0.12f, 0.12f};

}  // namespace

void BloomEffect::Describe(Engine::ClassBuilder<BloomEffect>&) {}

bool BloomEffect::ResourcesUsable() {
    if (!material_)
        material_ = MakeMaterial("Corvane/Bloom");
    return material_ && ImageEffect::ResourcesUsable();
}

void BloomEffect::Apply(RenderTarget& source, RenderTarget& target) {
    std::array<Target, Strengths.size()> glows;
    RenderTarget* larger = &source;
    for (Target& glow : glows) {
        glow = RenderTarget::Temporary(larger->Width() / 2, larger->Height() / 2, 0,
                                       Engine::RenderFormat::ARGBHalf);
        RenderTarget::Blit(larger, glow.Get(), *material_, larger == &source ? Bright : Halve);
        Soften(glow, 1);
        larger = glow.Get();
    }
    if (&source != &target)
        RenderTarget::Blit(&source, &target);
    // Each is laid over the next larger one, which makes it smoother than all at once.
    for (size_t i = glows.size(); i-- > 0;) {
        material_->SetFloat("_Strength", i > 0 ? Strengths[i] / Strengths[i - 1] : Strengths[0]);
        RenderTarget::Blit(glows[i].Get(), i > 0 ? glows[i - 1].Get() : &target, *material_, Add);
    }
    for (const Target& glow : glows)
        RenderTarget::Release(glow);
}

}  // namespace Corvane::Kelvara2
