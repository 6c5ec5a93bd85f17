/*
 * Measures how large a body stands on the screen and adapts its layers to that. FillRenderInfo
 * must come first: the other two read its verticalScreenSize, where 1 means that one local unit of
 * the surface covers half the screen's height.
 */
#include "sky/render/surfaces/CameraView.h"

#include <cmath>

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "sky/render/helpers/Helper.h"

namespace Corvane::Sky {

void UpdateFakeDistance(BaseSurface& layer, const BaseBody::WillRenderInfo& info,
                        Engine::Material* material) {
    constexpr float Smallest = 0.015f;
    const auto& body = layer.baseBody->bodyObject;
    if (!material || !body || !body->UseFakeDistance())
        return;
    if (info.verticalScreenSize < Smallest) {
        layer.EnableKeyword("FAKE_DISTANCE");
        // A size of 0.005 gives 3. From 0.015 on no enlargement is needed, so the keyword goes
        // off.
        material->SetFloat("_FakeDistance", Smallest / info.verticalScreenSize);
    } else {
        layer.DisableKeyword("FAKE_DISTANCE");
    }
    Helper::SetKeywords(material, layer.keywordsOn, layer.keywordsOff);
}

void UpdateCoarseness(Engine::MeshRenderer& glow, const BaseBody::WillRenderInfo& info) {
    constexpr float Large = 0.1f;
    glow.Coarseness = info.verticalScreenSize > Large ? 3 : 1;
}

void FillRenderInfo(BaseBody::WillRenderInfo& info, const Engine::Camera& camera,
                    const Engine::Node& surface) {
    info.cameraId = camera.InstanceId();
    info.worldCameraPosition = camera.GetNode()->Position();
    // In the surface's own units, so its scale drops out of the distance.
    info.localCameraPosition = surface.InverseTransformPoint(info.worldCameraPosition);
    info.localDistance = info.localCameraPosition.Length();
    info.cameraTan = std::tan(camera.FieldOfView() * 0.5f * Engine::Math::DegToRad);
    // At 60 degrees the tangent is 0.577, so a distance of 10 gives about 0.17.
    info.verticalScreenSize = camera.Orthographic()
                                  ? surface.LossyScale().y / camera.OrthographicSize()
                                  : 1 / info.localDistance / info.cameraTan;
}

}  // namespace Corvane::Sky
