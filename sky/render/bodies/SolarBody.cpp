/*
 * Gives a body its surface radius as scale and its provider's rotation, which is set before the
 * base class updates the transformation. Resources are requested in every frame in which the body
 * is visible.
 */
#include "sky/render/bodies/SolarBody.h"

#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::SolarBody, "Corvane.Sky.SolarBody")

namespace Corvane::Sky {

void SolarBody::Describe(Engine::ClassBuilder<SolarBody>&) {}

void SolarBody::OnFrame() {
    BaseBody::OnFrame();
    if (IsVisible())
        LoadResources();
}

void SolarBody::UpdateScale() {
    GetNode()->SetLocalScale(Engine::Vector3::One * float(bodyObject->SurfaceRadius()));
}

void SolarBody::UpdateTransformation() {
    GetNode()->SetLocalRotation(Engine::Quaternion(bodyObject->Rotation()));
    BaseBody::UpdateTransformation();
}

}  // namespace Corvane::Sky
