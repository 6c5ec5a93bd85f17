/*
 * Shows an object of the solar system by one of two bodies, a point or a surface, and fades
 * between them. Create picks templates for both, and each body that is set up starts switched off.
 * From then on OnFrame moves the node and asks ChangeState for the body that fits; since a fade
 * spans several frames, the same request is repeated until it is complete. Surface resources are
 * loaded on demand and released when the object isn't busy.
 */
#include "sky/render/bodies/SolarSceneObject.h"

#include <string_view>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "sky/model/BodyId.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/model/VisualState.h"
#include "sky/render/bodies/PointBody.h"
#include "sky/render/bodies/SolarBody.h"
#include "sky/render/bodies/SolarBodyProvider.h"

ENGINE_REGISTER(Corvane::Sky::SolarSceneObject, "Corvane.Sky.SolarSceneObject")

namespace Corvane::Sky {

namespace {

bool StartsWithAny(std::string_view name, std::initializer_list<std::string_view> beginnings) {
    for (const std::string_view beginning : beginnings) {
        if (name.starts_with(beginning))
            return true;
    }
    return false;
}

// An empty function counts as a no.
bool Ask(const std::function<bool()>& question) {
    return question && question();
}

}  // namespace

void SolarSceneObject::Describe(Engine::ClassBuilder<SolarSceneObject>& c) {
    c.FrameOrder(-690);
}

Sky::SkyObject* SolarSceneObject::SkyObject() const {
    return solarObject;
}

// --- Making the bodies ---

void SolarSceneObject::Create(SolarObject* object) {
    solarObject = object;
    GetNode()->SetName(object->tag());
    // Such an object gets no bodies; OnFrame then only moves its node.
    if (object->ObjectModelType == ModelType::None)
        return;
    surfaceBody = LoadSurface();
    pointBody = LoadPoint();
    InitSurfaceState();
    if (surfaceBody && SkyCoreBase::Viewer()->IsNeeded(*object))
        surfaceBody->LoadResources();
}

// Hands the new object to the existing bodies. The node's name and the templates chosen for the
// former object stay.
void SolarSceneObject::ResetSolarObject(SolarObject* object) {
    solarObject = object;
    for (const auto& body : {surfaceBody, pointBody}) {
        if (body)
            body->UpdateSolarObject(object);
    }
}

// Names the template to try first, starting from the object's tag. "Earth" becomes "EarthLow"
// without SupportHiEarth, listed comets and asteroids share templates by the beginning of their
// tag, and a tag that no rule touches is itself the name.
std::string SolarSceneObject::SurfaceTemplate(SolarObject& object) {
    std::string name = object.tag();
    const SkyObjectType type = object.type();
    if ((name == "Earth" || name == "Sun") && !Ask(VisualState::Current().SupportHiEarth))
        name += "Low";
    if (StartsWithAny(name, {"67P", "9P"}))
        name = "CometWithTemplate";
    if (StartsWithAny(
            name, {"Eros", "Bennu", "1I_", "Itokawa", "Vesta", "Mathilde", "Ryugu", "2015 TB145"}))
        name = "AsteroidWithTemplate";
    else if (StartsWithAny(name, {"Ceres", "Kleopatra"}))
        name = "Asteroid";
    else if (type == SkyObjectType::Asteroid)
        name = "DefaultAsteroidWithTemplate";
    if (type == SkyObjectType::Dwarf &&
        !StartsWithAny(name, {"Eris", "Makemake", "Haumea", "Sedna"}))
        name = "DefaultDwarfWithTemplate";
    return name;
}

// Used when the first choice gave no body; this one depends on the kind of object alone. A planet
// gets "PlanetBody" if its ObjectModelType is Default, else "PlanetHardBody".
std::string SolarSceneObject::FallbackTemplate(SolarObject& object) {
    switch (object.type()) {
        case SkyObjectType::Satellite:
            return "Mission";
        case SkyObjectType::Asteroid:
            return "Asteroid";
        case SkyObjectType::Dwarf:
            return "Dwarf";
        case SkyObjectType::Comet:
            return "Comet";
        case SkyObjectType::Mission:
            return object.IsStationaryMission() ? "LandingMission" : "Mission";
        default:
            return object.ObjectModelType == ModelType::Default ? "PlanetBody" : "PlanetHardBody";
    }
}

BaseBody* SolarSceneObject::LoadSurface() {
    // An object that can't be selected never has a surface, so later code has to check surfaceBody
    // for null.
    if (!solarObject->IsSelectable)
        return nullptr;
    if (BaseBody* body = CreateBody<SolarBody>(SurfaceTemplate(*solarObject)))
        return body;
    return CreateBody<SolarBody>(FallbackTemplate(*solarObject));
}

BaseBody* SolarSceneObject::LoadPoint() {
    switch (solarObject->type()) {
        case SkyObjectType::Planet:
            return CreateBody<PointBody>(solarObject->id == BodyId::Sun ? "SunPoint" : "Point");
        case SkyObjectType::Satellite:
            return CreateBody<PointBody>("SatellitePoint");
        case SkyObjectType::Comet:
            return CreateBody<PointBody>("CometPoint");
        case SkyObjectType::Mission:
            return CreateBody<PointBody>("MissionPoint");
        default:
            return CreateBody<PointBody>("Point");
    }
}

Engine::Node* SolarSceneObject::InstantiateBody(const std::string& name) {
    return Engine::Instantiate(Engine::Resources::Load<Engine::Template>("Templates/Solar/" + name),
                               GetNode());
}

void SolarSceneObject::SetUpBody(BaseBody& body) {
    // Each body gets a provider of its own, bound to the object held at this moment.
    body.Init(solarObject, std::make_shared<SolarBodyProvider>(*solarObject), transparentSorter());
    body.GetNode()->SetActive(false);
}

// --- Point or surface ---

void SolarSceneObject::InitSurfaceState() {
    // An object that is already large starts with its surface. Satellites are left to OnFrame.
    if (surfaceBody && solarObject->type() != SkyObjectType::Satellite && !solarObject->IsPoint())
        ChangeState(pointBody.Get(), surfaceBody.Get());
}

void SolarSceneObject::OnEnable() {
    // Places the node and picks the body at once when it is switched on. Before Create there is
    // nothing to show.
    if (solarObject)
        OnFrame();
}

void SolarSceneObject::OnFrame() {
    if (!solarObject)
        return;
    GetNode()->SetLocalPosition(Engine::Vector3(solarObject->position));
    if (!pointBody)
        return;
    const bool isPoint = solarObject->IsPoint();
    const bool isVisible = SkyCoreBase::Viewer()->IsVisible(*solarObject);
    pointBody->SetIsVisible(isVisible);
    if (surfaceBody)
        surfaceBody->SetIsVisible(isVisible);

    // Out of view the point takes over even from a large object, unless HasLandingMission holds
    // for the object in the information state.
    if (isPoint || (!isVisible && !solarObject->HasLandingMission(InfoState::Current().skyObject)))
        ChangeState(surfaceBody.Get(), pointBody.Get());
    if (!surfaceBody)
        return;
    // A large object keeps its point until the surface is ready; until then each frame in view
    // asks for the resources again.
    if (isPoint)
        PreloadSurface();
    else if (pointBody->IsVisible() && surfaceBody->IsReady())
        ChangeState(pointBody.Get(), surfaceBody.Get());
    else if (pointBody->IsVisible())
        surfaceBody->LoadResources();
}

/// What people have selected has its surface ready before it grows out of its point.
void SolarSceneObject::PreloadSurface() {
    if (!Ask(VisualState::Current().SupportPreloadSelectedObject))
        return;
    const bool isBusy = SkyCoreBase::IsBusy(solarObject);
    if (!surfaceBody->IsReady()) {
        if (isBusy)
            surfaceBody->LoadResources();
    } else if (!isBusy && !surfaceBody->GetNode()->ActiveInHierarchy()) {
        // Only a surface that is switched off may lose its resources: one still fading out is
        // being drawn.
        surfaceBody->UnloadResources();
    }
}

// One step of the change from one body to the other, repeated by the caller. The first call starts
// the fade and switches the new body on, later calls wait, and the call that finds it fully opaque
// switches the old one off. Either may be null: without a target the old body goes at once,
// without a source the new one appears without a fade.
void SolarSceneObject::ChangeState(BaseBody* from, BaseBody* to) {
    const bool isFromActive = from && from->GetNode()->ActiveSelf();
    const bool isToActive = to && to->GetNode()->ActiveSelf();
    if (!to) {
        if (isFromActive)
            from->GetNode()->SetActive(false);
        return;
    }
    if (!isToActive) {
        if (from) {
            if (isFromActive) {
                from->SetOpacityState(false);
                to->SetOpacity(0);  // it may have been left half faded
            }
            to->SetOpacityState(true);
            // The target was switched off and its placement may be old, so it is renewed before it
            // shows.
            to->UpdateTransformation();
        }
        to->GetNode()->SetActive(true);
    } else if (isFromActive && !to->OpacityState()) {
        // The wish turned round in mid-fade. If a surface at opacity 0.4 has to give way again,
        // the point is still active but fading out, so both directions are swapped and neither
        // opacity jumps.
        from->SetOpacityState(false);
        to->SetOpacityState(true);
    } else if (isFromActive && to->opacity() == 1) {
        // Needs an opacity of exactly 1; until then both bodies stay on.
        from->GetNode()->SetActive(false);
        if (!SkyCoreBase::IsBusy(solarObject))
            from->UnloadResources();
    }
}

}  // namespace Corvane::Sky
