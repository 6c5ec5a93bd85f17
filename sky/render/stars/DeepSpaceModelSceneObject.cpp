/*
 * Shows a deep-sky object as a cloud of points that turns with the node and whose points grow as
 * the object gets larger on the screen. It builds on the base class for place, loading times and
 * fading, and adds the mesh and the shader values. LoadMesh fetches the model, OnLoaded puts it on
 * the filter and starts the fade, and UnloadResources takes it off again.
 */
#include "sky/render/stars/DeepSpaceModelSceneObject.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/render/stars/DeepSpaceFiles.h"
#include "sky/render/stars/StarsScript.h"

ENGINE_REGISTER(Corvane::Sky::DeepSpaceModelSceneObject, "Corvane.Sky.DeepSpaceModelSceneObject")

namespace Corvane::Sky {

using Engine::Matrix4x4;
using MathLib::QuaternionD;

void DeepSpaceModelSceneObject::Describe(Engine::ClassBuilder<DeepSpaceModelSceneObject>& c) {
    using D = DeepSpaceModelSceneObject;
    c.Field("meshFilter", &D::meshFilter)
        .Field("pointSize", &D::pointSize)
        .Field("fadeSizeRate", &D::fadeSizeRate);
}

void DeepSpaceModelSceneObject::OnStart() {
    DeepSpaceSceneObject::OnStart();
    // The base class has just set the scale to the tangent of the object's dimension. Doubled, a
    // mesh of radius 0.25 gets half of that as its radius, so the dimension spans the whole width:
    // 2 degrees give 0.0349 * 2 * 0.25 = 0.0175, about 1 degree to each side. It has to happen
    // here, before UpdatePlace remembers the scale.
    GetNode()->SetLocalScale(GetNode()->LocalScale() * 2);
    if (!meshRenderer)
        return;
    const auto material = meshRenderer->OwnMaterial();
    material->SetFloat("_MinScale", StarsScript::MinRadius());
    material->SetMatrix("_Rotation", Matrix4x4::Identity);
}

void DeepSpaceModelSceneObject::OnFrame() {
    DeepSpaceSceneObject::OnFrame();
    if (!meshRenderer)
        return;
    UpdateMatrixOf(*GetNode());
    UpdateTransform(*meshRenderer);
    const CrossFade fade = Fade();
    // The node's rotation as seen from the viewer: the inverse takes the viewer's own rotation
    // out.
    const QuaternionD turn = QuaternionD::Inverse(SkyCoreBase::Viewer()->Rotation()) *
                             QuaternionD(GetNode()->Rotation());
    const auto material = meshRenderer->OwnMaterial();
    // Points grow with the object's excess size. With the defaults, an excess of 1 gives 1 / 4 *
    // 18 = 4.5, and from 4 on it is the full 18, each times the pixel scale. Below 0 the scale is
    // 0.
    material->SetFloat("_Scale", std::clamp(fade.excess / fadeSizeRate, 0.f, 1.f) * pointSize *
                                     Utils::PixelScale());
    material->SetMatrix("_Rotation",
                        Matrix4x4::TRS({}, Engine::Quaternion(turn), Engine::Vector3::One));
    // The correction brightens or dims the body alone; the point still gives way by the
    // uncorrected share.
    UpdateColor(color, fade.point - fade.body, fade.body * brightnessCorrection);
}

void DeepSpaceModelSceneObject::LoadMesh(const std::string& name) {
    const auto loaded = [self = Engine::Ref(this), name](const MeshHandle& handle) {
        // A failed load is reported even if the object is gone by then, which is why the name is
        // captured too.
        if (!handle)
            Engine::Log::Error("DeepSpaceModelSceneObject: no usable model " + name);
        else if (self)
            self->OnLoaded(handle);
    };
    const std::string path = "DSO/Mesh/" + name;
    if (!DeepSpaceFiles::IsThere(path))
        return;
    const auto file = std::make_shared<LodMeshLoadParams>();
    file->CustomFullName = DeepSpaceFiles::Path(path);
    // Not in the queue, where worlds would wait behind it.
    const MeshWork work = LodResourceLoader::MainLoader().LoadMeshAsync(
        "", {}, loaded, DeepSpaceFiles::Source(), file);
    if (work->IsCompleted())
        loaded(work->LoadedResource());
}

void DeepSpaceModelSceneObject::OnLoaded(const MeshHandle& handle) {
    // The same mesh may be reported twice, by the callback and by the direct call in LoadMesh; the
    // second time must not start the fade anew.
    if (lodMesh || !meshFilter)
        return;
    lodMesh = handle;
    meshFilter->SetSharedMesh(lodMesh->Asset());
    ResourcesLoaded();
}

void DeepSpaceModelSceneObject::UnloadResources() {
    // The filter drops the mesh before its handle is released.
    if (lodMesh && meshFilter)
        meshFilter->SetSharedMesh(nullptr);
    lodMesh = nullptr;
}

}  // namespace Corvane::Sky
