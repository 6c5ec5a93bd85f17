#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {

class ProEmmiter;

/// One prominence. Its light comes and goes in the shader, by the times in its mesh.
class ProItem : public Engine::Component {
    ENGINE_CLASS(ProItem)
public:
    Engine::Ref<ProEmmiter> em;
    int index = 0;  // among the manager's items
    // Seconds
    float currentLifeTime = 0;
    float lifeTime = 0;
    float currentDelayTime = 0;
    float duration = 0;

    void Spawn() {}
};

}  // namespace Corvane::Sky
