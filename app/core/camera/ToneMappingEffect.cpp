/*
 * Draws a picture through the tone mapping material, handing it the current glow each time.
 * ResourcesUsable makes that material and has to succeed before either way of drawing is used.
 */
#include "app/core/camera/ToneMappingEffect.h"

ENGINE_REGISTER(Corvane::Kelvara2::ToneMappingEffect, "ToneMappingEffect")

namespace Corvane::Kelvara2 {

using Engine::RenderTarget;

void ToneMappingEffect::Describe(Engine::ClassBuilder<ToneMappingEffect>&) {}

bool ToneMappingEffect::ResourcesUsable() {
    if (!material_)
        material_ = MakeMaterial("Corvane/ToneMapping");
    return material_ && ImageEffect::ResourcesUsable();
}

void ToneMappingEffect::Apply(RenderTarget& source, RenderTarget& target) {
    // Only one target that is both source and goal needs the detour below: it can't be read and
    // written in the same draw, so the result is made aside and copied back.
    if (&source != &target)
        return ApplyTo(source, &target);
    material_->SetTexture("_GlowTex", glow);
    const Target mapped =
        RenderTarget::Temporary(source.Width(), source.Height(), 0, source.Format());
    RenderTarget::Blit(&source, mapped.Get(), *material_);
    RenderTarget::Blit(mapped.Get(), &target);
    RenderTarget::Release(mapped);
}

void ToneMappingEffect::ApplyTo(RenderTarget& source, RenderTarget* target) {
    material_->SetTexture("_GlowTex", glow);
    RenderTarget::Blit(&source, target, *material_);
}

}  // namespace Corvane::Kelvara2
