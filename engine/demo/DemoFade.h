#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Lays a colour over the picture of the camera on its node, and takes it away again.
class DemoFade : public Component {
    ENGINE_CLASS(DemoFade)

public:
    Engine::Color Color = Engine::Color::Black;
    float Seconds = 2;
    bool Once = false;  // Starts with the colour, and doesn't lay it there again.

protected:
    void OnCreate() override;
    void OnPostRender(Camera& camera) override;

private:
    Ref<Material> material_;
};

}  // namespace Engine
