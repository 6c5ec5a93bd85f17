#pragma once

#include "resources/loader/LodResource.h"
#include "sky/render/stars/DeepSpaceSceneObject.h"

namespace Corvane::Sky {

/// A deep-sky object whose body is a cloud of soft points in space. Subclasses load its mesh, whose
/// radius is 0.25.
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
    void UnloadResources() override;

protected:
    /// Of the packaged models, by name.
    void LoadMesh(const std::string& name);

private:
    void OnLoaded(const MeshHandle& handle);
};

}  // namespace Corvane::Sky
