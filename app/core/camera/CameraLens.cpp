/*
 * Builds the main camera's projection from its field of view and a near plane that moves with the
 * height over a surface, and keeps the galaxy camera, if there is one, turned and zoomed alike.
 * UpdateFOV has to follow a change of the field of view, since SetZNear works from the stored
 * Tangent. It also puts the near plane back to its start value.
 */
#include "app/core/camera/CameraLens.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"

ENGINE_REGISTER(Corvane::Kelvara2::CameraLens, "CameraLens")

namespace Corvane::Kelvara2 {

namespace {

constexpr float LeastNear = 1e-6f, GreatestNear = 10;
constexpr double NearShare = 0.1;  // of the way to the nearest surface

}  // namespace

void CameraLens::Describe(Engine::ClassBuilder<CameraLens>& c) {
    c.Field("MainCamera", &CameraLens::MainCamera).Field("GalaCamera", &CameraLens::GalaCamera);
}

void CameraLens::UpdateFOV() {
    Tangent = std::tan(MainCamera->FieldOfView() * float(MathLib::MathEx::Deg2Rad) / 2);
    InverseTangent = 1 / Tangent;
    SetZNear(StartNear);
}

void CameraLens::SetZNear(float zNear) {
    const float aspect = static_cast<float>(MainCamera->PixelWidth()) /
                         static_cast<float>(std::max(MainCamera->PixelHeight(), 1));
    const float height = Tangent * zNear * 2;
    const float far = zNear > 0.01f ? 1e14f : 1e10f;
    UpdateCameraView(*MainCamera, GetInfiniteMatrix(height * aspect, height, zNear), zNear, far);
    zNear_ = zNear;
}

// A height of 5 puts the plane at 0.5, one of 1000 is held at 10, and zero or less gives the least
// value.
void CameraLens::FitToSurface(double distance) {
    SetZNear(std::clamp(static_cast<float>(distance * NearShare), LeastNear, GreatestNear));
}

void CameraLens::SetFieldOfView(float degrees) {
    MainCamera->SetFieldOfView(degrees);
    if (GalaCamera)
        GalaCamera->SetFieldOfView(degrees);
}

void CameraLens::SetCamerasRotation(const Engine::Quaternion& rotation) {
    MainCamera->GetNode()->SetRotation(rotation);
    if (GalaCamera)
        GalaCamera->GetNode()->SetRotation(rotation);
}

// The near distance cancels out of m00 and m11, so moving the plane changes depth alone, which
// runs from -1 at the plane towards 1 at infinity.
Engine::Matrix4x4 CameraLens::GetInfiniteMatrix(float width, float height, float near) {
    Engine::Matrix4x4 m;
    m.m00 = 2 * near / width;
    m.m11 = 2 * near / height;
    m.m22 = -1;
    m.m23 = -2 * near;
    m.m32 = -1;
    return m;
}

void CameraLens::UpdateCameraView(Engine::Camera& camera, const Engine::Matrix4x4& matrix,
                                  float zNear, float zFar) {
    camera.SetProjectionMatrix(matrix);
    camera.SetNear(zNear);
    camera.SetFar(zFar);
}

}  // namespace Corvane::Kelvara2
