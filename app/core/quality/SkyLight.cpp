#include "app/core/quality/SkyLight.h"

#include "engine/render/Shader.h"
#include "foundation/device/Device.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::SkyLightColors, "SkyLightColors")
ENGINE_REGISTER(Corvane::Kelvara2::SkyLight, "SkyLight")
ENGINE_REGISTER(Corvane::Kelvara2::AdjustImageLighting, "AdjustImageLighting")

void SkyLightColors::Describe(Engine::ClassBuilder<SkyLightColors>& c) {
    c.Field("up", &SkyLightColors::Up)
        .Field("side", &SkyLightColors::Side)
        .Field("down", &SkyLightColors::Down);
}

void SkyLight::Describe(Engine::ClassBuilder<SkyLight>&) {}

void AdjustImageLighting::Describe(Engine::ClassBuilder<AdjustImageLighting>& c) {
    c.Field("mng", &AdjustImageLighting::mng_)
        .Field("lowSky", &AdjustImageLighting::lowSky_)
        .Field("hiSky", &AdjustImageLighting::hiSky_);
}

void SkyLight::SetGlobalSky(Engine::Ref<SkyLightColors> sky) {
    globalSky_ = std::move(sky);
    if (!globalSky_)
        return;
    Engine::Shader::SetGlobalColor("_SkyLightUp", globalSky_->Up);
    Engine::Shader::SetGlobalColor("_SkyLightSide", globalSky_->Side);
    Engine::Shader::SetGlobalColor("_SkyLightDown", globalSky_->Down);
}

void AdjustImageLighting::OnStart() {
    const Engine::Node* sky =
        Engine::Instantiate(Device::Quality() < 5 ? lowSky_ : hiSky_, GetNode());
    if (mng_ && sky)
        mng_->SetGlobalSky(sky->Get<SkyLightColors>());
}

}  // namespace Corvane::Kelvara2
