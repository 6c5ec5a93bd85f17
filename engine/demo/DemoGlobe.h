#pragma once

#include "engine/render/Camera.h"

namespace Engine {

/// A drag that begins on the globe turns it; a pinch brings the camera nearer.
class DemoGlobe : public Component {
    ENGINE_CLASS(DemoGlobe)

public:
    Ref<Camera> Viewer;

protected:
    void OnFrame() override;

private:
    void Turn();
    void Pinch();
    /// The viewer keeps this share of the distance.
    void Approach(float share);

    bool held_ = false;
};

}  // namespace Engine
