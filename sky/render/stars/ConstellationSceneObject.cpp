/*
 * Places a constellation's figure on a sphere round the origin, loads its mesh on demand and fades
 * it in and out. Create sets the place once; after that UpdateParameters drives everything, moving
 * alpha, working out the brightness and asking SetImageState to load or release the mesh. A
 * finished load comes back through OnLoaded to SetImageLodMesh, which also ends the loading state.
 * The flags for loading and error keep the calls in each frame from starting the same load again.
 */
#include "sky/render/stars/ConstellationSceneObject.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/model/Constellation.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"

ENGINE_REGISTER(Corvane::Sky::ConstellationSceneObject, "Corvane.Sky.ConstellationSceneObject")

namespace Corvane::Sky {

using MathLib::QuaternionD;
using MathLib::Vector3D;
namespace MathEx = MathLib::MathEx;

namespace {

/// Upright towards a direction, then rolled.
QuaternionD Towards(const Vector3D& direction, float rollDegrees) {
    // The right factor acts first: the frame is turned to the direction, then rolled about that
    // same direction, which therefore stays where it is.
    return QuaternionD::AngleAxis(rollDegrees * MathEx::Deg2Rad, direction) *
           QuaternionD::LookRotation(direction, Vector3D::up);
}

}  // namespace

void ConstellationSceneObject::Describe(Engine::ClassBuilder<ConstellationSceneObject>& c) {
    using C = ConstellationSceneObject;
    c.Field("image", &C::image)
        .Field("imageMeshFilter", &C::imageMeshFilter)
        .Field("imageMeshRenderer", &C::imageMeshRenderer);
}

Sky::SkyObject* ConstellationSceneObject::SkyObject() const {
    return constellation;
}

// UpdatePosition reads the constellation, so the pointer has to be set before it is called.
void ConstellationSceneObject::Create(Constellation& shown) {
    constellation = &shown;
    GetNode()->SetName(shown.name);
    UpdatePosition();
}

ConstellationSceneObject::Placement ConstellationSceneObject::ImagePlacement(
    const Constellation& constellation) {
    const Vector3D centre = constellation.imageDirection().normalized();
    return {centre * Constellation::MagicDistance, Towards(centre, constellation.angle),
            constellation.RadiusInScene()};
}

void ConstellationSceneObject::UpdatePosition() {
    const Vector3D direction = constellation->direction.normalized();
    const Vector3D position = direction * Constellation::MagicDistance;
    const QuaternionD rotation = Towards(direction, constellation->angle);
    GetNode()->SetLocalPosition(Engine::Vector3(position));
    GetNode()->SetLocalRotation(Engine::Quaternion(rotation));
    if (!image)
        return;
    const Placement placement = ImagePlacement(*constellation);
    // The image is placed in the world but set relative to this node, so the node's position and
    // rotation have to be taken out again. The conjugate undoes the rotation only because it is of
    // unit length.
    const QuaternionD back = QuaternionD::Conjugate(rotation);
    image->SetLocalPosition(Engine::Vector3(back * (placement.position - position)));
    image->SetLocalRotation(Engine::Quaternion(back * placement.rotation));
    image->SetLocalScale(Engine::Vector3::One * float(placement.scale));
}

void ConstellationSceneObject::UpdateParameters(bool targetVisible,
                                                const Engine::Color& imageColor) {
    // Alpha waits at 0 until the mesh is there, so that the fade can be seen from its start. After
    // that the step is at least 0.05: at 60 frames per second it wins over the frame time of
    // 0.017, and below 20 frames per second the frame time takes over.
    if (targetVisible && !imageLodMesh)
        alpha = 0;
    else
        MathEx::go_to(alpha, targetVisible ? 1.f : 0.f, std::max(0.05f, Engine::Time::Delta()));
    constellation->brightness = BrightnessInInfoView() * alpha;
    // The mesh is kept while the figure is still fading out, and released when its brightness
    // reaches 0.
    SetImageState(targetVisible || constellation->brightness > 0);
    if (!image || !image->ActiveSelf())
        return;
    Engine::Color color = imageColor;
    color.a *= constellation->brightness;
    imageMeshRenderer->OwnMaterial()->SetColor("_Color", color);
}

// As infoFade falls to 0, the selected constellation goes to full brightness and the others vanish
// quickly. With brightness 0.4 and fade 0.25 the selected one gets 0.4 * 0.25 + 0.75 = 0.85, the
// others 0.4 * 0.0039, about 0.0016.
float ConstellationSceneObject::BrightnessInInfoView() const {
    const auto brightness = static_cast<float>(
        constellation->ScaleBrightness(SkyCoreBase::Viewer()->UniversalFieldOfView()));
    const InfoState& info = InfoState::Current();
    const float fade = info.infoFade;
    if (fade < 1 && info.skyObject == constellation)
        return brightness * fade + 1 - fade;
    return brightness * std::pow(fade, 4.f);
}

void ConstellationSceneObject::SetImageState(bool value) {
    if (!value) {
        SetImageLodMesh(nullptr);
        return;
    }
    if (imageLodMesh || imageLodLoading || imageLodError)
        return;
    imageLodLoading = true;
    // The object may be gone when the load ends, hence the check of self.
    const auto loaded = [self = Engine::Ref(this)](const MeshHandle& handle) {
        if (self)
            self->OnLoaded(handle);
    };
    // Not in the queue: worlds to which people fly would wait behind dozens of small files.
    const MeshWork work = LodResourceLoader::MainLoader().LoadMeshAsync(
        "Constellations/" + constellation->model, {}, loaded,
        ResourceSourceType::StreamingAssetsAssetBundle);
    // A finished load is taken at once. Should the callback run a second time, it finds
    // imageLodLoading cleared and does nothing.
    if (work->IsCompleted())
        loaded(work->LoadedResource());
}

void ConstellationSceneObject::OnLoaded(const MeshHandle& handle) {
    // SetImageState(false) clears the flag through SetImageLodMesh, so a late result doesn't bring
    // back a figure that was let go.
    if (!imageLodLoading)  // Nobody wants it any more.
        return;
    if (handle) {
        SetImageLodMesh(handle);
        return;
    }
    imageLodLoading = false;
    imageLodError = true;
    // The loader has told what is wrong with a file that is there.
    const std::string file =
        Utils::GetAssetBundlesPath("Constellations/Mesh/" + constellation->model);
    if (!Utils::IsFileExists(file))
        Engine::Log::Error("ConstellationSceneObject.OnLoaded: there is no file " + file);
}

void ConstellationSceneObject::SetImageLodMesh(const MeshHandle& handle) {
    // This has to come before the comparison: when a load is given up, both the old and the new
    // mesh are null, and the early return would leave the flag set.
    imageLodLoading = false;
    if (handle == imageLodMesh)
        return;
    imageLodMesh = handle;
    if (!image)
        return;
    imageMeshFilter->SetSharedMesh(handle ? handle->Asset() : nullptr);
    // Starts out invisible, so the new mesh can't flash up in the colour of the last one before
    // UpdateParameters sets its own.
    imageMeshRenderer->OwnMaterial()->SetColor("_Color", {0, 0, 0, 0});
    image->SetActive(handle != nullptr);
}

// Takes a mesh that is already loaded, together with its alpha, so that the figure goes on from
// there without a load or a fade from 0.
void ConstellationSceneObject::SetLodMesh(const MeshHandle& handle, float newAlpha) {
    SetImageLodMesh(handle);
    alpha = newAlpha;
}

void ConstellationSceneObject::OnDisable() {
    // When the object is enabled again, its figure fades in from nothing.
    alpha = 0;
    if (constellation)
        constellation->brightness = 0;
}

}  // namespace Corvane::Sky
