#pragma once

#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"

namespace Corvane::Tessarin {

/// One unit is one pixel for the orthographic camera on this node.
class HudCameraScript : public Engine::Component {
    ENGINE_CLASS(HudCameraScript)
public:
    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Ref<Engine::Camera> hudCamera_;
};

}  // namespace Corvane::Tessarin
