#include "ui/toolkit/widgets/FadeClippingPanel.h"

#include "engine/render/RenderTarget.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Material;
using Engine::Ref;

ENGINE_REGISTER(FadeClippingPanel, "Corvane.Interface.FadeClippingPanel")

void FadeClippingPanel::Describe(Engine::ClassBuilder<FadeClippingPanel>& c) {
    c.Field("fadeShader", &FadeClippingPanel::fadeShader)
        .Field("topFade", &FadeClippingPanel::topFade)
        .Field("bottomFade", &FadeClippingPanel::bottomFade)
        .Field("leftFade", &FadeClippingPanel::leftFade)
        .Field("rightFade", &FadeClippingPanel::rightFade);
}

void FadeClippingPanel::OnCreate() {
    ClippingPanel::OnCreate();
    ClippingCamera()->SetClear(Engine::ClearMode::Color);
    ClippingCamera()->SetBackground(Engine::Color::Clear);
}

Ref<Material> FadeClippingPanel::material() {
    if (!material_ && fadeShader) {
        material_ = Engine::Make<Material>(fadeShader.Get());
        hasVertical_ = material_->HasProperty("_FadeTop") && material_->HasProperty("_FadeBottom");
        hasHorizontal_ =
            material_->HasProperty("_FadeLeft") && material_->HasProperty("_FadeRight");
    }
    return material_;
}

void FadeClippingPanel::OnRenderImage(Engine::RenderTarget* source,
                                      Engine::RenderTarget* destination) {
    const Ref<Material> fade = material();
    if (!fade) {
        // The picture still has to lie over what is there already.
        if (!plainMaterial_)
            plainMaterial_ = Engine::Make<Material>(Engine::Shader::Find("Interface/Fade"));
        Engine::RenderTarget::Blit(source, destination, *plainMaterial_);
        return;
    }
    const auto width = static_cast<float>(source->Width());
    const auto height = static_cast<float>(source->Height());
    if (hasVertical_) {
        fade->SetFloat("_FadeTop", topFade * PixelScale() / height);
        fade->SetFloat("_FadeBottom", bottomFade * PixelScale() / height);
    }
    if (hasHorizontal_) {
        fade->SetFloat("_FadeLeft", leftFade * PixelScale() / width);
        fade->SetFloat("_FadeRight", rightFade * PixelScale() / width);
    }
    Engine::RenderTarget::Blit(source, destination, *fade);
}

}  // namespace Corvane::Interface
