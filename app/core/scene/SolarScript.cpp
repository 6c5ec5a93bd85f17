/*
 * Makes a scene node for each catalogue body except the Pluto system entry, and for missions and
 * accepted satellites, then shows or hides these nodes every frame as the viewer reports
 * visibility. Init builds the nodes from the catalogue, fills the table of moons and asks for
 * newer elements of small bodies. Later changes come through callbacks: satellite categories add
 * nodes, and updates of small bodies add, reset or remove them. sceneObjects_ links bodies to
 * nodes and answers the lookups, while removed_ holds bodies whose removal waits until nobody
 * looks at them. The remaining queries find parents, moons and linked missions from the shared
 * catalogue.
 */
#include "app/core/scene/SolarScript.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/LinkedMission.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "astronomy/motion/SatelliteBodyMath.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/assets/Template.h"
#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Preferences.h"
#include "sky/model/BodyId.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarConstructor.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/SolarSceneObject.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::SolarScript, "SolarScript")

using Sky::BaseSolarObject;
using Sky::EllipticalObject;
using Sky::MissionSolarObject;
using Sky::Objects;
using Sky::SatelliteSolarObject;
using Sky::SkyObjectType;
using Sky::SolarObject;
using Sky::SolarSceneObject;

namespace {

/// Null when there is none.
SolarObject* FindBody(const EllipticalObject& row) {
    // The id and the type must both match, so an equal id in another type is not taken for the
    // same body.
    const auto& bodies = Objects::Instance().solarObjects;
    const auto found = std::ranges::find_if(bodies, [&](const SolarObject* body) {
        return body->id == row.id && body->type() == row.type;
    });
    return found == bodies.end() ? nullptr : *found;
}

// The cast is unchecked: pass only types whose objects in the map are SolarObjects.
void HideInOrrery(std::initializer_list<SkyObjectType> types) {
    for (const SkyObjectType type : types)
        for (Sky::SkyObject* object : Objects::Instance().map[type])
            static_cast<SolarObject*>(object)->SetHideInOrrery(true);
}

// A body counts as looked at while it is selected, tracked, the start of a camera flight or
// anywhere in the follow stack. RemoveForgotten relies on this to keep a body as long as one of
// these places still refers to it.
bool IsLookedAt(const SolarObject* body) {
    CameraManager& camera = *SkyCore::skyViewer->cameraManager;
    if (body == SkyCore::selection->SelectedObject() ||
        body == SkyCore::skyViewer->TrackedObject() || body == camera.FlyFromObject())
        return true;
    const auto& stack = SkyCore::skyViewer->FollowStack();
    return std::ranges::any_of(stack, [&](const FollowEntry& e) { return e->SkyObj == body; });
}

/// When a spacecraft was at a body; none without a link between them.
std::optional<SelectTime> TimeOfVisit(const Sky::MissionData& record,
                                      const MissionSolarObject& mission,
                                      const SolarObject& object) {
    // A stationary orbit at this very body comes before the record's links, since its dates tell
    // when the craft stood there.
    const Sky::SolarOrbit* landed = mission.StationaryOrbit;
    if (landed && landed->parent == object.baseObject.get())
        return SelectTime::ExactOrNothing(landed->startJD, landed->finishJD);
    const auto link = std::ranges::find(record.tagLinks, object.objString, &Sky::ObjectLink::objID);
    if (link == record.tagLinks.end())
        return {};
    // A link without an end has no middle, so its start and the open end are passed on as they
    // are.
    if (link->endJD == Sky::ObjectLink::NoEnd)
        return SelectTime::ExactOrNothing(link->startJD, link->endJD);
    // A closed link gives the middle of the stay: a start of 2451545 and an end of 2451555 give
    // 2451550.
    return SelectTime::Exact((link->startJD + link->endJD) / 2);
}

}  // namespace

void SolarScript::Describe(Engine::ClassBuilder<SolarScript>& c) {
    c.FrameOrder(-700);
    // No code in this class assigns the template or the groups. A missing group is tolerated by
    // GroupOf, but a template without a SolarSceneObject makes CreateSolarSceneObject throw.
    c.Field("template", &SolarScript::template_)
        .Field("planets", &SolarScript::planets_)
        .Field("moons", &SolarScript::moons_)
        .Field("missions", &SolarScript::missions_)
        .Field("satellites", &SolarScript::satellites_)
        .Field("asteroids", &SolarScript::asteroids_)
        .Field("dwarfs", &SolarScript::dwarfs_)
        .Field("comets", &SolarScript::comets_);
}

const std::string& SolarScript::MainCategoryName() {
    static const std::string name = "KLV2_v8";
    return name;
}

void SolarScript::OnCreate() {
    // The name may be that of a category other than the main one; its satellites are then added as
    // well.
    subscriptions_.push_back(Sky::SatellitesCollection::RefreshNeeded().Add(
        [this](const std::string& name) { RefreshCaterogy(name); }));
}

void SolarScript::Init() {
    // This must come first: RefreshCaterogy returns early while skyViewer_ is null, so
    // PrepareSceneObjects would otherwise make no satellites.
    skyViewer_ = Sky::SkyCoreBase::Viewer();
    PrepareSceneObjects();
    UpdateEllipticals();
    UpdateHideInOrrery();
    subscriptions_.push_back(SceneLinks::Current().InfoModeChanged.Add(
        [this](const std::string& mode, Sky::IInfoObject* object) {
            InfoModeChanged(mode, object);
        }));
}

void SolarScript::OnFrame() {
    // Bodies that were looked at when their removal arrived are tried again each frame, until the
    // person has turned to something else.
    if (!removed_.empty())
        RemoveForgotten();
    // Nodes may come while others wake up.
    for (size_t i = 0, count = sceneObjects_.size(); i < count; ++i) {
        // The count was taken before the loop, so nodes added meanwhile wait for the next frame.
        // The reference is to the component and not to its slot in the vector, so it stays good
        // when the vector grows.
        const SolarSceneObject& shown = *sceneObjects_[i];
        const bool visible = skyViewer_->IsVisible(*shown.solarObject);
        if (shown.GetNode()->ActiveSelf() != visible)
            shown.GetNode()->SetActive(visible);
    }
}

// Nodes

void SolarScript::PrepareSceneObjects() {
    sceneObjects_.clear();
    for (SolarObject* body : Objects::Instance().solarObjects) {
        if (body->id != Sky::BodyId::PlutoSystem)
            CreateSolarSceneObject(*body);
    }
    for (MissionSolarObject* mission : Objects::Instance().missionObjects)
        CreateSolarSceneObject(*mission);
    FillSatelliteObjects();
    FillMoons();
}

SolarSceneObject* SolarScript::CreateSolarSceneObject(SolarObject& object) {
    Engine::Node* node = Engine::Instantiate(template_, GroupOf(object));
    SolarSceneObject* shown = node ? node->Get<SolarSceneObject>() : nullptr;
    if (!shown)
        throw Engine::NullReferenceError("SolarScript: the template has no SolarSceneObject");
    shown->Create(&object);
    if (SkyObjectExtensions::IsSpacecraft(&object))
        node->SetName(node->Name() + "(" + object.name + ")");
    // OnFrame and the lookups read solarObject from every entry, so a component joins the list
    // only after Create has received its body.
    sceneObjects_.push_back(shown);
    return shown;
}

Engine::Node* SolarScript::GroupOf(const SolarObject& object) {
    const auto group = [&]() -> const Engine::Ref<Engine::Node>* {
        switch (object.type()) {
            case SkyObjectType::Planet:
                return object.IsMoon ? &moons_ : &planets_;
            case SkyObjectType::Mission:
                return &missions_;
            case SkyObjectType::Satellite:
                return &satellites_;
            case SkyObjectType::Asteroid:
                return &asteroids_;
            case SkyObjectType::Dwarf:
                return &dwarfs_;
            case SkyObjectType::Comet:
                return &comets_;
            default:
                return nullptr;
        }
    }();
    // A type without a group, or a group that is not set, puts the node directly under this
    // component's own node.
    return group && *group ? group->Get() : GetNode();
}

SolarSceneObject* SolarScript::GetSolarSceneObject(const SolarObject* object) const {
    for (const auto& shown : sceneObjects_)
        if (shown->solarObject == object)
            return shown.Get();
    return nullptr;
}

SolarSceneObject* SolarScript::FindObjectByTag(std::string_view tag) const {
    for (const auto& shown : sceneObjects_)
        if (shown->solarObject->tag() == tag)
            return shown.Get();
    return nullptr;
}

// Does nothing for an object that is not a SolarObject, has no node here or has no surface body.
void SolarScript::InfoModeChanged(const std::string& infoMode, Sky::IInfoObject* infoObject) {
    const auto* body = dynamic_cast<SolarObject*>(infoObject);
    const SolarSceneObject* shown = body ? GetSolarSceneObject(body) : nullptr;
    if (!shown || !shown->surfaceBody)
        return;
    // The other sections of the panel leave the body as `CloseLook` wants it.
    const auto changesBody = [](const std::string& mode) {
        return mode == "InteriorMode" || mode == "MissionsMode";
    };
    // "Interior" becomes "InteriorMode" and is set on the body. If another section follows, the
    // body still has "InteriorMode", so it is reset to an empty mode. A surface mode other than
    // these two is left alone.
    const std::string mode = infoMode + "Mode";
    if (changesBody(mode))
        shown->surfaceBody->SetSurfaceMode(mode);
    else if (changesBody(shown->surfaceBody->SurfaceMode()))
        shown->surfaceBody->SetSurfaceMode("");
}

void SolarScript::UpdateHideInOrrery() {
    HideInOrrery({SkyObjectType::Mission, SkyObjectType::Satellite});
}

// Families

void SolarScript::FillMoons() {
    const auto& bodies = Objects::Instance().solarObjects;
    for (const SolarObject* body : bodies)
        moonsForObject_[body];
    // A body is listed under each catalogue body found among its parents, so it can appear in
    // several lists. The ninth planet is put in no list but keeps an entry of its own.
    for (SolarObject* moon : bodies) {
        if (moon->id == Sky::BodyId::NinthPlanet)
            continue;
        const std::vector<BaseSolarObject*> parents = moon->baseObject->AllParents();
        for (const SolarObject* body : bodies) {
            if (std::ranges::find(parents, body->baseObject.get()) != parents.end())
                moonsForObject_[body].push_back(moon);
        }
    }
}

const std::vector<SolarObject*>& SolarScript::GetMoons(const SolarObject* object) const {
    // The result is a reference, so an unknown object needs an empty list that outlives the call.
    static const std::vector<SolarObject*> none;
    const auto found = moonsForObject_.find(object);
    return found == moonsForObject_.end() ? none : found->second;
}

BaseSolarObject* SolarScript::GetBaseSolarObject(std::string_view name) const {
    const SolarObject* body = Objects::Instance().SolarObjectByTag(name);
    return body ? body->baseObject.get() : nullptr;
}

SolarObject* SolarScript::GetParentSolarObject(SolarObject* object, double jd) const {
    if (!object)
        return nullptr;
    // Satellites are answered before the orbits are asked. For the others the parent depends on
    // the date, so a craft can have different parents at different dates; null also means that the
    // parent has no body in the catalogue.
    if (object->type() == SkyObjectType::Satellite)
        return Objects::earth();
    return GetSolarObjectFromBase(object->baseObject->Parent(jd == -1 ? Sky::ShownJD() : jd));
}

SolarObject* SolarScript::GetSolarObjectFromBase(const BaseSolarObject* base) const {
    if (!base)
        return nullptr;
    const auto known = baseSolarToSolar_.find(base);
    if (known != baseSolarToSolar_.end())
        return known->second;
    for (SolarObject* body : Objects::Instance().solarObjects)
        if (body->baseObject.get() == base)
            return baseSolarToSolar_[base] = body;
    return nullptr;
}

std::vector<SolarObject*> SolarScript::SunAndPlanets() const {
    std::vector<SolarObject*> bodies;
    // A missing body still takes its place as null, so positions are fixed: the Earth is at index
    // 3 here and at index 2 in Planets.
    for (const char* tag : {"Sun", "Mercury", "Venus", "Earth", "Mars", "Jupiter", "Saturn",
                            "Uranus", "Neptune", "Ninth"})
        bodies.push_back(Objects::Instance().SolarObjectByTag(tag));
    return bodies;
}

std::vector<SolarObject*> SolarScript::Planets() const {
    std::vector<SolarObject*> planets = SunAndPlanets();
    planets.erase(planets.begin());
    return planets;
}

std::vector<LinkedMission> SolarScript::GetMissions(SolarObject& object) const {
    std::vector<const Sky::MissionData*> records =
        Sky::MissionDataProvider::Instance().GetMissionsForObject(object);
    std::ranges::stable_sort(records, {}, &Sky::MissionData::id);

    std::vector<LinkedMission> linked;
    for (const Sky::MissionData* record : records) {
        // Satellite records are passed over here; for the Earth, the satellites that have a node
        // are appended below, after the missions sorted by id.
        if (record->type == "Satellite")
            continue;
        MissionSolarObject* mission = Objects::Instance().FindMissionById(record->id);
        if (!mission)
            continue;
        if (const auto time = TimeOfVisit(*record, *mission, object))
            linked.push_back({mission, &object, *time});
    }
    if (object.name == "Earth") {
        for (MissionSolarObject* satellite : missionsForEarth_)
            linked.push_back({satellite, &object, TimeInOrbit(*satellite)});
    }
    return linked;
}

SelectTime SolarScript::TimeInOrbit(const MissionSolarObject& satellite) {
    const auto& orbits = satellite.baseObject->orbits();
    // The search runs from the end, so the latest entry in the list that uses satellite elements
    // gives the dates, even if orbits of another kind follow it.
    const auto last = std::find_if(orbits.rbegin(), orbits.rend(), [](const auto& orbit) {
        return dynamic_cast<const Astronomy::SatelliteBodyMath*>(orbit->bodyMath.get()) != nullptr;
    });
    return last == orbits.rend() ? SelectTime::Nothing()
                                 : SelectTime::ExactOrNothing((*last)->startJD, (*last)->finishJD);
}

// Satellites

void SolarScript::FillSatelliteObjects() {
    RefreshCaterogy(MainCategoryName());
}

void SolarScript::RefreshCaterogy(const std::string& name) {
    const Sky::SatellitesCategory* category = Sky::SatellitesCollection::FindCategory(name);
    if (!skyViewer_ || !category)  // `Init` takes those that come before it.
        return;
    // The check is made just before each addition, so a repeated refresh, or a satellite listed
    // twice, does not make a second node.
    for (SatelliteSolarObject* satellite : category->satellites) {
        if (!SatelliteExists(*satellite))
            AddSatellite(*satellite);
    }
}

void SolarScript::AddSatellite(SatelliteSolarObject& satellite) {
    // A satellite without mission data is not recorded in missionsForEarth_, so a later refresh of
    // its category tries it again.
    if (!Sky::MissionDataProvider::Instance().SatelliteExists(satellite.id))
        return;
    missionsForEarth_.push_back(&satellite);
    CreateSolarSceneObject(satellite);
}

// Satellites are only ever appended to the list, so an index stays valid once given; -1 means that
// the satellite has no entry.
int SolarScript::GetSatelliteIndex(int noradID) const {
    const auto found = std::ranges::find_if(
        missionsForEarth_, [&](const MissionSolarObject* s) { return s->id == noradID; });
    return found == missionsForEarth_.end() ? -1 : int(found - missionsForEarth_.begin());
}

bool SolarScript::SatelliteExists(const SatelliteSolarObject& satellite) const {
    return GetSatelliteIndex(satellite.id) != -1;
}

// Newer elements of small bodies

void SolarScript::UpdateEllipticals() {
    const Engine::Ref<SolarScript> self(this);
    // The handler is kept outside this component and is not among its subscriptions, so it checks
    // the component on every call. It is set before the request, so that an early answer finds it.
    Sky::ObjectsDB::OnUpdateEllipticals() = [self](const auto& inserted, const auto& updated,
                                                   const auto& removed) {
        if (self)
            self->RefreshEllipticals(inserted, updated, removed);
    };
    Objects::RequestUpdates(nullptr);
}

void SolarScript::RefreshEllipticals(const Sky::ObjectsDB::EllipticalRows& inserted,
                                     const Sky::ObjectsDB::EllipticalRows& updated,
                                     const Sky::ObjectsDB::EllipticalRows& removed) {
    for (const EllipticalObject& row : removed) {
        SolarObject* body = FindBody(row);
        // A body may still be waiting from an earlier update; a second entry would make
        // RemoveForgotten remove it twice.
        if (body && std::ranges::find(removed_, body) == removed_.end())
            removed_.push_back(body);
    }
    // Unwatched bodies go before new rows are applied. An inserted row for one of them therefore
    // makes a fresh body, while a watched one is found again and reset.
    RemoveForgotten();
    for (const EllipticalObject& row : updated) {
        if (SolarObject* body = FindBody(row))
            Sky::SolarConstructor::ResetEllipticalObject(*body, row);
    }
    // Updates that bring no new bodies leave the stored date and count as they were.
    if (!inserted.empty()) {
        const auto now = TimeUtils::LocalDate(TimeUtils::GetNowJD());
        Engine::Preferences::SetString("SSBDate", Engine::Culture::Device().FormatDate(now, "d"));
        Engine::Preferences::SetString("SSBCount", std::to_string(inserted.size() + 3));
    }
    for (const EllipticalObject& row : inserted)
        InsertElliptical(row);
    // New bodies have just joined the catalogue, so the small-body types are marked again before
    // the update is announced.
    HideInOrrery({SkyObjectType::Asteroid, SkyObjectType::Dwarf, SkyObjectType::Comet});
    Objects::Instance().OnSolarObjectsUpdate();
}

void SolarScript::InsertElliptical(const EllipticalObject& row) {
    if (SolarObject* known = FindBody(row)) {
        // It was to leave, but somebody has looked at it all the time.
        std::erase(removed_, known);
        Sky::SolarConstructor::ResetEllipticalObject(*known, row);
        return;
    }
    std::unique_ptr<SolarObject> made = Sky::SolarConstructor::CreateEllipticalObject(row);
    if (!made) {
        Engine::Log::Error(fmt::format("SolarScript: expected a small body, got {} of type {}",
                                       row.name, int(row.type)));
        return;
    }
    // The catalogue takes ownership below and made becomes empty; the reference still reaches the
    // body for its node.
    SolarObject& body = *made;
    // The new body takes over the current size progress, so that it matches those already shown.
    body.SetFakeSizeProgress(Objects::Instance().FakeSizeProgress());
    Objects::Instance().AddEllipticalSolarObject(std::move(made));
    CreateSolarSceneObject(body);
}

void SolarScript::RemoveForgotten() {
    // The calls made in here must not change removed_, which is being compacted meanwhile. The
    // selection history drops the body before the catalogue does, and the node is then found by
    // comparing addresses only.
    std::erase_if(removed_, [this](SolarObject* body) {
        if (IsLookedAt(body))
            return false;
        SkyCore::selection->RemoveFromHistory(body);
        Objects::Instance().RemoveEllipticalSolarObject(body);
        if (SolarSceneObject* shown = GetSolarSceneObject(body)) {
            std::erase(sceneObjects_, shown);
            Engine::Destroy(shown->GetNode());
        }
        return true;
    });
}

}  // namespace Corvane::Kelvara2
