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
    const Target glow = MakeGlow(source);
    if (&source != &target)
        RenderTarget::Blit(&source, &target);
    material_->SetFloat("_Strength", 1);
    RenderTarget::Blit(glow.Get(), &target, *material_, Add);
    RenderTarget::Release(glow);
}

BloomEffect::Target BloomEffect::MakeGlow(RenderTarget& source) {
    std::array<Target, Strengths.size()> glows;
    RenderTarget* larger = &source;
    material_->SetFloat("_Strength", Strengths[0]);
    for (Target& glow : glows) {
        glow = RenderTarget::Temporary(larger->Width() / 2, larger->Height() / 2, 0,
                                       Engine::RenderFormat::ARGBHalf);
        RenderTarget::Blit(larger, glow.Get(), *material_, larger == &source ? Bright : Halve);
        // The largest is smooth enough, and would cost more than all others.
        if (larger != &source)
            Soften(glow, 1);
        larger = glow.Get();
    }
    // Each is laid over the next larger one, which makes it smoother than all at once.
    for (size_t i = glows.size() - 1; i > 0; --i) {
        material_->SetFloat("_Strength", Strengths[i] / Strengths[i - 1]);
        RenderTarget::Blit(glows[i].Get(), glows[i - 1].Get(), *material_, Add);
        RenderTarget::Release(glows[i]);
    }
    return glows[0];
}

}  // namespace Corvane::Kelvara2
