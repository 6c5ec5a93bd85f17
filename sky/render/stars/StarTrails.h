#pragma once

#include "engine/render/MeshRenderer.h"

namespace Corvane::Sky {

/// The short arcs that stars draw while time runs fast and the camera follows nothing. Its node is
/// switched off while there are none.
class StarTrails : public Engine::Component {
    ENGINE_CLASS(StarTrails)
public:
    static constexpr float TailFilter = 0.95f;

    float baseWidth = 4;  // pixels
    float transparency = 1;
    float maxTailAngle = 4;  // degrees, like the next one
    Engine::Ref<Engine::MeshRenderer> meshRenderer;

    float TailAngle() const { return tailAngle; }
    /// The angle follows the negative value smoothly: call it in each frame.
    void SetTailAngle(float value);

    void OnStart() override;
    void OnLateFrame() override;
    void OnWillRender(Engine::Camera& camera) override;

private:
    float tailAngle = 0;
};

}  // namespace Corvane::Sky
