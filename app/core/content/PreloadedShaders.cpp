#include "app/core/content/PreloadedShaders.h"

#include "engine/core/Log.h"
#include "engine/render/Shader.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::PreloadedShaders, "Corvane.Kelvara2.PreloadedShaders")

void PreloadedShaders::Describe(Engine::ClassBuilder<PreloadedShaders>& c) {
    c.Field("shaders", &PreloadedShaders::shaders_);
}

void PreloadedShaders::WhenReady(std::function<void()> action) {
    for (const std::string& name : shaders_) {
        if (Engine::Shader* shader = Engine::Shader::Find(name))
            shader->WarmUp();
        else
            Engine::Log::Warning("PreloadedShaders: there is no shader " + name);
    }
    action();
}

}  // namespace Corvane::Kelvara2
