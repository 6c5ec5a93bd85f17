#pragma once

#include "resources/loader/LodResource.h"
#include "sky/render/stars/DeepSpaceSceneObject.h"

namespace Corvane::Sky {

/// A deep-sky object whose body is a picture with an alpha of its own.
class DeepSpaceImageSceneObject : public DeepSpaceSceneObject {
    ENGINE_CLASS(DeepSpaceImageSceneObject)
public:
    TextureHandle lodTexture, lodAlphaTexture;
    // In wide views the object pales: from this field of view on, in degrees, by so much at most.
    float fadeFovRate = 40, fadeFovMax = 0.7f;

    void OnFrame() override;
    void LoadResources() override;
    void UnloadResources() override;
    /// Its picture stays as it is.
    void Rotate(const MathLib::QuaternionD&) override {}

private:
    void Load(const char* kind, TextureHandle DeepSpaceImageSceneObject::*slot);
    void OnLoaded(const TextureHandle& handle, TextureHandle& slot);
};

}  // namespace Corvane::Sky
