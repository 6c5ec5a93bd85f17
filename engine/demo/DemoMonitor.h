#pragma once

#include "engine/core/Classes.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Shows on its own mesh what another camera sees.
class DemoMonitor : public Component {
    ENGINE_CLASS(DemoMonitor)

public:
    Ref<Camera> Source;
    int Size = 256;  // Pixels a side

protected:
    void OnCreate() override;
};

}  // namespace Engine
