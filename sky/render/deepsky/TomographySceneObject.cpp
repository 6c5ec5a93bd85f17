/*
 * Shows a nebula as a turnable volume while the information view is open for it, and as its flat
 * image otherwise. Entering the view starts a load; once Take has stored the result, the next
 * frames start the slice camera, wait for its first picture and then show the info body. From
 * there fade moves between 0 and 1 and UpdateColor shares the opacity between image and volume.
 * After leaving, everything is held until fade is back at 0, and then Release gives it up.
 */
#include "sky/render/deepsky/TomographySceneObject.h"

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "resources/loader/LodResourceLoaderExtensions.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TomographyAvailability.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/stars/DeepSpaceFiles.h"

ENGINE_REGISTER(Corvane::Sky::TomographySceneObject, "Corvane.Sky.TomographySceneObject")

namespace Corvane::Sky {

using Engine::Color;
using Engine::Matrix4x4;
using Engine::Vector3;
using MathLib::QuaternionD;
namespace Availability = TomographyAvailability;

namespace {

constexpr float FadeSpeed = 0.5f;  // a second

/// The information view is open for this object.
bool IsInfoMode(const DeepSpaceObject* object) {
    const InfoState& state = InfoState::Current();
    return state.isInfoMode && state.skyObject == object;
}

}  // namespace

void TomographySceneObject::Describe(Engine::ClassBuilder<TomographySceneObject>& c) {
    using T = TomographySceneObject;
    c.Field("tomographyCamera", &T::tomographyCamera)
        .Field("infoBody", &T::infoBody)
        .Field("infoBodyRenderer", &T::infoBodyRenderer)
        .Field("modelMaterial", &T::modelMaterial);
}

bool TomographySceneObject::IsCameraOn() const {
    return tomographyCamera && tomographyCamera->GetNode()->ActiveSelf();
}

void TomographySceneObject::OnFrame() {
    // At half a unit a second the full change takes two seconds. Leaving or entering the view
    // halfway turns it round from the value reached.
    MathLib::MathEx::go_to(fade, showTomography ? 1.f : 0.f, Engine::Time::Delta() * FadeSpeed);
    if (Availability::SupportTomography())
        CheckInfoBody();
    DeepSpaceImageSceneObject::OnFrame();
    if (!infoBody || !infoBody->ActiveSelf())
        return;
    // Reached just while the info body is shown, which implies a started camera with a material
    // for UpdateTomographyRotation to write to.
    UpdateMatrixOf(*infoBody);
    UpdateTransform(*infoBodyRenderer);
    UpdateTomographyRotation();
}

void TomographySceneObject::UpdateColor(const Color& newColor, float pointAlpha, float bodyAlpha) {
    DeepSpaceImageSceneObject::UpdateColor(newColor, pointAlpha, bodyAlpha);
    // Without a running camera the colours set by the base class stand as they are.
    if (!lodMaterial || !IsCameraOn())
        return;
    tomographyCamera->material->SetColor("_Color", newColor);
    // The two alphas share bodyAlpha: with 0.8 and a fade of 0.25 the volume gets 0.2 and the
    // image 0.6. The image isn't dimmed before the camera has a picture to take its place.
    infoBodyRenderer->OwnMaterial()->SetColor("_Color", newColor.WithAlpha(bodyAlpha * fade));
    if (tomographyCamera->isReady)
        meshRenderer->OwnMaterial()->SetColor("_Color", newColor.WithAlpha(bodyAlpha * (1 - fade)));
}

// Stores the turn relative to the node and the catalogue's base rotation; OnFrame passes it on to
// the material. A rotation equal to the node's own gives the conjugate of the base rotation, the
// same value StartCamera begins with.
void TomographySceneObject::Rotate(const QuaternionD& rotation) {
    if (info)
        tomographyRotation = QuaternionD::Inverse(QuaternionD(GetNode()->Rotation())) * rotation *
                             QuaternionD::Conjugate(QuaternionD(info->BaseRotation()));
}

// The way into the information view and back

void TomographySceneObject::CheckInfoBody() {
    const bool isInfoMode = IsInfoMode(dso);
    // True just in the frame in which the view opens, so one visit starts one load.
    if (isInfoMode != std::exchange(lastIsInfoMode, isInfoMode) && isInfoMode)
        LoadInfoResources();
    if (isInfoMode && lodMaterial) {
        // These steps take separate frames, because the camera has to draw between being started
        // and being shown.
        if (!IsCameraOn())
            StartCamera();
        else if (tomographyCamera->isReady)
            ShowInfoBody();
    } else if (!isInfoMode) {
        // Tested before showTomography is cleared, so a body shown but not yet faded in is
        // released a frame later. The test for exactly 0 relies on go_to ending on its target. It
        // runs every frame outside the view, which Release allows for.
        if (fade == 0 && !showTomography)
            Release();
        showTomography = false;
    }
}

void TomographySceneObject::LoadInfoResources() {
    const auto mesh = std::make_shared<LodMeshLoadParams>();
    mesh->CustomFullName =
        DeepSpaceFiles::Path(std::string("DSOTomography/Mesh/Grid") +
                             (Availability::SupportFullTomographyGrid() ? "Full" : ""));
    const auto slices = std::make_shared<LodMaterialTextureLoadParams>();
    slices->CustomFullName = DeepSpaceFiles::Path("DSOTomography/Main/" + dso->name);
    const auto material = std::make_shared<LodMaterialLoadParams>();
    // The slices go into a new material made from modelMaterial, so that the shared one isn't
    // filled.
    material->MaterialToFill = Engine::Make<Engine::Material>(*modelMaterial);
    material->MaterialTextureNameToParams["Main"] = slices;

    // The load may end after this object is gone, hence the test of the reference.
    const auto loaded = [self = Engine::Ref(this)](const auto& result) {
        if (self)
            self->Take(result);
    };
    const MeshAndMaterialWork work =
        LodResourceLoaderExtensions::EnqueueLoadMeshAndMaterialAsyncWithParams(
            LodResourceLoader::MainLoader(), "TomographyModel", DeepSpaceFiles::Source(), mesh,
            material, loaded);
    // A result that is there already is taken over at once.
    if (work->IsCompleted())
        loaded(work->LoadedResource());
}

void TomographySceneObject::Take(const std::shared_ptr<LodMeshAndMaterial>& loaded) {
    // A load that ends after the view was closed is dropped; the next visit starts its own.
    if (!loaded || !point || !IsInfoMode(dso))
        return;
    if (!loaded->LodMesh || !loaded->LodMaterial || !loaded->LodMaterial->Asset()->MainTexture()) {
        Engine::Log::Error("TomographySceneObject: " + dso->name + " has no usable slices");
        return;
    }
    lodMaterial = loaded->LodMaterial;
    lodMesh = loaded->LodMesh;
    // The view can be reopened before the fade out has ended. The camera is then still running and
    // StartCamera won't be called, so the new material and mesh are handed over here.
    if (IsCameraOn())
        FillCamera();
}

void TomographySceneObject::FillCamera() {
    tomographyCamera->material = lodMaterial->Asset();
    tomographyCamera->mesh = lodMesh->Asset();
    // With the full grid the catalogue's value is halved: 0.8 becomes 0.4.
    tomographyCamera->material->SetFloat(
        "_Fade", info->fade * (Availability::SupportFullTomographyGrid() ? 0.5f : 1));
    UpdateTomographyRotation();
}

void TomographySceneObject::StartCamera() {
    if (!info)
        info = ObjectsDB::GetDSONebulaInfo(dso->id);
    if (!info) {
        // Dropping the material keeps CheckInfoBody from trying again every frame; the next visit
        // loads it anew.
        lodMaterial = nullptr;
        return;
    }
    tomographyRotation = QuaternionD::Conjugate(QuaternionD(info->BaseRotation()));
    const int side = Availability::SupportFullTomographyTexture() ? 256 : 128;
    renderTexture = Engine::RenderTarget::Temporary(side, side, 0, Engine::RenderFormat::ARGBHalf);
    tomographyCamera->renderTexture = renderTexture;
    // The flag may still be set from an earlier visit, and the new texture has no picture yet.
    tomographyCamera->isReady = false;
    tomographyCamera->GetNode()->Get<Engine::Camera>()->SetTarget(renderTexture);
    FillCamera();
    // Switched on last, when target, material and mesh are in place.
    tomographyCamera->GetNode()->SetActive(true);
}

void TomographySceneObject::ShowInfoBody() {
    // Set before the early return, because a body that is still fading out must turn round when
    // the view is reopened.
    showTomography = true;
    if (infoBody->ActiveSelf())
        return;
    const auto material = infoBodyRenderer->OwnMaterial();
    material->SetMainTexture(renderTexture);
    // Starts invisible, so that nothing flashes up before UpdateColor sets the first alpha.
    material->SetColor("_Color", Color::Clear);
    infoBody->SetLocalScale(Vector3::One * info->scale);
    // The catalogue's place is that from the Sun; the node may have moved since.
    infoBody->SetLocalPosition((info->position() - Vector3(dso->direction)) /
                               GetNode()->LocalScale().x);
    infoBody->SetActive(true);
}

// Can be called repeatedly. The loaded material and mesh are dropped even when the camera was not
// started; the rest is needed only if there is a texture.
void TomographySceneObject::Release() {
    lodMaterial = nullptr;
    lodMesh = nullptr;
    if (!renderTexture)
        return;
    infoBody->SetActive(false);
    infoBodyRenderer->OwnMaterial()->SetMainTexture(nullptr);
    tomographyCamera->GetNode()->SetActive(false);
    tomographyCamera->material = nullptr;
    tomographyCamera->mesh = nullptr;
    tomographyCamera->renderTexture = nullptr;
    tomographyCamera->GetNode()->Get<Engine::Camera>()->SetTarget(nullptr);
    // Given back after the body's material, the component and the camera have let go of it, so
    // none of them is left using a texture that may be handed out again.
    Engine::RenderTarget::Release(renderTexture);
    renderTexture = nullptr;
}

void TomographySceneObject::UpdateTomographyRotation() {
    // The material gets the inverse of the stored turn, which at the start is the catalogue's base
    // rotation itself.
    const QuaternionD turn = QuaternionD::Inverse(tomographyRotation);
    tomographyCamera->material->SetMatrix(
        "_Rotation", Matrix4x4::TRS({}, Engine::Quaternion(turn), Vector3::One));
}

void TomographySceneObject::UnloadResources() {
    Release();
    fade = 0;
    // Forgetting the last mode makes a view that is still open count as newly entered, so the
    // slices are loaded again.
    showTomography = lastIsInfoMode = false;
    DeepSpaceImageSceneObject::UnloadResources();
}

void TomographySceneObject::OnDestroy() {
    // The temporary texture has to be given back even if the object goes while the view is open.
    Release();
    DeepSpaceImageSceneObject::OnDestroy();
}

}  // namespace Corvane::Sky
