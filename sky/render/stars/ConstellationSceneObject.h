#pragma once

#include "engine/math/Color.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/numbers/QuaternionD.h"
#include "resources/loader/LodResource.h"
#include "sky/render/bodies/SkySceneObject.h"

namespace Corvane::Sky {

class Constellation;

/// The lines of one constellation, on a sphere round a camera that stands in the origin. They are
/// loaded while somebody wants to see them. Its owner makes it, and calls `UpdateParameters` in
/// each frame.
class ConstellationSceneObject : public SkySceneObject {
    ENGINE_CLASS(ConstellationSceneObject)
public:
    /// How the child "image" stands in the world: the frame of the figure's mesh.
    struct Placement {
        MathLib::Vector3D position;
        MathLib::QuaternionD rotation;
        double scale = 1;
    };
    static Placement ImagePlacement(const Constellation& constellation);

    Constellation* constellation = nullptr;
    Engine::Ref<Engine::Node> image;
    Engine::Ref<Engine::MeshFilter> imageMeshFilter;
    Engine::Ref<Engine::MeshRenderer> imageMeshRenderer;
    float alpha = 0;

    Sky::SkyObject* SkyObject() const override;
    virtual void Create(Constellation& shown);
    /// Asks for the lines or lets go of them. A file that couldn't be found isn't asked for again.
    virtual void SetImageState(bool value);
    const MeshHandle& ImageLodMesh() const { return imageLodMesh; }
    virtual void SetImageLodMesh(const MeshHandle& handle);
    void SetLodMesh(const MeshHandle& handle, float newAlpha);
    virtual void UpdateParameters(bool targetVisible, const Engine::Color& imageColor);

    void OnDisable() override;

private:
    void UpdatePosition();
    void OnLoaded(const MeshHandle& handle);
    float BrightnessInInfoView() const;

    MeshHandle imageLodMesh;
    bool imageLodLoading = false;
    bool imageLodError = false;
};

}  // namespace Corvane::Sky
