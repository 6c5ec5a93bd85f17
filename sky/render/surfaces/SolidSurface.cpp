/*
 * Sets up the loading of a globe's mesh and maps and keeps its material up to date.
 * ConfigureLoader gives the loader its paths and callbacks, the loader reports back to
 * LoadingComplete, and UpdateMaterial then writes light, colour, opacity and shadow depth. The
 * writers do nothing while there is no renderer or material, so updates may come before loading
 * has ended. Between OnEnable and OnDisable the surface also listens to the body's sorting of
 * transparent layers, which sets its place in the render queue.
 */
#include "sky/render/surfaces/SolidSurface.h"

#include "engine/scene/HitSphere.h"
#include "engine/scene/Node.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

ENGINE_REGISTER(Corvane::Sky::SolidSurface, "Corvane.Sky.SolidSurface")

namespace Corvane::Sky {

using Engine::Vector3;
using MathLib::Vector3D;

namespace {

/// A globe shows half of its map, so maps as wide as its disc would be blurred: takes the next
/// larger ones.
LodResourceLoaderObject::TextureParams SharperMaps(int level) {
    LodResourceLoaderObject::TextureParams maps;
    for (const char* slot : {"Main", "Bump", "CloudsGlossLight", "Clouds", "Night"}) {
        auto map = std::make_shared<LodMaterialTextureLoadParams>();
        // The loader asks with its own level: at level 2 these slots get 3.
        map->Lod = level + 1;
        maps[slot] = std::move(map);
    }
    return maps;
}

}  // namespace

void SolidSurface::Describe(Engine::ClassBuilder<SolidSurface>& c) {
    c.Field("RenderQueueOffset", &SolidSurface::RenderQueueOffset);
}

// ConfigureLoader uses the result unchecked, so it needs a node whose loader is of this kind.
LodResourceLoaderObject* SolidSurface::lodLoader() const {
    return dynamic_cast<LodResourceLoaderObject*>(loader());
}

Engine::Material* SolidSurface::SharedMaterial() const {
    return meshRenderer ? meshRenderer->SharedMaterial().Get() : nullptr;
}

Engine::Material* SolidSurface::OwnMaterial() const {
    return meshRenderer ? meshRenderer->OwnMaterial().Get() : nullptr;
}

void SolidSurface::ConfigureLoader() {
    LodResourceLoaderObject& resources = *lodLoader();
    // Both callbacks hold a bare pointer to this surface, so the loader must not call them once it
    // is destroyed.
    resources.NeededLOD = [this] { return baseBody->LODNumber(); };
    resources.MaterialLoaded = [this](int lod) { LoadingComplete(lod); };

    SolarObject& object = *solarObject();
    const std::string tag = object.tag();
    const std::string folder = object.IsMoon ? "Moons" : "Planets";
    const bool custom = object.ObjectModelType == ModelType::Custom;
    // For a moon the preset path is replaced, as in "Moons/Io"; for others the tag is appended to
    // it, so a second call would append it again.
    resources.texturesPath = (object.IsMoon ? folder : resources.texturesPath) + "/" + tag;
    resources.meshPath = custom ? folder + "/" + tag : "Planets/Default";
    resources.materialTextureNameParams = SharperMaps;
    // The common sphere needn't wait for the maps; a mesh of the body's own comes with them.
    resources.meshAndMaterialAreNotSynced = !custom;
}

void SolidSurface::FitHitSphere() {
    auto* sphere = GetNode()->Get<Engine::HitSphere>();
    const Engine::Bounds shape = Shape();
    // Before a mesh is there, or with a flat one, the old sphere stays as it is.
    if (!sphere || !(shape.extents.x > 0 && shape.extents.y > 0 && shape.extents.z > 0))
        return;
    sphere->SetEnabled(baseBody->bodyObject->IsInScene());  // else it would hide the Sun's flare
    sphere->Center = shape.center;
    sphere->Radius = 1;
    // A unit sphere stretched by the half sizes: extents of 2, 1 and 2 make an ellipsoid with
    // these half axes.
    sphere->Stretch = shape.extents;
}

void SolidSurface::LoadingComplete(int lod) {
    FitHitSphere();
    if (const auto* material = SharedMaterial()) {
        // The edge of a globe is seen at a low angle, and around its poles maps are narrow.
        for (const char* name : {"_MainTex", "_BumpTex", "_CloudsGlossLightTex"}) {
            // The property is asked for first because shaders differ in the maps they have; a slot
            // may also be empty.
            if (const auto map = material->HasProperty(name) ? material->GetTexture(name) : nullptr)
                map->SetAnisotropy(8);
        }
    }
    BaseLoadingSurface::LoadingComplete(lod);
}

void SolidSurface::UpdateMaterial() {
    BaseLoadingSurface::UpdateMaterial();
    UpdateLightDir(baseBody->bodyObject->LightDirection());
    Engine::Color color = mainColor;
    // With an opacity of 0.5 and an external alpha of 0.4, the colour gets 0.5 and "_Opacity" 0.4.
    color.a *= opacity;
    UpdateColors(color);
    // Apart from the colour: a globe that appears comes out of the dark, one that gives way to an
    // object in the information view turns transparent.
    if (auto* material = OwnMaterial())
        material->SetFloat("_Opacity", ExternalAlphaInUse());
    UpdateShadowIntensity(*solarObject()->baseObject, SkyCoreBase::Viewer()->Position());
}

// For users that take a single alpha: the two factors are multiplied here, so 0.5 and 0.4 give
// 0.2.
Engine::Color SolidSurface::ColorInUse() const {
    Engine::Color color = mainColor;
    color.a *= opacity * ExternalAlphaInUse();
    return color;
}

float SolidSurface::ExternalAlphaInUse() const {
    // Outside the scene the fading of the information view doesn't apply.
    if (!baseBody->bodyObject->IsInScene())
        return 1;
    const InfoState& info = InfoState::Current();
    SolarObject& object = *solarObject();
    // The ground under a spacecraft stays while the spacecraft is shown.
    const bool carries =
        object.HasLandingMission(info.skyObject) || object.HasLandingMission(info.prevSkyObject);
    // The previous object counts too, so the ground doesn't vanish while the view changes from a
    // spacecraft to another object.
    return carries ? 1 : object.ExternalAlpha();
}

void SolidSurface::UpdateShadowIntensity(BaseSolarObject& obj, const Vector3D& observer) {
    UpdateShadowIntensity(CalculateShadow(obj, observer));
}

// Grows linearly with the size on the screen: size 1 gives 0.2, MagicMissionDistance gives 0.5,
// halfway lies 0.35. Clamping holds the result in that range for smaller and larger sizes.
float SolidSurface::CalculateShadow(BaseSolarObject& obj, const Vector3D& observer) {
    constexpr float Least = 0.2f, Range = 0.3f;
    if (!baseBody->bodyObject->IsInScene())
        return _shadow = Least;
    // The place is relative to the navigator's centre, so the observer has to be given in the same
    // frame.
    const Vector3D place = obj.GetPosition(ShownJD(), SkyCoreBase::NavigatorCenter());
    const float size = SkyUtils::PixelSizeByRadius(static_cast<float>(InfoState::InfoScreenGap()),
                                                   SkyCoreBase::Viewer()->UniversalTan(),
                                                   obj.Radius, Vector3D::Distance(observer, place));
    const double fill = (size - 1) / (MagicMissionDistance - 1);
    return _shadow = Engine::Math::Clamp01(static_cast<float>(fill)) * Range + Least;
}

void SolidSurface::OnTransparentSorted(const BaseBody::TransparentOrderInfo& info) {
    if (auto* material = SharedMaterial())
        material->SetRenderQueue(RenderQueueOffset + 10 * info.order + 2000);
}

void SolidSurface::UpdateColors(const Engine::Color& color) {
    if (auto* material = OwnMaterial())
        material->SetColor("_Color", color);
}

// The two parts add up to 1: a shadow of 0.2 is written as 0.2 and 0.8.
void SolidSurface::UpdateShadowIntensity(float shadow) {
    if (auto* material = OwnMaterial())
        material->SetVector("_ShadowIntensity", {shadow, 1 - shadow, 0, 0});
}

void SolidSurface::UpdateLightDir(const Vector3D& light) {
    // The shader gets the light in the node's frame, so this has to be called again whenever the
    // node has turned.
    const Vector3 local = GetNode()->InverseTransformDirection(static_cast<Vector3>(light));
    if (auto* material = OwnMaterial())
        material->SetVector("_LightDir", {local.x, local.y, local.z, 0});
}

void SolidSurface::OnEnable() {
    // A surface enabled before it has a body doesn't subscribe here.
    if (baseBody) {
        sorted_ = baseBody->eventTransparentSort.Add(
            [this](const BaseBody::TransparentOrderInfo& info) { OnTransparentSorted(info); });
    }
}

void SolidSurface::OnDisable() {
    // The callback points to this surface, so it must not outlast its being enabled.
    sorted_.Reset();
}

}  // namespace Corvane::Sky
