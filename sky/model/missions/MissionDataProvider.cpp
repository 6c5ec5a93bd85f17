/*
 * Loads the mission catalogue and answers questions about it. The constructor takes each included
 * record through ReadMission to Add, which files it in missions_ in file order and notes its index
 * in byKey_; a record that throws is logged and the rest go on. Lookups by object check that it is
 * a spacecraft or a satellite, then go from key to index to record. The constructor also installs
 * the filter through which the collection of satellites asks this catalogue.
 */
#include "sky/model/missions/MissionDataProvider.h"

#include <fmt/format.h>

#include <algorithm>
#include <memory>

#include "astronomy/time/TimeUtils.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/LenientJson.h"
#include "sky/model/satellites/SatellitesCollection.h"

namespace Corvane::Sky {

using namespace LenientJson;

namespace {

// The place of the name in OrbitKindNames is the enum value, so both lists must keep the same
// order: "Geocentric" stands at 2, as OrbitKind::Geocentric does. The spelling must match exactly,
// case included.
OrbitKind KindOf(const std::string& name) {
    const auto found = std::find(OrbitKindNames.begin(), OrbitKindNames.end(), name);
    if (found == OrbitKindNames.end())
        throw Engine::FormatError("unknown orbit type \"" + name + "\"");
    return static_cast<OrbitKind>(found - OrbitKindNames.begin());
}

OrbitData ReadOrbit(const Json& json) {
    OrbitData orbit;
    orbit.Kind = KindOf(Text(json, "Type"));
    orbit.ParentID = Integer(json, "ParentID");
    // The elements are read as a group only when there is an epoch, the place only when there is a
    // latitude; otherwise those fields stay 0.
    if (json.contains("Epoch")) {
        orbit.Epoch = Number(json, "Epoch");
        orbit.Period = Number(json, "Period");
        orbit.SemiMajorAxis = Number(json, "Semimajor Axis");
        orbit.Eccentricity = Number(json, "Eccentricity");
        orbit.Inclination = Number(json, "Inclination");
        orbit.AscendingNode = Number(json, "Ascending Node");
        orbit.ArgOfPericenter = Number(json, "Arg Of Pericenter");
        orbit.MeanAnomaly = Number(json, "Mean Anomaly");
    }
    if (json.contains("Latitude")) {
        orbit.Latitude = Number(json, "Latitude");
        orbit.Longitude = Number(json, "Longitude");
    }
    orbit.Orbit = Number(json, "Orbit");
    return orbit;
}

std::string ModelOf(const Json& json, const MissionData& mission) {
    const auto value = json.find("ModelTag");
    // A tag written as a number is taken by its JSON text, so 25544 gives "25544". Without a tag a
    // satellite falls back on its NORAD number, and a spacecraft gets an empty model.
    if (value != json.end() && !value->is_null() && *value != "")
        return value->is_string() ? value->get<std::string>() : value->dump();
    return mission.type == "Satellite" ? std::to_string(mission.noradID) : "";
}

MissionData ReadMission(const Json& json) {
    MissionData mission;
    mission.id = Integer(json, "IDFromCosparID");
    mission.noradID = Integer(json, "NORAD ID");
    mission.launchSiteID = Integer(json, "LaunchSiteID");
    mission.launchJD = Number(json, "Launch JD");
    mission.stopJD = Number(json, "Stop JD");
    mission.name = Text(json, "Name");
    mission.type = Text(json, "Type");
    // ModelOf reads noradID and type from the record, so both must be filled in before.
    mission.model = ModelOf(json, mission);
    if (const auto links = json.find("objects"); links != json.end())
        for (const Json& link : Expect(*links, links->is_array(), "a list of objects")) {
            Expect(link, link.is_object(), "an object");
            mission.tagLinks.push_back(
                {Text(link, "objectID"), Number(link, "startJD"), Number(link, "endJD")});
        }
    // An orbit without a type counts as none: OrbitData stays empty, and CreateFromMissionData
    // refuses such a record.
    if (const auto orbit = json.find("orbit"); orbit != json.end())
        if (Expect(*orbit, orbit->is_object(), "an orbit").contains("Type"))
            mission.OrbitData = ReadOrbit(*orbit);
    return mission;
}

/// The spacecraft with id 0 flies around Christmas only.
bool IsInSeason(const MissionData& mission) {
    if (mission.id != 0 || mission.type == "Satellite")
        return true;
    // The local date counts, and only at the moment of reading: a catalogue read on 15 December
    // stays without this craft.
    const Engine::DateTime today = TimeUtils::LocalDate(TimeUtils::GetNowJD());
    return today.Month() == 12 && today.Day() >= 16 && today.Day() <= 26;
}

}  // namespace

MissionDataProvider& MissionDataProvider::Instance() {
    static auto& instance = Engine::Application::PerRun<std::unique_ptr<MissionDataProvider>>();
    if (!instance)
        instance = std::make_unique<MissionDataProvider>();
    return *instance;
}

MissionDataProvider::MissionDataProvider() {
    const auto list = PackagedList("MissionData.json", "missions", "MissionDataProvider");
    if (!list)
        Engine::Log::Error("MissionDataProvider: MissionData.json is missing or empty");
    const Json records = list.value_or(Json::array());
    for (size_t i = 0; i < records.size(); ++i) {
        try {
            const Json& record = Expect(records[i], records[i].is_object(), "a record");
            if (Integer(record, "Include") == 1)
                Add(ReadMission(record));
        } catch (const std::exception& error) {
            Engine::Log::Error(fmt::format("MissionData.json: mission {}: {}", i, error.what()));
        }
    }
    // The function captures nothing and goes through Instance() at each call, so it isn't tied to
    // this object.
    SatellitesCollection::ShouldAddSatellite() = [](int32_t noradID) {
        return Instance().SatelliteExists(noradID);
    };
}

void MissionDataProvider::Add(MissionData mission) {
    if (!IsInSeason(mission))
        return;
    // The index is the size before the push, so the first record gets 0. Registering the key first
    // means that a duplicate throws before missions_ grows, and both containers stay in step.
    if (!byKey_.emplace(mission.RealID(), missions_.size()).second)
        throw Engine::FormatError(fmt::format("{} stands here twice", mission.RealID()));
    missions_.push_back(std::move(mission));
}

const MissionData* MissionDataProvider::Find(int32_t key) const {
    const auto found = byKey_.find(key);
    // byKey_ holds indices because a growing vector moves its records; for the same reason this
    // pointer is valid only as long as missions_ doesn't grow.
    return found == byKey_.end() ? nullptr : &missions_[found->second];
}

const MissionData* MissionDataProvider::Find(const SkyObject& object) const {
    // Others may have the same number: that of the Sun is Santa's, too.
    const SkyObjectType type = object.type();
    const bool isCraft = type == SkyObjectType::Mission || type == SkyObjectType::Satellite;
    return isCraft ? Find(object.id) : nullptr;
}

std::optional<std::string> MissionDataProvider::GetIcon(const SkyObject& object) const {
    const MissionData* mission = Find(object);
    return mission ? std::optional(mission->Icon()) : std::nullopt;
}

std::optional<std::string> MissionDataProvider::GetModel(const SkyObject& object) const {
    const MissionData* mission = Find(object);
    return mission ? std::optional(mission->model) : std::nullopt;
}

std::vector<const MissionData*> MissionDataProvider::GetMissionsForObject(SkyObject& object) const {
    const auto* body = dynamic_cast<SolarObject*>(&object);
    // Objects that aren't solar bodies are matched by type number and id, in a form such as
    // "2-17".
    const std::string key =
        body ? body->objString : fmt::format("{}-{}", static_cast<int>(object.type()), object.id);
    const bool isEarth = &object == Objects::earth();
    std::vector<const MissionData*> missions;
    // A satellite needs no link to the Earth, and a mission with several links to one body is
    // still listed once.
    for (const MissionData& mission : missions_)
        if ((isEarth && mission.type == "Satellite") ||
            std::any_of(mission.tagLinks.begin(), mission.tagLinks.end(),
                        [&](const ObjectLink& link) { return link.objID == key; }))
            missions.push_back(&mission);
    return missions;
}

}  // namespace Corvane::Sky
