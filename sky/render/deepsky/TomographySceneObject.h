#pragma once

#include <optional>

#include "resources/loader/LodResource.h"
#include "sky/model/database/Rows.h"
#include "sky/render/deepsky/TomographyCamera.h"
#include "sky/render/stars/DeepSpaceImageSceneObject.h"

namespace Corvane::Sky {

/// A nebula that turns from a picture into a cloud with depth while the information panel tells of
/// it. A private camera draws the cloud's slices, the info body shows what it sees.
class TomographySceneObject : public DeepSpaceImageSceneObject {
    ENGINE_CLASS(TomographySceneObject)
public:
    MaterialHandle lodMaterial;
    MeshHandle lodMesh;
    bool lastIsInfoMode = false;
    std::optional<DSONebulaInfo> info;
    Engine::Ref<TomographyCamera> tomographyCamera;
    Engine::Ref<Engine::Node> infoBody;
    Engine::Ref<Engine::MeshRenderer> infoBodyRenderer;
    Engine::Ref<Engine::Material> modelMaterial;  // of the slices, to be copied
    Engine::Ref<Engine::RenderTarget> renderTexture;
    MathLib::QuaternionD tomographyRotation;  // of the cloud, as the viewer sees it
    bool showTomography = false;
    float fade = 0;  // 0: the picture, 1: the cloud

    void OnFrame() override;
    void UpdateColor(const Engine::Color& newColor, float pointAlpha, float bodyAlpha) override;
    /// From the sky's frame into that of somebody who looks at the nebula from where the camera is.
    void Rotate(const MathLib::QuaternionD& rotation) override;
    void UnloadResources() override;
    void OnDestroy() override;

private:
    bool IsCameraOn() const;
    void CheckInfoBody();
    void LoadInfoResources();
    void Take(const std::shared_ptr<LodMeshAndMaterial>& loaded);
    void StartCamera();
    void FillCamera();
    void ShowInfoBody();
    void Release();
    void UpdateTomographyRotation();
};

}  // namespace Corvane::Sky
