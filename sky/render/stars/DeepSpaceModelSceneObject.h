#pragma once

#include "resources/loader/LodResource.h"
#include "sky/render/stars/DeepSpaceSceneObject.h"

namespace Corvane::Sky {

/// A deep-sky object whose body is a cloud of soft points in space. Subclasses load its mesh, whose
/// radius is 0.25; one that the template brings is shown as it is.
class DeepSpaceModelSceneObject : public DeepSpaceSceneObject {
    ENGINE_CLASS(DeepSpaceModelSceneObject)
public:
    Engine::Ref<Engine::MeshFilter> meshFilter;
    float pointSize = 18;  // points
    float fadeSizeRate = 4;
    float brightnessCorrection = 1;
    MeshHandle lodMesh;

    void OnStart() override;
    void OnFrame() override;
    void LoadResources() override;
    void UnloadResources() override;
};

}  // namespace Corvane::Sky
