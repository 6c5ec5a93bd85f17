#pragma once

#include "engine/core/Classes.h"
#include "engine/math/Rect.h"
#include "engine/render/Camera.h"

/// Makes the camera of its node draw into `rect`, in pixels, whatever its own rectangle is. Nothing
/// in this program needs it.
class CameraViewPortFix : public Engine::Component {
    ENGINE_CLASS(CameraViewPortFix)

public:
    Engine::Rect rect;

    void OnPreRender(Engine::Camera& camera) override;
};
