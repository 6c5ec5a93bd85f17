#pragma once

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Engine {

/// The size of the window and the time of a frame, at the window's lower edge.
class DemoFrameLine : public Component {
    ENGINE_CLASS(DemoFrameLine)

protected:
    void OnGui() override;

private:
    float time_ = 0;  // Smoothed, in seconds
};

}  // namespace Engine
