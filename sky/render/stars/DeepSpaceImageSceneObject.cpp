/*
 * Shows a deep-sky object as a picture made of two textures, colour and alpha, that are loaded
 * separately. The base class decides when to load and unload; the body's fade starts only when
 * both textures are there. In each frame the base class does its part first, then this class sets
 * the body's matrix and shares out opacity between point and body.
 */
#include "sky/render/stars/DeepSpaceImageSceneObject.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/render/stars/DeepSpaceFiles.h"

ENGINE_REGISTER(Corvane::Sky::DeepSpaceImageSceneObject, "Corvane.Sky.DeepSpaceImageSceneObject")

namespace Corvane::Sky {

void DeepSpaceImageSceneObject::Describe(Engine::ClassBuilder<DeepSpaceImageSceneObject>& c) {
    c.Field("fadeFovRate", &DeepSpaceImageSceneObject::fadeFovRate)
        .Field("fadeFovMax", &DeepSpaceImageSceneObject::fadeFovMax);
}

void DeepSpaceImageSceneObject::OnFrame() {
    DeepSpaceSceneObject::OnFrame();
    if (!meshRenderer)
        return;
    UpdateMatrixOf(*GetNode());
    UpdateTransform(*meshRenderer);
    // With the defaults, a field of view of 40 degrees takes nothing away, 60 takes (60 - 40) / 40
    // = 0.5, and from 68 on it stays at 0.7. Without the picture there is no paling, so the lone
    // point keeps its strength.
    float wide = 0;
    if (lodTexture)
        wide =
            std::clamp((SkyCoreBase::Viewer()->UniversalFieldOfView() - fadeFovRate) / fadeFovRate,
                       0.f, fadeFovMax);
    const CrossFade fade = Fade();
    // The point gives way by as much as the body gains: point 1 and body 0.25 leave the point
    // 0.75.
    UpdateColor(color, (fade.point - fade.body) * (1 - wide), fade.body * (1 - wide));
}

void DeepSpaceImageSceneObject::LoadResources() {
    // One texture is of no use without the other, so if either file is missing, neither is loaded.
    if (!DeepSpaceFiles::IsThere("DSO/Main/" + dso->name) ||
        !DeepSpaceFiles::IsThere("DSO/Alpha/" + dso->name))
        return;
    Load("Main", &DeepSpaceImageSceneObject::lodTexture);
    Load("Alpha", &DeepSpaceImageSceneObject::lodAlphaTexture);
}

// The slot is a pointer to a member, so it is resolved only after self has been checked, when the
// result arrives. An empty handle is dropped and the body stays transparent.
void DeepSpaceImageSceneObject::Load(const char* kind,
                                     TextureHandle DeepSpaceImageSceneObject::*slot) {
    const auto loaded = [self = Engine::Ref(this), slot](const TextureHandle& handle) {
        if (handle && self)
            self->OnLoaded(handle, self.Get()->*slot);
    };
    const auto file = std::make_shared<LodTextureLoadParams>();
    file->CustomFullName = DeepSpaceFiles::Path(std::string("DSO/") + kind + "/" + dso->name);
    // Not in the queue, where worlds would wait behind it.
    const TextureWork work = LodResourceLoader::MainLoader().LoadTextureAsync(
        "", {}, loaded, DeepSpaceFiles::Source(), file);
    if (work->IsCompleted())
        loaded(work->LoadedResource());
}

void DeepSpaceImageSceneObject::OnLoaded(const TextureHandle& handle, TextureHandle& slot) {
    // A filled slot means that this result has been taken already, be it through the callback or
    // the direct call in Load.
    if (slot || !point || !meshRenderer)
        return;
    slot = handle;
    // The first texture only waits in its slot; whichever comes second sets both and starts the
    // fade.
    if (!lodTexture || !lodAlphaTexture)
        return;
    const auto material = meshRenderer->OwnMaterial();
    material->SetMainTexture(lodTexture->Asset());
    material->SetTexture("_AlphaTex", lodAlphaTexture->Asset());
    ResourcesLoaded();
}

void DeepSpaceImageSceneObject::UnloadResources() {
    // The material lets go of the textures before their handles are released.
    if (meshRenderer) {
        meshRenderer->OwnMaterial()->SetMainTexture(nullptr);
        meshRenderer->OwnMaterial()->SetTexture("_AlphaTex", nullptr);
    }
    lodTexture = lodAlphaTexture = nullptr;
}

}  // namespace Corvane::Sky
