#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Paints a colour over all that its camera has drawn.
class CameraFadeScript : public Engine::Component {
    ENGINE_CLASS(CameraFadeScript)
public:
    /// Transparent black paints nothing.
    Engine::Color color = Engine::Color::Clear;

    void OnCreate() override;
    void OnPostRender(Engine::Camera& camera) override;

private:
    Engine::Ref<Engine::Material> material_;
    Engine::Color lastColor_ = Engine::Color::Clear;  // that of the material
};

}  // namespace Corvane::Kelvara2
