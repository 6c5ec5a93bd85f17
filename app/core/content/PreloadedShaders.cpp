/*
 * Looks up the listed shaders by name, compiles them and then runs the action within the same
 * call. A missing shader costs a warning and no graphics context means no compiling, but the
 * action runs in both cases.
 */
#include "app/core/content/PreloadedShaders.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/render/Graphics.h"
#include "engine/render/Shader.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::PreloadedShaders, "Corvane.Kelvara2.PreloadedShaders")

namespace {

void Compile(Engine::Shader& shader) {
    shader.WarmUp();
    // … and as a material without keywords of its own draws now.
    const uint64_t keywords = shader.KeywordMask(std::set<std::string>());
    // The programs themselves aren't needed here; asking for each pass once is the point.
    for (int pass = 0; pass < shader.PassCount(); ++pass)
        shader.Program(keywords, pass);
}

}  // namespace

void PreloadedShaders::Describe(Engine::ClassBuilder<PreloadedShaders>& c) {
    c.Field("shaders", &PreloadedShaders::shaders_);
}

void PreloadedShaders::WhenReady(std::function<void()> action) {
    for (const std::string& name : shaders_) {
        Engine::Shader* shader = Engine::Shader::Find(name);
        if (!shader)
            Engine::Log::Warning("PreloadedShaders: there is no shader " + name);
        else if (Engine::Graphics::HasContext())
            Compile(*shader);
    }
    action();
}

}  // namespace Corvane::Kelvara2
