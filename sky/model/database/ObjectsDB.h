#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/numbers/Graph.h"
#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"

namespace Corvane::Sky {

class Constellation;
class DeepSpaceObject;
class Meteor;
class SkyObject;
class Star;

/// The catalogue of the sky: the packaged file catalogs/objects.sqlite. The program uses a copy in
/// the persistent folder, into which a server's newer elements are merged; tools read the packaged
/// one as it is. Each operation opens it when needed. Main thread.
namespace ObjectsDB {

constexpr const char* databaseName = "objects.sqlite";

/// Whether this process is the program, which keeps a copy. At first it isn't.
void KeepCopy(bool keeps);

/// If there is to be a copy: copies the packaged file when there is no copy, when the copy is
/// damaged and when it came with another version. Where that fails, the packaged file itself is
/// read, and nothing can be merged. Throws when that one can't be read either.
void EnsureDatabase();
void CloseDB();
/// For what isn't offered below.
SQLite::ISQLiteConnection& Database();

// Whole tables. They throw when the file can't be read.

std::vector<PlanetObject> PlanetObjects();
std::vector<EllipticalObject> EllipticalObjects();
std::vector<std::unique_ptr<Star>> StarNamedObjects();
std::vector<std::unique_ptr<Constellation>> ConstellationObjects();
std::vector<std::unique_ptr<DeepSpaceObject>> DeepSpaceObjects();
/// By their first day.
std::vector<std::unique_ptr<Meteor>> MeteorObjects();
std::vector<Location> Locations();
/// From outside in.
std::vector<InteriorObject> GetInteriorObjectsBySolarObject(const SkyObject& body);

/// The figure of a constellation: its stars, and the lines between them. None when it can't be
/// read; a line to a star that is missing ends in null.
std::optional<MathLib::Graph<std::shared_ptr<Star>>> GetStarsPairs(
    const Constellation& constellation);

// Single rows; none when there is none or the file can't be read.

std::optional<EllipticalObject> GetElliptical(int32_t id);
std::optional<PlanetObject> GetPlanet(int32_t id);
std::unique_ptr<Star> GetStarObject(int32_t id);
std::unique_ptr<DeepSpaceObject> GetDeepSpaceObject(int32_t id);
std::unique_ptr<Meteor> GetMeteorObject(int32_t id);
std::optional<DSONebulaInfo> GetDSONebulaInfo(int32_t id);
std::optional<DSOGlobularInfo> GetDSOGlobularInfo(int32_t id);
std::optional<DSOGalaxyInfo> GetDSOGalaxyInfo(int32_t id);
std::optional<Location> GetLocation(int32_t id);
std::optional<SatelliteObject> GetSatellite(int32_t noradID);
std::optional<std::string> GetSatelliteIcon(int32_t noradID);
/// The usual one for a satellite that isn't listed.
float GetSatelliteMagnitude(int32_t noradID);

// Spacecraft

std::vector<OrbitMissionObject> OrbitMissionObjectsByPlanet(const SkyObject& body);
std::vector<LandingMissionObject> LandingMissionObjectsByPlanet(const SkyObject& body);
std::vector<PassingMissionObject> PassingMissionObjectsByPlanet(const SkyObject& body);
std::vector<std::string> MissionsTags(const SkyObject& body);
/// From the table that belongs to the segment's type.
std::optional<std::string> MissionModelTag(int32_t id, const SolarOrbit& orbit);

// For programs that correct the catalogue: a row takes the place of the one with its id.

void UpdateConstellation(const ConstellationRow& row);
void UpdateDSO(const DeepSpaceRow& row);
void UpdateDSOClusterInfo(const DSOGlobularInfo& row);
void UpdateDSONebulaInfo(const DSONebulaInfo& row);
/// None for an empty text.
std::optional<std::string> CheckEmptyString(std::string value);

// Newer elements of small bodies

using EllipticalRows = std::vector<EllipticalObject>;
/// Told after a merge: (inserted, updated, removed). The layer's end empties it.
std::function<void(const EllipticalRows&, const EllipticalRows&, const EllipticalRows&)>&
OnUpdateEllipticals();
/// Takes over a server's list: new rows are added, known ones replaced, and rows of an earlier list
/// that the new one lacks removed. All of it or, when it throws, nothing.
void UpdateEllipticalsFromServer(const EllipticalRows& rows);

}  // namespace ObjectsDB

}  // namespace Corvane::Sky
