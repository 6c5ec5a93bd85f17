#include "app/core/camera/BlurEffect.h"

ENGINE_REGISTER(Corvane::Kelvara2::BlurEffect, "BlurEffect")

namespace Corvane::Kelvara2 {

using Engine::RenderTarget;

void BlurEffect::Describe(Engine::ClassBuilder<BlurEffect>& c) {
    c.Field("downsample", &BlurEffect::downsample);
}

void BlurEffect::Apply(RenderTarget& source, RenderTarget& target) {
    constexpr int Rounds = 2;
    Target small;
    // Step by step, so that each pixel of the small picture has seen all that it stands for.
    for (int i = 1; i <= downsample; ++i) {
        const Target half =
            RenderTarget::Temporary(source.Width() >> i, source.Height() >> i, 0, source.Format());
        RenderTarget::Blit(small ? small.Get() : &source, half.Get());
        RenderTarget::Release(small);
        small = half;
    }
    if (!small)
        return;
    for (int i = 0; i < Rounds; ++i)
        Soften(small, 1.0f + static_cast<float>(i));
    RenderTarget::Blit(small.Get(), &target);
    RenderTarget::Release(small);
}

}  // namespace Corvane::Kelvara2
