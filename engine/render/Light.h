#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Light from far away that shines along its node's z. The first enabled one reaches the shaders.
class Light : public Component {
    ENGINE_CLASS(Light)

public:
    Engine::Color Color = Engine::Color::White;
    float Intensity = 1;

    /// Null when none shines.
    static Light* First();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace Engine
