/*
 * Gives picture effects what they share: materials made from a shader's name, and a blur in two
 * passes. The blur's material is made by ResourcesUsable, so that has to have returned true before
 * Soften is called.
 */
#include "app/core/camera/ImageEffect.h"

#include "engine/core/Log.h"
#include "engine/render/Graphics.h"

ENGINE_REGISTER(Corvane::Kelvara2::ImageEffect, "ImageEffect")

namespace Corvane::Kelvara2 {

using Engine::RenderTarget;

void ImageEffect::Describe(Engine::ClassBuilder<ImageEffect>&) {}

bool ImageEffect::ResourcesUsable() {
    // After a failure this stays null, and the next call searches again.
    if (!blur_)
        blur_ = MakeMaterial("Corvane/Blur");
    return Engine::Graphics::HasContext() && blur_;
}

Engine::Ref<Engine::Material> ImageEffect::MakeMaterial(const std::string& shader) {
    Engine::Shader* found = Engine::Shader::Find(shader);
    if (!found) {
        Engine::Log::Error("ImageEffect: there is no shader " + shader);
        return nullptr;
    }
    return Engine::Make<Engine::Material>(found);
}

void ImageEffect::Soften(const Target& picture, float spacing) {
    constexpr int Vertical = 3, Horizontal = 4;  // Passes of the shader
    const Target between =
        RenderTarget::Temporary(picture->Width(), picture->Height(), 0, picture->Format());
    blur_->SetVector("_Parameter", {spacing, 0, 0, 0});
    // A pass can't write to the picture it reads, so the first goes to the borrowed target and the
    // second comes back.
    RenderTarget::Blit(picture.Get(), between.Get(), *blur_, Vertical);
    RenderTarget::Blit(between.Get(), picture.Get(), *blur_, Horizontal);
    RenderTarget::Release(between);
}

}  // namespace Corvane::Kelvara2
