#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/SkyObjectType.h"
#include "sky/model/SolarObject.h"
#include "sky/model/database/RowTraits.h"

/// The rows of objects.sqlite. Each class has the name of its table, unless a line says otherwise.
namespace Corvane::Sky {

/// The Sun, a planet or a moon: km, and the scales of the compact orrery.
struct PlanetObject {
    int32_t id = 0;
    std::string name;
    int32_t parentID = 0;  // the Sun's own id for the Sun
    float radius = 0;
    float fakeRadiusScale = 0, fakeOrbitScale = 0, fakeGlobalScale = 0;
    bool selectable = false;
    ModelType hasModel = ModelType::Default;
    bool hasMissions = false;
    /// For logs.
    std::string ToString() const;
};

/// The elements of an asteroid, a dwarf planet or a comet: ecliptic J2000, AU, degrees, Julian
/// dates.
struct EllipticalObject {
    int32_t id = 0;  // 2000000 + minor planet number, 1000000 + number of a comet
    SkyObjectType type = SkyObjectType::None;
    std::string name;
    double epoch = 0;
    double period = 0;  // years
    double semiMajorAxis = 0, eccentricity = 0, inclination = 0, ascendingNode = 0;
    double argOfPericenter = 0, meanAnomaly = 0, pericenterDistance = 0, timeOfPericenter = 0;
    double meanMotion = 0;  // a day
    double trueAnomaly = 0, apocenterDistance = 0;
    ModelType hasModel = ModelType::Default;
    bool hasTexture = false;
    float radius = 0;           // km
    float fakeRadiusScale = 0;  // 0 stands for 1
    float albedo = 0;
    std::string descriptionURL, info;
    bool fromServer = false;
};

/// A layer of a body's interior. Layer 0 is the ball in the middle, the others follow outwards.
struct InteriorObject {
    std::string name;
    int32_t parentID = 0, layer = 0;
    float radius = 0;  // where a label's line ends, as a share of the body's
    float angle = 0;   // degrees from -z to either cut face
};

/// Table `Star`.
struct StarRow {
    int32_t id = 0;
    std::string name, constellation;
    float magnitude = 0, ra = 0, dec = 0, distance = 0, bv = 0;
    std::string spectralType;
    int32_t HR = 0, HIP = 0, HD = 0;
};

/// Those that have a name.
struct NamedStar : StarRow {};

/// Table `Constellation`.
struct ConstellationRow {
    int32_t id = 0;
    std::string name, latinName;
    int32_t numberOfStars = 0;
    float ra = 0, dec = 0, distance = 0, scale = 0, imageRa = 0, imageDec = 0, angle = 0;
    std::string model;
    float brightness = 0;
};

/// A line of a constellation's figure.
struct StarsPair {
    int32_t constellationID = 0, star1 = 0, star2 = 0;
    /// For logs.
    std::string ToString() const;
};

/// For statements that find nothing but ids.
struct PairIds {
    int32_t id = 0;
};

/// Table `DeepSpaceObject`.
struct DeepSpaceRow {
    int32_t id = 0;
    std::string name, constellation;
    float magnitude = 0, ra = 0, dec = 0, distance = 0;
    int32_t objectType = 0, infoType = 0;
    float dimension = 0, axisX = 0, axisY = 0, axisZ = 0, angle = 0;
};

enum class GalaxyType { S0, Sa, Sb, Sc, SBa, SBb, SBc, E0, E1, E2, E3, E4, E5, E6, E7, Irr };

struct DSOGalaxyInfo {
    int32_t id = 0;
    std::string type;
    /// Throws a FormatError for a text that names no type.
    GalaxyType Type() const;
};

struct DSOGlobularInfo {
    int32_t id = 0;
    float concentration = 0;
    int32_t concentrationIndex = 0;
};

/// Where a nebula's model stands.
struct DSONebulaInfo {
    int32_t id = 0;
    float fade = 0, scale = 0, angle = 0, axisX = 0, axisY = 0, axisZ = 0, ra = 0, dec = 0;

    Engine::Vector3 BaseAxis() const { return {axisX, axisY, axisZ}; }
    Engine::Quaternion BaseRotation() const {
        return Engine::Quaternion::AngleAxis(angle, BaseAxis());
    }
    Engine::Vector3 position() const;
};

/// Table `Meteor`.
struct MeteorRow {
    int32_t id = 0;
    std::string name, constellation;
    float magnitude = 0, ra = 0, dec = 0, distance = 0, speed = 0;
    int32_t rating = 0, startDay = 0, finishDay = 0, peakDay = 0;
};

/// A spacecraft at a body; `name` holds its tag.
struct MissionObject {
    int32_t id = 0, parent = 0;
    std::string name, modelTag;
    int32_t launchSiteID = 0;
    double launchTime = 0;
};
struct OrbitMissionObject : MissionObject {
    double epoch = 0, period = 0, semiMajorAxis = 0, eccentricity = 0, inclination = 0,
           ascendingNode = 0, argOfPericenter = 0, meanAnomaly = 0;
};
struct LandingMissionObject : MissionObject {
    double latitude = 0, longitude = 0;
};
struct PassingMissionObject : MissionObject {
    double latitude = 0, longitude = 0, orbit = 0;
};

struct SatelliteObject {
    int32_t noradID = 0;
    std::string modelTag;
    int32_t launchSiteID = 0;
    double launchTime = 0;
    float baseRotationX = 0, baseRotationY = 0, baseRotationZ = 0, baseRotationAngle = 0;
    /// The stored turn isn't used.
    Engine::Quaternion baseRotation() const { return Engine::Quaternion::Identity; }
};

struct SatelliteMagnitude {
    int32_t noradID = 0;
    float stdmag = 0;
};

struct Location {
    int32_t id = 0;
    std::string Name, Search, TimeZone, Country;
    int32_t Population = 0, AirportType = 0;
    double Latitude = 0, Longitude = 0, Altitude = 0;
    int32_t type = 0;
};

}  // namespace Corvane::Sky

namespace Corvane::SQLite {

#define KELVARA_ROW(CLASS, TABLE)                                \
    template <>                                                  \
    struct RowTraits<Sky::CLASS> {                               \
        static constexpr const char* Table = TABLE;              \
        static const std::vector<Column<Sky::CLASS>>& Columns(); \
    }

KELVARA_ROW(PlanetObject, "PlanetObject");
KELVARA_ROW(EllipticalObject, "EllipticalObject");
KELVARA_ROW(InteriorObject, "InteriorObject");
KELVARA_ROW(StarRow, "Star");
KELVARA_ROW(NamedStar, "NamedStar");
KELVARA_ROW(ConstellationRow, "Constellation");
KELVARA_ROW(StarsPair, "StarsPair");
KELVARA_ROW(PairIds, "PairIds");
KELVARA_ROW(DeepSpaceRow, "DeepSpaceObject");
KELVARA_ROW(DSOGalaxyInfo, "DSOGalaxyInfo");
KELVARA_ROW(DSOGlobularInfo, "DSOGlobularInfo");
KELVARA_ROW(DSONebulaInfo, "DSONebulaInfo");
KELVARA_ROW(MeteorRow, "Meteor");
KELVARA_ROW(OrbitMissionObject, "OrbitMissionObject");
KELVARA_ROW(LandingMissionObject, "LandingMissionObject");
KELVARA_ROW(PassingMissionObject, "PassingMissionObject");
KELVARA_ROW(SatelliteObject, "SatelliteObject");
KELVARA_ROW(SatelliteMagnitude, "SatelliteMagnitude");
KELVARA_ROW(Location, "Location");

#undef KELVARA_ROW

}  // namespace Corvane::SQLite
