#include "sky/missions/MissionDataProvider.h"

#include <fmt/format.h>

#include <charconv>
#include <memory>

#include "astronomy/time/TimeUtils.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Paths.h"
#include "foundation/Utils.h"
#include "sky/model/satellites/SatellitesCollection.h"

namespace Corvane::Sky {

namespace {

constexpr std::string_view KindNames[] = {
    "Sputnik",      "Vostok",     "Geocentric", "Orbiting",      "Stationary",    "Passing",
    "LRO",          "Apollo",     "MoonLander", "Artemis",       "VenusExpress",  "VenusPassing",
    "VenusOrbiter", "Vega",       "Akatsuki",   "Viking",        "MarsLander",    "MarsOrbiter",
    "Mangalyaan",   "Pathfinder", "Probe",      "PlanetExpress", "PlanetOrbiter", "PlanetLander",
    "SplineLander", "Far",        "Mariner",    "Ulysses",       "Cassini",       "Galileo",
    "Heliocentric", "Lagrange",   "ICE",        "Genesis",       "Dawn",          "Rosetta",
    "Philae",       "Hayabusa",   "Osiris",     "Shoemaker",     "Santa"};

OrbitKind KindOf(const std::string& name) {
    const auto* found = std::find(std::begin(KindNames), std::end(KindNames), name);
    if (found == std::end(KindNames))
        throw Engine::FormatError("unknown orbit type \"" + name + "\"");
    return static_cast<OrbitKind>(found - KindNames);
}

/// Figures may stand in quotation marks; a missing one is 0.
double Number(const Json& object, const char* key) {
    const auto value = object.find(key);
    if (value == object.end())
        return 0;
    if (value->is_number())
        return value->get<double>();
    const std::string text = value->is_string() ? value->get<std::string>() : "";
    double number = 0;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}

int32_t Integer(const Json& object, const char* key) {
    return static_cast<int32_t>(Number(object, key));
}

std::string TextOf(const Json& object, const char* key) {
    const auto value = object.find(key);
    if (value == object.end() || value->is_null())
        return "";
    return value->is_string() ? value->get<std::string>() : value->dump();
}

OrbitData ReadOrbit(const Json& json) {
    OrbitData orbit;
    orbit.Kind = KindOf(TextOf(json, "Type"));
    orbit.ParentID = Integer(json, "ParentID");
    orbit.Epoch = Number(json, "Epoch");
    orbit.Period = Number(json, "Period");
    orbit.SemiMajorAxis = Number(json, "Semimajor Axis");
    orbit.Eccentricity = Number(json, "Eccentricity");
    orbit.Inclination = Number(json, "Inclination");
    orbit.AscendingNode = Number(json, "Ascending Node");
    orbit.ArgOfPericenter = Number(json, "Arg Of Pericenter");
    orbit.MeanAnomaly = Number(json, "Mean Anomaly");
    orbit.Latitude = Number(json, "Latitude");
    orbit.Longitude = Number(json, "Longitude");
    orbit.Orbit = Number(json, "Orbit");
    return orbit;
}

MissionData ReadMission(const Json& json) {
    MissionData mission;
    mission.id = Integer(json, "IDFromCosparID");
    mission.noradID = Integer(json, "NORAD ID");
    mission.launchSiteID = Integer(json, "LaunchSiteID");
    mission.launchJD = Number(json, "Launch JD");
    mission.stopJD = Number(json, "Stop JD");
    mission.name = TextOf(json, "Name");
    mission.type = TextOf(json, "Type");
    mission.model = TextOf(json, "ModelTag");
    if (mission.type == "Satellite" && mission.model.empty())
        mission.model = std::to_string(mission.noradID);
    if (const auto links = json.find("objects"); links != json.end())
        for (const Json& link : *links)
            mission.tagLinks.push_back(
                {TextOf(link, "objectID"), Number(link, "startJD"), Number(link, "endJD")});
    if (const auto orbit = json.find("orbit"); orbit != json.end() && orbit->contains("Type"))
        mission.OrbitData = ReadOrbit(*orbit);
    return mission;
}

/// The record with id 0 flies around Christmas only.
bool IsInSeason(const MissionData& mission) {
    if (mission.id != 0)
        return true;
    const Engine::DateTime today = TimeUtils::LocalDate(TimeUtils::GetNowJD());
    return today.Month() == 12 && today.Day() >= 16 && today.Day() <= 26;
}

}  // namespace

MissionDataProvider& MissionDataProvider::Instance() {
    static std::unique_ptr<MissionDataProvider> instance;
    static const bool cleared = (Engine::Application::OnReset([] { instance.reset(); }), true);
    (void)cleared;
    if (!instance)
        instance = std::make_unique<MissionDataProvider>();
    return *instance;
}

MissionDataProvider::MissionDataProvider() {
    Paths::InitEngineApplicationPaths();
    const std::string file = Paths::StreamingAssetsPath() + "/MissionData.json";
    const auto text = Utils::LoadTextFromStreamingAssets(file);
    if (!text)
        return;
    Json json;
    try {
        json = Engine::ParseJson(*text);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(fmt::format("{}: {}", file, error.what()));
    }
    const auto missions = json.find("missions");
    if (missions == json.end() || !missions->is_array())
        return;
    for (size_t i = 0; i < missions->size(); ++i) {
        const Json& record = missions->at(i);
        try {
            if (Integer(record, "Include") != 1)
                continue;
            MissionData mission = ReadMission(record);
            if (!IsInSeason(mission))
                continue;
            if (!byKey_.emplace(mission.RealID(), missions_.size()).second)
                throw Engine::FormatError(fmt::format("{} stands here twice", mission.RealID()));
            missions_.push_back(std::move(mission));
        } catch (const std::exception& error) {
            Engine::Log::Error(fmt::format("{}: mission {}: {}", file, i, error.what()));
        }
    }
    if (!missions_.empty())
        SatellitesCollection::ShouldAddSatellite() = [](int32_t noradID) {
            return Instance().SatelliteExists(noradID);
        };
}

}  // namespace Corvane::Sky
