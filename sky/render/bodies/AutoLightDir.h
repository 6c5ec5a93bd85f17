#pragma once

#include "engine/core/Classes.h"
#include "engine/render/Light.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

/// Turns the light on its node away from the Sun.
class AutoLightDir : public Engine::Component {
    ENGINE_CLASS(AutoLightDir)
public:
    /// The newest one; null without any.
    static AutoLightDir* instance();

    int refValue = 0;
    Engine::Ref<Engine::Light> light;

    /// The light shines while somebody needs it.
    void AddRef();
    void RemoveRef();

    void OnCreate() override;
    void OnLateFrame() override;
};

}  // namespace Corvane::Sky
