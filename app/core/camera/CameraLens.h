#pragma once

#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/math/Matrix4x4.h"
#include "engine/math/Quaternion.h"
#include "engine/render/Camera.h"

namespace Corvane::Kelvara2 {

/// Through what the world is seen: the field of view, and from where on things are drawn. The far
/// plane lies at infinity.
class CameraLens {
    ENGINE_CLASS(CameraLens)

public:
    static constexpr float StartNear = 0.1f;

    Engine::Ref<Engine::Camera> MainCamera;
    /// Shows the galaxy behind everything, turned like the main one; may be missing.
    Engine::Ref<Engine::Camera> GalaCamera;

    /// Tangent of half the vertical field of view.
    float Tangent = 0, InverseTangent = 0;

    void UpdateFOV();
    void SetZNear() { SetZNear(zNear_); }
    void SetZNear(float zNear);
    /// As near as a surface needs that the camera is so far above.
    void FitToSurface(double distance);
    void SetFieldOfView(float degrees);
    void SetCamerasRotation(const Engine::Quaternion& rotation);

    /// `width` and `height` are those of the near plane.
    static Engine::Matrix4x4 GetInfiniteMatrix(float width, float height, float near);
    static void UpdateCameraView(Engine::Camera& camera, const Engine::Matrix4x4& matrix,
                                 float zNear, float zFar);

private:
    float zNear_ = StartNear;
};

}  // namespace Corvane::Kelvara2
