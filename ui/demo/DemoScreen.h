#pragma once

#include "engine/render/Camera.h"
#include "ui/toolkit/controls/Control.h"
#include "ui/toolkit/controls/PanelManager.h"

namespace Corvane::Interface {

/// The root of the interface: fits the cameras to the window, hands out fingers and keys, and lays
/// out the whole tree, once a frame and in this order.
class DemoScreen : public Control {
    ENGINE_CLASS(DemoScreen)

public:
    void OnCreate() override;
    void OnFrame() override;

private:
    std::vector<Engine::Ref<Engine::Camera>> cameras_;  // One world unit becomes a pixel.
    Engine::Ref<PanelManager> panels_;
};

}  // namespace Corvane::Interface
