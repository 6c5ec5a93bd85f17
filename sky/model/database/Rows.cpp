/*
 * Ties the catalogue's row structs to their table columns and gives a few of them small
 * conversions. For each struct, Columns() builds a list once that pairs a column name with
 * functions that read and write the member. RowReader uses these lists to fill rows from a
 * statement, and ISQLiteConnection uses them to write its INSERT, UPDATE, DELETE and CREATE TABLE
 * texts. A member that isn't listed is neither read nor stored.
 */
#include "sky/model/database/Rows.h"

#include <fmt/format.h>

#include <iterator>

#include "engine/core/Errors.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::Sky {

std::string PlanetObject::ToString() const {
    // The braces are filled by position, so a new value has to go into the text and the arguments
    // at the same place.
    return fmt::format("{}:{}:{} radius:{} fakeRadiusScale:{} fakeOrbitScale:{} fakeGlobalScale:{}",
                       id, parentID, name, radius, fakeRadiusScale, fakeOrbitScale,
                       fakeGlobalScale);
}

std::string StarsPair::ToString() const {
    return fmt::format("[StarsPair: constellationID={}, star1={}, star2={}]", constellationID,
                       star1, star2);
}

// The row holds the type as the text from the file; it is translated only here, so a row with an
// unknown name can be read and fails when its type is asked for.
GalaxyType DSOGalaxyInfo::Type() const {
    // The index in this list becomes the enum's value, so the order has to be that of GalaxyType:
    // "S0" is 0, "SBa" is 4, "E0" is 7 and "Irr" is 15.
    static constexpr std::string_view Names[] = {"S0",  "Sa", "Sb", "Sc", "SBa", "SBb",
                                                 "SBc", "E0", "E1", "E2", "E3",  "E4",
                                                 "E5",  "E6", "E7", "Irr"};
    // The comparison is exact, including case: "sba" or "SBa " isn't found.
    const auto* name = std::find(std::begin(Names), std::end(Names), type);
    if (name == std::end(Names))
        throw Engine::FormatError("DSOGalaxyInfo " + std::to_string(id) + ": no galaxy type \"" +
                                  type + "\"");
    return static_cast<GalaxyType>(name - Names);
}

Engine::Vector3 DSONebulaInfo::position() const {
    // Computed from ra and dec at each call; the position itself isn't a column.
    return Engine::Vector3(SkyUtils::RaDecToWorld(ra, dec));
}

}  // namespace Corvane::Sky

// Each member is stored under its own name.
#define FIELD(MEMBER) Field<Row, &Row::MEMBER>(#MEMBER)
// Both macros need a type named Row in scope, hence the alias or template parameter of that name
// around each use. KEY marks what Update() and Delete() put behind WHERE and what CreateTable()
// declares as the primary key. Renaming a member renames its column, which then no longer matches
// the table in the file.
#define KEY(MEMBER) Field<Row, &Row::MEMBER>(#MEMBER, true)

namespace Corvane::SQLite {

// No column is marked as the key, so Update(), Delete() and Find() by primary key throw for
// planets; GetPlanet() names the id column itself.
const std::vector<Column<Sky::PlanetObject>>& RowTraits<Sky::PlanetObject>::Columns() {
    using Row = Sky::PlanetObject;
    // Static because RowReader keeps pointers to the single columns: the list has to outlive each
    // reader and mustn't change once it is built. The same holds for the lists below.
    static const std::vector<Column<Row>> columns = {FIELD(id),
                                                     FIELD(name),
                                                     FIELD(parentID),
                                                     FIELD(radius),
                                                     FIELD(fakeRadiusScale),
                                                     FIELD(fakeOrbitScale),
                                                     FIELD(fakeGlobalScale),
                                                     FIELD(selectable),
                                                     FIELD(hasModel),
                                                     FIELD(hasMissions)};
    return columns;
}

// The key lets the merge of a server's list delete a row by its id. fromServer has to be stored as
// well, since the next merge decides by it which rows may go.
const std::vector<Column<Sky::EllipticalObject>>& RowTraits<Sky::EllipticalObject>::Columns() {
    using Row = Sky::EllipticalObject;
    static const std::vector<Column<Row>> columns = {KEY(id),
                                                     FIELD(type),
                                                     FIELD(name),
                                                     FIELD(epoch),
                                                     FIELD(period),
                                                     FIELD(semiMajorAxis),
                                                     FIELD(eccentricity),
                                                     FIELD(inclination),
                                                     FIELD(ascendingNode),
                                                     FIELD(argOfPericenter),
                                                     FIELD(meanAnomaly),
                                                     FIELD(pericenterDistance),
                                                     FIELD(timeOfPericenter),
                                                     FIELD(meanMotion),
                                                     FIELD(trueAnomaly),
                                                     FIELD(apocenterDistance),
                                                     FIELD(hasModel),
                                                     FIELD(hasTexture),
                                                     FIELD(radius),
                                                     FIELD(fakeRadiusScale),
                                                     FIELD(albedo),
                                                     FIELD(descriptionURL),
                                                     FIELD(info),
                                                     FIELD(fromServer)};
    return columns;
}

// Layers have neither an id nor a key; they are found by parentID and sorted by layer.
const std::vector<Column<Sky::InteriorObject>>& RowTraits<Sky::InteriorObject>::Columns() {
    using Row = Sky::InteriorObject;
    static const std::vector<Column<Row>> columns = {FIELD(name), FIELD(parentID), FIELD(layer),
                                                     FIELD(radius), FIELD(angle)};
    return columns;
}

namespace {

// A template because a Column is bound to its struct: its functions take a StarRow or a NamedStar,
// so one list can't serve both. The list is returned by value, and each caller below keeps it in a
// static.
template <class Row>
std::vector<Column<Row>> StarColumns() {
    return {KEY(id),          FIELD(name), FIELD(constellation),
            FIELD(magnitude), FIELD(ra),   FIELD(dec),
            FIELD(distance),  FIELD(bv),   FIELD(spectralType),
            FIELD(HR),        FIELD(HIP),  FIELD(HD)};
}

}  // namespace

const std::vector<Column<Sky::StarRow>>& RowTraits<Sky::StarRow>::Columns() {
    static const std::vector<Column<Sky::StarRow>> columns = StarColumns<Sky::StarRow>();
    return columns;
}

// The columns are those of StarRow, while the table is the one that NamedStar's own traits name.
const std::vector<Column<Sky::NamedStar>>& RowTraits<Sky::NamedStar>::Columns() {
    static const std::vector<Column<Sky::NamedStar>> columns = StarColumns<Sky::NamedStar>();
    return columns;
}

// UpdateConstellation() writes a whole new row from this list. A table column that isn't listed
// here would fall back to its default with each such correction.
const std::vector<Column<Sky::ConstellationRow>>& RowTraits<Sky::ConstellationRow>::Columns() {
    using Row = Sky::ConstellationRow;
    static const std::vector<Column<Row>> columns = {
        KEY(id),      FIELD(name),     FIELD(latinName), FIELD(numberOfStars), FIELD(ra),
        FIELD(dec),   FIELD(distance), FIELD(scale),     FIELD(imageRa),       FIELD(imageDec),
        FIELD(angle), FIELD(model),    FIELD(brightness)};
    return columns;
}

// GetStarsPairs() spells these names out in its SQL, so a renamed member has to be changed there
// too.
const std::vector<Column<Sky::StarsPair>>& RowTraits<Sky::StarsPair>::Columns() {
    using Row = Sky::StarsPair;
    static const std::vector<Column<Row>> columns = {FIELD(constellationID), FIELD(star1),
                                                     FIELD(star2)};
    return columns;
}

// Columns are matched by the name in the result, so a query that is read into this type has to
// call its column id, if need be with AS.
const std::vector<Column<Sky::PairIds>>& RowTraits<Sky::PairIds>::Columns() {
    using Row = Sky::PairIds;
    static const std::vector<Column<Row>> columns = {FIELD(id)};
    return columns;
}

// The order of the entries doesn't matter for reading, as each is looked up by name, nor for
// INSERT, which writes names and values in the same order.
const std::vector<Column<Sky::DeepSpaceRow>>& RowTraits<Sky::DeepSpaceRow>::Columns() {
    using Row = Sky::DeepSpaceRow;
    static const std::vector<Column<Row>> columns = {
        KEY(id),      FIELD(name),     FIELD(constellation), FIELD(magnitude), FIELD(ra),
        FIELD(dec),   FIELD(distance), FIELD(objectType),    FIELD(infoType),  FIELD(dimension),
        FIELD(axisX), FIELD(axisY),    FIELD(axisZ),         FIELD(angle)};
    return columns;
}

// The type is stored as text; DSOGalaxyInfo::Type() turns it into the enum.
const std::vector<Column<Sky::DSOGalaxyInfo>>& RowTraits<Sky::DSOGalaxyInfo>::Columns() {
    using Row = Sky::DSOGalaxyInfo;
    static const std::vector<Column<Row>> columns = {KEY(id), FIELD(type)};
    return columns;
}

const std::vector<Column<Sky::DSOGlobularInfo>>& RowTraits<Sky::DSOGlobularInfo>::Columns() {
    using Row = Sky::DSOGlobularInfo;
    static const std::vector<Column<Row>> columns = {KEY(id), FIELD(concentration),
                                                     FIELD(concentrationIndex)};
    return columns;
}

const std::vector<Column<Sky::DSONebulaInfo>>& RowTraits<Sky::DSONebulaInfo>::Columns() {
    using Row = Sky::DSONebulaInfo;
    static const std::vector<Column<Row>> columns = {KEY(id),      FIELD(fade),  FIELD(scale),
                                                     FIELD(angle), FIELD(axisX), FIELD(axisY),
                                                     FIELD(axisZ), FIELD(ra),    FIELD(dec)};
    return columns;
}

// MeteorObjects() sorts by the startDay column, by name.
const std::vector<Column<Sky::MeteorRow>>& RowTraits<Sky::MeteorRow>::Columns() {
    using Row = Sky::MeteorRow;
    static const std::vector<Column<Row>> columns = {
        KEY(id),       FIELD(name),     FIELD(constellation), FIELD(magnitude),
        FIELD(ra),     FIELD(dec),      FIELD(distance),      FIELD(speed),
        FIELD(rating), FIELD(startDay), FIELD(finishDay),     FIELD(peakDay)};
    return columns;
}

// Two columns form the key. Delete() of a row gives "WHERE id = ? AND parent = ?" and binds the
// values in this order, and CreateTable() writes "primary key(id, parent)". Find(), Get() and
// Delete() with a single key value throw for such a type.
const std::vector<Column<Sky::OrbitMissionObject>>& RowTraits<Sky::OrbitMissionObject>::Columns() {
    using Row = Sky::OrbitMissionObject;
    static const std::vector<Column<Row>> columns = {KEY(id),
                                                     KEY(parent),
                                                     FIELD(name),
                                                     FIELD(modelTag),
                                                     FIELD(launchSiteID),
                                                     FIELD(launchTime),
                                                     FIELD(epoch),
                                                     FIELD(period),
                                                     FIELD(semiMajorAxis),
                                                     FIELD(eccentricity),
                                                     FIELD(inclination),
                                                     FIELD(ascendingNode),
                                                     FIELD(argOfPericenter),
                                                     FIELD(meanAnomaly)};
    return columns;
}

// Lists aren't inherited: a member added to MissionObject has to be entered in each of the three
// mission lists to be read.
const std::vector<Column<Sky::LandingMissionObject>>&
RowTraits<Sky::LandingMissionObject>::Columns() {
    using Row = Sky::LandingMissionObject;
    static const std::vector<Column<Row>> columns = {
        KEY(id),           KEY(parent),     FIELD(name),     FIELD(modelTag), FIELD(launchSiteID),
        FIELD(launchTime), FIELD(latitude), FIELD(longitude)};
    return columns;
}

// The columns of a landing mission and, in addition, orbit.
const std::vector<Column<Sky::PassingMissionObject>>&
RowTraits<Sky::PassingMissionObject>::Columns() {
    using Row = Sky::PassingMissionObject;
    static const std::vector<Column<Row>> columns = {
        KEY(id),           KEY(parent),     FIELD(name),      FIELD(modelTag), FIELD(launchSiteID),
        FIELD(launchTime), FIELD(latitude), FIELD(longitude), FIELD(orbit)};
    return columns;
}

// noradID identifies a satellite but isn't marked as the key, so lookups have to name it in a
// condition, as GetSatellite() does.
const std::vector<Column<Sky::SatelliteObject>>& RowTraits<Sky::SatelliteObject>::Columns() {
    using Row = Sky::SatelliteObject;
    static const std::vector<Column<Row>> columns = {
        FIELD(noradID),       FIELD(modelTag),      FIELD(launchSiteID),  FIELD(launchTime),
        FIELD(baseRotationX), FIELD(baseRotationY), FIELD(baseRotationZ), FIELD(baseRotationAngle)};
    return columns;
}

// A type of its own, so a satellite can have a magnitude without a SatelliteObject row, and the
// other way round.
const std::vector<Column<Sky::SatelliteMagnitude>>& RowTraits<Sky::SatelliteMagnitude>::Columns() {
    using Row = Sky::SatelliteMagnitude;
    static const std::vector<Column<Row>> columns = {FIELD(noradID), FIELD(stdmag)};
    return columns;
}

// Names are compared with their case when a row is read, although SQL itself ignores it: a result
// column called "name" wouldn't fill Name. The mixed spelling here has to stay as it is in the
// table.
const std::vector<Column<Sky::Location>>& RowTraits<Sky::Location>::Columns() {
    using Row = Sky::Location;
    static const std::vector<Column<Row>> columns = {
        FIELD(id),        FIELD(Name),       FIELD(Search),      FIELD(TimeZone),
        FIELD(Country),   FIELD(Population), FIELD(AirportType), FIELD(Latitude),
        FIELD(Longitude), FIELD(Altitude),   FIELD(type)};
    return columns;
}

}  // namespace Corvane::SQLite
