#pragma once

#include <string>

#include "engine/render/Material.h"
#include "engine/render/RenderTarget.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Changes a finished picture.
class ImageEffect : public Engine::Component {
    ENGINE_CLASS(ImageEffect)
public:
    using Target = Engine::Ref<Engine::RenderTarget>;

    /// Whether there are a graphics card and the shaders.
    virtual bool ResourcesUsable();
    /// Brings the changed source to the target. Both may be the same.
    virtual void Apply(Engine::RenderTarget& /*source*/, Engine::RenderTarget& /*target*/) {}

protected:
    /// Null, with one error line, when there is no such shader.
    static Engine::Ref<Engine::Material> MakeMaterial(const std::string& shader);
    /// Softens it with seven samples in both directions.
    void Soften(const Target& picture, float spacing);

private:
    Engine::Ref<Engine::Material> blur_;
};

}  // namespace Corvane::Kelvara2
