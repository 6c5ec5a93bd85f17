/*
 * Makes the sky's objects and files them twice: in typed lists, which the frame updates walk
 * through, and in `map`, which serves search and selection. Each object passes through `Keep`,
 * which puts its owner into `owned_`; the lists hold plain pointers, so clearing or refilling a
 * list destroys nothing. Solar bodies must be filled before the ninth planet and the database's
 * missions, which take them as parents. In each frame `UpdateRealPositions` has to run before
 * `UpdatePositions`, because spacecraft and satellites reuse its result.
 */
#include "sky/model/Objects.h"

#include <fmt/format.h>

#include <algorithm>

#include "astronomy/time/TimeUtils.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "sky/model/Constellation.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/EllipticalUpdates.h"
#include "sky/model/Meteor.h"
#include "sky/model/Santa.h"
#include "sky/model/SolarConstructor.h"
#include "sky/model/Star.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"

namespace Corvane::Sky {

namespace {

// Works on lists of pointers only, since a miss is returned as null. It walks the list from the
// front, so the cost grows with the length of the list.
template <class List, class Match>
auto FindIn(const List& list, Match match) -> typename List::value_type {
    const auto found = std::find_if(list.begin(), list.end(), match);
    return found == list.end() ? nullptr : *found;
}

std::unique_ptr<Objects>& Registry() {
    static auto& registry = Engine::Application::PerRun<std::unique_ptr<Objects>>();
    return registry;
}

}  // namespace

// The registry is made on first use. Even `sun()` creates one when it is called before any
// filling, and then returns null.
Objects& Objects::Instance() {
    if (!Registry())
        Registry() = std::make_unique<Objects>();
    return *Registry();
}

Objects::Objects() = default;

// `owned_` is in order of creation, so taking from the back destroys the newest first. The
// vector's own destructor doesn't promise an order, hence the loop.
Objects::~Objects() {
    // Children before their parents.
    while (!owned_.empty())
        owned_.pop_back();
}

SolarObject* Objects::sun() {
    return Instance().sun_;
}

SolarObject* Objects::earth() {
    return Instance().earth_;
}

SolarObject* Objects::moon() {
    return Instance().moon_;
}

// The plain pointer is taken before the move, which empties `object`. It stays valid while
// `owned_` grows, because only the owners move in memory, not the objects.
template <class T>
T* Objects::Keep(std::unique_ptr<T> object) {
    T* kept = object.get();
    owned_.push_back(std::move(object));
    return kept;
}

template <class T>
std::vector<T*> Objects::KeepAll(std::vector<std::unique_ptr<T>> objects) {
    std::vector<T*> kept;
    for (auto& object : objects)
        kept.push_back(Keep(std::move(object)));
    return kept;
}

// Replaces the whole list of the kind. The pointers are copied one by one because a
// `std::vector<Star*>` can't be assigned to a `std::vector<SkyObject*>`, though each pointer
// converts.
template <class T>
void Objects::SetKind(SkyObjectType type, const std::vector<T*>& objects) {
    map[type].assign(objects.begin(), objects.end());
}

// Filling

void Objects::FillStars() {
    stars = KeepAll(ObjectsDB::StarNamedObjects());
    SetKind(SkyObjectType::Star, stars);
    // Texts are read here: the other thread only compares.
    for (Star* star : stars)
        star->UpdateDerivedFields();

    const Engine::AsyncSource<std::vector<Star*>> source;
    // Only the list in `map` is exchanged for the sorted one; `stars` keeps the order of the
    // database. An empty result leaves the list as it is.
    source.Operation().Then([](const std::vector<Star*>& sorted) {
        if (!sorted.empty())
            Instance().SetKind(SkyObjectType::Star, sorted);
    });
    // The other thread sorts its own copy of the pointers, so both lists can be read meanwhile.
    // The fields that `Star::Compare` reads must not change until it has finished. Stars that
    // compare equal keep their order.
    Engine::ThreadPool::Run([source, sorted = stars]() mutable {
        std::stable_sort(sorted.begin(), sorted.end(),
                         [](Star* a, Star* b) { return Star::Compare(*a, *b) < 0; });
        source.Finish(std::move(sorted));
    });
}

void Objects::FillSolarObjects() {
    solarObjects.clear();
    for (auto& body : SolarConstructor::CreateSolar())
        solarObjects.push_back(Keep(std::move(body)));
    // These look-ups search `solarObjects`, so they must follow the loop above. An id that isn't
    // there leaves null. The Sun's base object is then handed over before the small bodies are
    // made; keep that order.
    sun_ = FindSolarObjectById(0);
    earth_ = FindSolarObjectById(3);
    moon_ = FindSolarObjectById(31);
    if (sun_)
        SolarConstructor::SetBaseSun(sun_->baseObject);
    for (auto& body : SolarConstructor::CreateEllipticals())
        solarObjects.push_back(Keep(std::move(body)));

    // Emptied first, so that a second call doesn't list bodies twice.
    for (const SkyObjectType type : {SkyObjectType::Planet, SkyObjectType::Asteroid,
                                     SkyObjectType::Dwarf, SkyObjectType::Comet})
        map[type].clear();
    // The Sun and the moons are also created with the type `Planet`, so the selectable ones land
    // in that list beside the planets. Bodies that can't be selected stay in `solarObjects` alone
    // and are still placed in each frame.
    for (SolarObject* body : solarObjects)
        if (body->IsSelectable)
            map[body->type()].push_back(body);
}

// Run it after `FillSolarObjects`, which sets the parent `sun_` and clears the lists that this one
// appends to. Each call adds another ninth planet.
bool Objects::FillNinth() {
    // Published guesses of an orbit that nobody has seen a planet on.
    EllipticalObject elements;
    elements.id = 10;
    elements.type = SkyObjectType::Planet;
    elements.name = "Ninth";
    elements.epoch = 2452000.5;
    // In years, and tied to the semi-major axis in AU by Kepler's third law: 700 to the power of
    // 1.5 is about 18520. Change one and the other must follow.
    elements.period = 18520;
    elements.semiMajorAxis = 700;
    elements.eccentricity = 0.6;
    elements.inclination = 30;
    elements.ascendingNode = 113;
    elements.argOfPericenter = 138;
    // Half a turn from the pericenter, so at the epoch the planet is farthest from the Sun: 700 *
    // (1 + 0.6) = 1120 AU.
    elements.meanAnomaly = 180;

    PlanetObject row;
    row.id = elements.id;
    row.name = elements.name;
    row.radius = 20000;
    row.selectable = true;
    SolarObject* ninth = Keep(std::make_unique<PlanetSolarObject>(
        row, sun_, SolarConstructor::CreateBodyMathFromElliptical(elements), false));
    ninth->SetHideInOrrery(true);
    solarObjects.push_back(ninth);
    // Listed by hand, because `FillSolarObjects` has already sorted its bodies into `map`.
    planets().push_back(ninth);
    return true;
}

void Objects::FillSatellitesEmpty() {
    satellitesID.clear();
    satellitesObj.clear();
    map[SkyObjectType::Satellite].clear();
}

void Objects::FillMissionsFromProvider(MissionDataProvider& provider) {
    ClearMissionObjects();
    for (MissionData& mission : provider.AllMissions()) {
        if (!mission.OrbitData)
            continue;
        // The catch is inside the loop, so one bad mission costs only itself. Creation comes
        // before `AddMission`, so a failure there leaves no half-made entry in the lists.
        try {
            AddMission(MissionSolarObject::CreateFromMissionData(mission));
        } catch (const std::exception& error) {
            Engine::Log::Error("Can't create mission " + mission.name +
                               ", exception: " + error.what());
        }
    }
}

void Objects::FillAllMissionObjects() {
    ClearMissionObjects();
    // `AddMissions` appends to the mission lists and `owned_` but not to `solarObjects`, so this
    // loop isn't disturbed by what it adds.
    for (SolarObject* parent : solarObjects)
        AddMissions(*parent);
}

void Objects::FillMissionObjects(SolarObject& parent) {
    ClearMissionObjects();
    AddMissions(parent);
}

void Objects::AddMissions(SolarObject& parent) {
    for (auto& mission : SolarConstructor::CreateMissions(parent))
        AddMission(std::move(mission));
}

// A mission enters `missionObjects` and `map` together, and `ClearMissionObjects` empties both.
// Keep them in step, or search would offer missions that are no longer placed.
void Objects::AddMission(std::unique_ptr<MissionSolarObject> mission) {
    missionObjects.push_back(Keep(std::move(mission)));
    map[SkyObjectType::Mission].push_back(missionObjects.back());
}

void Objects::ClearMissionObjects() {
    missionObjects.clear();
    map[SkyObjectType::Mission].clear();
}

// Leaves out the ninth planet and the missions, which have to be asked for separately. The result
// of `FillSanta` is ignored, as having no Santa is normal for most of the year.
void Objects::Fill() {
    FillConstellations();
    FillDeepSpaceObjects();
    FillMeteors();
    FillStars();
    FillSolarObjects();
    FillSatellites();
    FillSanta();
}

void Objects::FillConstellations() {
    constellations = KeepAll(ObjectsDB::ConstellationObjects());
    const Engine::Culture culture = Engine::Culture::Current();
    // Unlike the stars, these are sorted at once and on this thread, by the rules of the current
    // language. The typed list itself is sorted, so `map` gets the same order; equal titles stay
    // as the database gave them.
    std::stable_sort(constellations.begin(), constellations.end(),
                     [&](Constellation* a, Constellation* b) {
                         return culture.Compare(a->Title(), b->Title()) < 0;
                     });
    SetKind(SkyObjectType::Constellation, constellations);
}

void Objects::FillDeepSpaceObjects() {
    deepSpaceObjects = KeepAll(ObjectsDB::DeepSpaceObjects());
    SetKind(SkyObjectType::DeepSpace, deepSpaceObjects);
}

void Objects::FillMeteors() {
    meteorShowers = KeepAll(ObjectsDB::MeteorObjects());
    SetKind(SkyObjectType::MeteorShower, meteorShowers);
}

void Objects::FillSatellites() {
    // Needed before loading, because `AddSatellite` only appends.
    FillSatellitesEmpty();
    SatellitesCollection::LoadCategory(SatellitesCollection::mainCategoryName, false, false);
}

bool Objects::FillSanta() {
    // The local date decides, and both ends count: 16 and 26 December give a Santa, 15 and 27
    // December don't.
    const Engine::DateTime today = TimeUtils::LocalDate(TimeUtils::GetNowJD());
    if (today.Month() != 12 || today.Day() < 16 || today.Day() > 26)
        return false;
    // Not entered in `map` here, so the look-ups by tag and name don't find it through this step.
    santa = Keep(std::make_unique<Santa>());
    return true;
}

// Look-ups

SolarObject* Objects::FindSolarObjectById(int32_t id) const {
    // Covers bodies that can't be selected as well, but neither missions nor satellites, which
    // have lists of their own.
    return FindIn(solarObjects, [&](SolarObject* body) { return body->id == id; });
}

SolarObject* Objects::SolarObjectByTag(std::string_view tag) const {
    return FindIn(solarObjects, [&](SolarObject* body) { return body->tag() == tag; });
}

MissionSolarObject* Objects::FindMissionById(int32_t id) const {
    return FindIn(missionObjects, [&](MissionSolarObject* mission) { return mission->id == id; });
}

MissionSolarObject* Objects::MissionByName(std::string_view name) const {
    return FindIn(missionObjects,
                  [&](MissionSolarObject* mission) { return mission->name == name; });
}

Star* Objects::StarById(int32_t id) const {
    return FindIn(stars, [&](Star* star) { return star->id == id; });
}

SkyObject* Objects::SkyObjectByTag(std::string_view tag) const {
    // Kinds are visited in the order of their `SkyObjectType` values. If two kinds share a tag,
    // the one with the lower value wins.
    for (const auto& [type, objects] : map)
        if (SkyObject* found = FindIn(objects, [&](SkyObject* o) { return o->tag() == tag; }))
            return found;
    return nullptr;
}

SkyObject* Objects::SkyObjectByAnyName(std::string_view name) const {
    const auto isCalled = [&](SkyObject* o) {
        return o->tag() == name || o->name == name || o->Title() == name;
    };
    // Who asks for Phoenix means the spacecraft.
    SkyObject* constellation = nullptr;
    // A constellation is only remembered while the search goes on. For "Phoenix" the spacecraft is
    // returned whether its kind comes before or after the constellations; if no other kind
    // matches, the loop ends and the constellation is the answer.
    for (const auto& [type, objects] : map) {
        SkyObject* found = FindIn(objects, isCalled);
        if (found && type != SkyObjectType::Constellation)
            return found;
        constellation = found ? found : constellation;
    }
    return constellation;
}

// Changes

void Objects::AddEllipticalSolarObject(std::unique_ptr<SolarObject> object) {
    if (!object->IsElliptical())
        Engine::Log::Error(
            "Objects.AddEllipticalSolarObject error: Can't add non-elliptcal object as Elliptical");
    SolarObject* kept = Keep(std::move(object));
    solarObjects.push_back(kept);
    map[kept->type()].push_back(kept);
}

void Objects::RemoveEllipticalSolarObject(SolarObject* object) {
    if (!object->IsElliptical())
        Engine::Log::Error(
            "Objects.RemoveEllipticalSolarObject error: Can't remove non-elliptcal object as "
            "Elliptical");
    // Only the list entries go. The object stays in `owned_`, so the caller's pointer remains
    // valid. An object that isn't listed changes nothing.
    std::erase(solarObjects, object);
    std::erase(map[object->type()], object);
}

void Objects::UpdateSolarObjects(bool canBeShown) {
    std::erase_if(solarObjects, [](SolarObject* body) { return body->IsElliptical(); });
    for (const SkyObjectType type :
         {SkyObjectType::Asteroid, SkyObjectType::Dwarf, SkyObjectType::Comet})
        map[type].clear();
    for (auto& body : SolarConstructor::CreateEllipticals()) {
        body->canBeShown = canBeShown;
        AddEllipticalSolarObject(std::move(body));
    }
    // Raised once, when the lists are complete, and not by `AddEllipticalSolarObject` for each
    // body. Listeners therefore don't see a half-filled registry.
    OnSolarObjectsUpdate();
}

void Objects::OnSolarObjectsUpdate() {
    SolarObjectsUpdate.Raise(this);
}

// The id and the object are appended in the same step, so that equal positions in `satellitesID`
// and `satellitesObj` mean the same satellite.
SolarObject* Objects::AddSatellite(std::unique_ptr<SolarObject> satellite) {
    SolarObject* kept = Keep(std::move(satellite));
    satellitesID.push_back(kept->id);
    satellitesObj.push_back(kept);
    map[SkyObjectType::Satellite].push_back(kept);
    return kept;
}

// `satellitesObj` leads and the list in `map` is a copy. Direct changes to the former reach search
// and selection only through this call.
void Objects::UpdateSatellites() {
    SetKind(SkyObjectType::Satellite, satellitesObj);
}

void Objects::RequestSatellites() {
    SatellitesCollection::SendCategoryRequest(SatellitesCollection::mainCategoryName);
}

void Objects::RequestUpdates(std::function<void()> updateCompleted) {
    EllipticalUpdates::Request(std::move(updateCompleted));
}

bool Objects::ParseObjects(const std::string& elements, const std::string& info) {
    return EllipticalUpdates::Merge(elements, info);
}

// The compact orrery

template <class Action>
void Objects::ForAllBodies(Action action) {
    // Hidden bodies and those that can't be selected are included, so that none keeps an old scale
    // and shows the wrong size when it appears.
    for (SolarObject* body : solarObjects)
        action(*body);
    for (MissionSolarObject* mission : missionObjects)
        action(*mission);
    for (SolarObject* satellite : satellitesObj)
        action(*satellite);
}

void Objects::SetFakeSizeProgress(float progress) {
    fakeSizeProgress_ = progress;
    ForAllBodies([&](SolarObject& body) { body.SetFakeSizeProgress(progress); });
}

void Objects::ResetGlobalMultiplier(bool orreryOn) {
    ForAllBodies([&](SolarObject& body) { body.ResetGlobalMultiplier(orreryOn); });
}

// Each frame

void Objects::UpdateRealPositions(double JD, bool withArtificialObjects) {
    const auto place = [&](SolarObject& body) {
        // `false` asks for the true place, without the orrery's scales.
        body.realPosition = body.baseObject->GetHeliocentricEclipticPosition(JD, false);
    };
    for (SolarObject* body : solarObjects)
        place(*body);
    if (!withArtificialObjects)
        return;
    // Unseen spacecraft are skipped to spare the orbit calculation; they keep their last
    // `realPosition`.
    for (MissionSolarObject* mission : missionObjects)
        if (mission->ExternalAlpha() != 0)
            place(*mission);
    for (SolarObject* satellite : satellitesObj)
        if (satellite->ExternalAlpha() != 0)
            place(*satellite);
}

void Objects::UpdatePositions(const MathLib::Vector3D& zeroPoint, double JD,
                              bool withArtificialObjects) {
    // Calculated anew with the scales applied, which leaves `realPosition` true for distances and
    // brightness.
    for (SolarObject* body : solarObjects)
        body->position = body->baseObject->GetHeliocentricEclipticPosition(JD, true) - zeroPoint;
    if (!withArtificialObjects)
        return;
    // The orrery's scales don't apply to spacecraft.
    for (MissionSolarObject* mission : missionObjects)
        if (mission->ExternalAlpha() != 0)
            mission->position = mission->realPosition - zeroPoint;
    for (SolarObject* satellite : satellitesObj)
        if (satellite->ExternalAlpha() != 0)
            satellite->position = satellite->realPosition - zeroPoint;
}

void Objects::PrintObjects() const {
    std::string lines;
    for (const SkyObjectType type :
         {SkyObjectType::Asteroid, SkyObjectType::Dwarf, SkyObjectType::Comet,
          SkyObjectType::Satellite, SkyObjectType::Mission})
        PrintObjectsOfType(type, lines);
    Utils::WriteAllTextSafe(Paths::PersistentDataPath() + "/Objects.txt", lines);
}

void Objects::PrintObjectsOfType(SkyObjectType type, std::string& lines) const {
    // `find` is used because `[]` would insert an empty list, which a const method can't do. A
    // kind that was never filled adds no lines.
    if (const auto kind = map.find(type); kind != map.end())
        for (SkyObject* object : kind->second)
            lines +=
                fmt::format("{},{},{}\n", object->ShortTitle(), static_cast<int>(type), object->id);
}

}  // namespace Corvane::Sky
