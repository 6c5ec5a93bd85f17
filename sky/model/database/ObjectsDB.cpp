/*
 * Opens the sky catalogue, either the packaged SQLite file or a copy of it in the persistent
 * folder, and turns its rows into sky objects. Operations get the connection from Database(),
 * which opens it on first use and leaves it in one shared State until CloseDB(). KeepCopy()
 * therefore has to come before the first of them. Single rows go through FindRow(), which logs a
 * failure and answers none, while reads of whole tables let the exception through. A server's list
 * is merged in one transaction, and the listener is told afterwards.
 */
#include "sky/model/database/ObjectsDB.h"

#include <fmt/format.h>

#include <filesystem>
#include <set>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/device/Versions.h"
#include "sky/model/Constellation.h"
#include "sky/model/DeepSpaceObject.h"
#include "sky/model/Meteor.h"
#include "sky/model/Star.h"
#include "sky/model/satellites/SatelliteSolarObject.h"

namespace Corvane::Sky::ObjectsDB {

namespace fs = std::filesystem;
using SQLite::Equal;
using SQLite::ISQLiteConnection;

namespace {

// CloseDB() resets the connection alone, so a listener set in onUpdateEllipticals outlasts a close
// and a new opening.
struct State {
    std::unique_ptr<ISQLiteConnection> database;
    std::function<void(const EllipticalRows&, const EllipticalRows&, const EllipticalRows&)>
        onUpdateEllipticals;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

bool& KeepsCopy() {
    static bool keeps = false;
    return keeps;
}

// For the copy alone; the packaged file goes through OpenReadOnly(). A statement waits up to 5
// seconds for another program's lock before it fails.
std::unique_ptr<ISQLiteConnection> Open(const std::string& path) {
    constexpr int Patience = 5000;  // ms, while another program writes
    auto database = SQLite::SQLiteFactory::Instance().CreateConnection(path, false);
    database->SetBusyTimeout(Patience);
    return database;
}

std::string PackagedPath() {
    return Paths::StreamingAssetsPath() + "/catalogs/" + databaseName;
}

/// The version that a copy came with, as it is kept in the copy itself.
int VersionMark() {
    // Version 2.3.4 gives (2 * 1000 + 3) * 1000 + 4 = 2003004; a negative build counts as 0, so
    // 2.3 gives 2003000. Minor and build have to stay below 1000, or two versions could share a
    // mark.
    const VersionNumber version = Versions::Version();
    return (version.Major() * 1000 + version.Minor()) * 1000 + std::max(version.Build(), 0);
}

std::set<std::string> TablesOf(const ISQLiteConnection& database) {
    SQLite::Statement names =
        database.Prepare("SELECT name FROM sqlite_master WHERE type = 'table'");
    std::set<std::string> tables;
    while (names.Step())
        tables.insert(names.Get<std::string>(0));
    return tables;
}

/// Throws when the copy can't serve this version of the program.
void Check(const ISQLiteConnection& copy) {
    const auto expect = [](bool isRight, const std::string& what) {
        if (!isRight)
            throw SQLite::SQLiteError(what);
    };
    // The cheap test comes first: user_version is a number in the file's header, while quick_check
    // goes through the whole file.
    expect(copy.ExecuteScalar<int>("PRAGMA user_version") == VersionMark(), "another version's");
    // With the argument 1 the check stops at the first problem. The answer is "ok" or that
    // problem's description, which then serves as the error's text.
    const auto state = copy.ExecuteScalar<std::string>("PRAGMA quick_check(1)");
    expect(state == "ok", state);
    const auto packaged = SQLite::SQLiteFactory::Instance().OpenReadOnly(PackagedPath());
    // The two sets have to be equal, so a table that was added to the copy alone also makes it
    // unusable, and it is replaced at the next opening.
    expect(TablesOf(copy) == TablesOf(*packaged), "tables are missing");
    expect(copy.Table<PlanetObject>().Count() > 0, "no planets");
}

/// None when there is no copy that can be used.
std::unique_ptr<ISQLiteConnection> OpenCopy(const std::string& path) {
    if (!fs::exists(path))
        return nullptr;
    try {
        auto copy = Open(path);
        // When this throws, the connection is destroyed on the way to the handler, so the file is
        // closed again before MakeCopy() writes over it.
        Check(*copy);
        return copy;
    } catch (const SQLite::SQLiteError& error) {
        Engine::Log::Warning(fmt::format("{}: copied anew: {}", path, error.what()));
        return nullptr;
    }
}

std::unique_ptr<ISQLiteConnection> MakeCopy(const std::string& path) {
    // A journal that an interrupted run left behind belongs to the old file.
    fs::remove(path + "-journal");
    // Rows that were merged from a server go with the old file; they return only with the next
    // UpdateEllipticalsFromServer().
    Utils::CopyFileFromStreamingAssets(PackagedPath(), path);
    auto copy = Open(path);
    // Last, so that a copy that wasn't finished counts as none.
    copy->Execute(fmt::format("PRAGMA user_version = {}", VersionMark()));
    // A fresh copy has to pass the same tests. A failure here isn't caught by OpenCopy() but by
    // OpenOrMakeCopy(), which falls back to the packaged file.
    Check(*copy);
    Engine::Log::Info("Database updated from bundle");
    return copy;
}

// T is named by the caller and has to have an empty state, since T() stands for the failure. Only
// the log tells an error from a row that isn't there.
template <class T, class Read>
T NoneOnError(Read read) {
    try {
        return read();
    } catch (const std::exception& error) {
        Engine::Log::Warning(std::string("ObjectsDB: ") + error.what());
        return T();
    }
}

template <class T>
std::optional<T> FindRow(std::string_view key, int32_t id) {
    // Database() is called inside the lambda, so a failure to open the file also ends as none. The
    // column is named in a condition because Find() by primary key throws for rows without a key
    // column, such as PlanetObject, and for those with two, such as the missions.
    return NoneOnError<std::optional<T>>([&] {
        return Database().Find<T>(SQLite::Condition{key, Equal, id});
    });
}

template <class T, class Row>
std::unique_ptr<T> MakeStatic(const Row& row) {
    auto object = std::make_unique<T>();
    object->id = row.id;
    object->name = row.name;
    // Copied only for row types that have the member; ConstellationRow, for one, lists neither a
    // constellation nor a magnitude among its columns.
    if constexpr (requires { row.constellation; })
        object->constellation = row.constellation;
    if constexpr (requires { row.magnitude; })
        object->SetMagnitude(row.magnitude);
    object->Place(row.ra, row.dec, row.distance);
    return object;
}

std::unique_ptr<Star> MakeStar(const StarRow& row) {
    auto star = MakeStatic<Star>(row);
    star->bv = row.bv;
    star->spectralType = row.spectralType;
    star->HR = row.HR;
    star->HIP = row.HIP;
    star->HD = row.HD;
    return star;
}

std::unique_ptr<Constellation> MakeConstellation(const ConstellationRow& row) {
    auto constellation = MakeStatic<Constellation>(row);
    constellation->latinName = row.latinName;
    constellation->numberOfStars = row.numberOfStars;
    constellation->scale = row.scale;
    constellation->imageRa = row.imageRa;
    constellation->imageDec = row.imageDec;
    constellation->angle = row.angle;
    constellation->model = row.model;
    constellation->brightness = row.brightness;
    return constellation;
}

std::unique_ptr<DeepSpaceObject> MakeDeepSpaceObject(const DeepSpaceRow& row) {
    auto object = MakeStatic<DeepSpaceObject>(row);
    object->objectType = row.objectType;
    // The stored number is taken as it is, so the numbering of InfoType has to stay in step with
    // the values in the file.
    object->infoType = static_cast<DeepSpaceObject::InfoType>(row.infoType);
    object->dimension = row.dimension;
    object->axisX = row.axisX;
    object->axisY = row.axisY;
    object->axisZ = row.axisZ;
    object->angle = row.angle;
    return object;
}

std::unique_ptr<Meteor> MakeMeteor(const MeteorRow& row) {
    auto meteor = MakeStatic<Meteor>(row);
    meteor->speed = row.speed;
    meteor->rating = row.rating;
    meteor->startDay = row.startDay;
    meteor->finishDay = row.finishDay;
    meteor->peakDay = row.peakDay;
    return meteor;
}

/// What `make` makes of each row.
template <class T, class Row>
std::vector<std::unique_ptr<T>> MakeAll(const SQLite::ITableQuery<Row>& rows,
                                        std::unique_ptr<T> (*make)(const Row&)) {
    std::vector<std::unique_ptr<T>> objects;
    for (const Row& row : rows.Deferred())
        objects.push_back(make(row));
    return objects;
}

/// Null when there is no such row.
template <class T, class Row>
std::unique_ptr<T> MakeOne(int32_t id, std::unique_ptr<T> (*make)(const Row&)) {
    // The row type, and with it the table, follows from the parameter of `make`: MakeStar takes a
    // StarRow, so its table is searched.
    const std::optional<Row> row = FindRow<Row>("id", id);
    return row ? make(*row) : nullptr;
}

template <class T>
std::vector<T> MissionsOf(const SkyObject& body) {
    return Database().Table<T>().Where({"parent", Equal, body.id}).ToList();
}

// Missions have id and parent as their key, but the search goes by id alone, whatever body the
// mission belongs to.
template <class T>
std::optional<std::string> ModelTagOf(int32_t id) {
    const std::optional<T> row = FindRow<T>("id", id);
    return row ? std::optional(row->modelTag) : std::nullopt;
}

/// None, with a line in the log, where none can be made.
std::unique_ptr<ISQLiteConnection> OpenOrMakeCopy() {
    const std::string path = Paths::PersistentDataPath() + "/" + databaseName;
    try {
        // Of several programs that start at once, one makes the copy.
        const Engine::Files::Lock lock(path + ".lock");
        // The lock is held until this function returns, through the check and the copying, so a
        // program that waited for it finds the finished copy and doesn't make another.
        if (auto copy = OpenCopy(path)) {
            Engine::Log::Info("Database is up to date");
            return copy;
        }
        return MakeCopy(path);
    } catch (const std::exception& error) {
        Engine::Log::Warning(fmt::format("{}: the packaged one is read: {}", path, error.what()));
        return nullptr;
    }
}

}  // namespace

void KeepCopy(bool keeps) {
    // An open connection isn't exchanged: a change takes effect at the first opening after
    // CloseDB().
    KeepsCopy() = keeps;
}

void EnsureDatabase() {
    State& state = Shared();
    if (state.database)
        return;
    // The folders have to be set up before PersistentDataPath() and PackagedPath() are asked for
    // them below.
    Paths::InitEngineApplicationPaths();
    if (KeepsCopy())
        state.database = OpenOrMakeCopy();
    // Reached by tools, which keep no copy, and by the program when its copy failed. If this
    // throws, the connection stays null and the next call tries again from the start.
    if (!state.database)
        state.database = SQLite::SQLiteFactory::Instance().OpenReadOnly(PackagedPath());
}

void CloseDB() {
    // References that Database() gave out end here; the next operation opens the file anew.
    Shared().database.reset();
}

ISQLiteConnection& Database() {
    EnsureDatabase();
    return *Shared().database;
}

std::vector<PlanetObject> PlanetObjects() {
    return Database().Table<PlanetObject>().ToList();
}

std::vector<EllipticalObject> EllipticalObjects() {
    return Database().Table<EllipticalObject>().ToList();
}

std::vector<std::unique_ptr<Star>> StarNamedObjects() {
    // MakeAll() can't be used here: it wants a function that takes exactly the row's type, and
    // MakeStar() takes a StarRow.
    std::vector<std::unique_ptr<Star>> stars;
    for (const NamedStar& row : Database().Table<NamedStar>().Deferred())
        stars.push_back(MakeStar(row));
    return stars;
}

std::vector<std::unique_ptr<Constellation>> ConstellationObjects() {
    return MakeAll(Database().Table<ConstellationRow>(), MakeConstellation);
}

std::vector<std::unique_ptr<DeepSpaceObject>> DeepSpaceObjects() {
    return MakeAll(Database().Table<DeepSpaceRow>(), MakeDeepSpaceObject);
}

std::vector<std::unique_ptr<Meteor>> MeteorObjects() {
    return MakeAll(Database().Table<MeteorRow>().OrderBy("startDay"), MakeMeteor);
}

std::vector<Location> Locations() {
    return Database().Table<Location>().OrderBy("Search").ToList();
}

std::vector<InteriorObject> GetInteriorObjectsBySolarObject(const SkyObject& body) {
    return Database()
        .Table<InteriorObject>()
        .Where({"parentID", Equal, body.id})
        .OrderBy("layer")
        .ToList();
}

// A constellation without pairs gives an empty figure; none is kept for a failure to read.
std::optional<MathLib::Graph<std::shared_ptr<Star>>> GetStarsPairs(
    const Constellation& constellation) {
    using Figure = MathLib::Graph<std::shared_ptr<Star>>;
    return NoneOnError<std::optional<Figure>>([&] {
        const int32_t id = constellation.id;
        const std::vector<StarsPair> pairs =
            Database().Table<StarsPair>().Where({"constellationID", Equal, id}).ToList();
        // UNION drops duplicates, so a star where several lines meet is made once: the pairs (1,
        // 2) and (2, 3) give the stars 1, 2 and 3. The JOIN leaves out ids that have no row in
        // Star. The id is bound twice, once for each mark.
        const std::vector<StarRow> rows = Database().Query<StarRow>(
            "SELECT Star.* FROM (SELECT star1 AS pairID FROM StarsPair WHERE constellationID = ? "
            "UNION SELECT star2 FROM StarsPair WHERE constellationID = ?) AS Ends "
            "JOIN Star ON Ends.pairID = Star.id",
            {id, id});

        Figure figure(static_cast<int>(rows.size()));
        for (const StarRow& row : rows)
            figure.vertices.push_back(MakeStar(row));
        // Answers the shared vertex itself, not a new star, so lines that meet in a star point to
        // the same object. The vertices have to be complete before the first call.
        const auto vertex = [&](int32_t star) {
            const auto found = std::find_if(figure.vertices.begin(), figure.vertices.end(),
                                            [&](const auto& v) { return v->id == star; });
            return found == figure.vertices.end() ? nullptr : *found;
        };
        for (const StarsPair& pair : pairs)
            figure.arcs.emplace_back(vertex(pair.star1), vertex(pair.star2));
        return std::optional(std::move(figure));
    });
}

std::optional<EllipticalObject> GetElliptical(int32_t id) {
    return FindRow<EllipticalObject>("id", id);
}

std::optional<PlanetObject> GetPlanet(int32_t id) {
    return FindRow<PlanetObject>("id", id);
}

std::unique_ptr<Star> GetStarObject(int32_t id) {
    return MakeOne(id, MakeStar);
}

std::unique_ptr<DeepSpaceObject> GetDeepSpaceObject(int32_t id) {
    return MakeOne(id, MakeDeepSpaceObject);
}

std::unique_ptr<Meteor> GetMeteorObject(int32_t id) {
    return MakeOne(id, MakeMeteor);
}

std::optional<Location> GetLocation(int32_t id) {
    return FindRow<Location>("id", id);
}

std::optional<DSONebulaInfo> GetDSONebulaInfo(int32_t id) {
    return FindRow<DSONebulaInfo>("id", id);
}

std::optional<DSOGlobularInfo> GetDSOGlobularInfo(int32_t id) {
    return FindRow<DSOGlobularInfo>("id", id);
}

std::optional<DSOGalaxyInfo> GetDSOGalaxyInfo(int32_t id) {
    return FindRow<DSOGalaxyInfo>("id", id);
}

std::optional<SatelliteObject> GetSatellite(int32_t noradID) {
    return FindRow<SatelliteObject>("noradID", noradID);
}

std::optional<std::string> GetSatelliteIcon(int32_t noradID) {
    const std::optional<SatelliteObject> row = GetSatellite(noradID);
    return row ? std::optional(row->modelTag) : std::nullopt;
}

float GetSatelliteMagnitude(int32_t noradID) {
    const auto row = FindRow<SatelliteMagnitude>("noradID", noradID);
    // The default also stands in when the read fails, as FindRow() answers none in both cases.
    return row ? row->stdmag : SatelliteSolarObject::DEFAULT_STD_MAGNITUDE;
}

std::vector<OrbitMissionObject> OrbitMissionObjectsByPlanet(const SkyObject& body) {
    return MissionsOf<OrbitMissionObject>(body);
}

std::vector<LandingMissionObject> LandingMissionObjectsByPlanet(const SkyObject& body) {
    return MissionsOf<LandingMissionObject>(body);
}

std::vector<PassingMissionObject> PassingMissionObjectsByPlanet(const SkyObject& body) {
    return MissionsOf<PassingMissionObject>(body);
}

std::vector<std::string> MissionsTags(const SkyObject& body) {
    // Landing missions come first, then passing ones, then orbiters. A name that occurs in several
    // of them is listed several times.
    std::vector<std::string> tags;
    const auto add = [&](const auto& missions) {
        for (const MissionObject& mission : missions)
            tags.push_back(mission.name);
    };
    add(LandingMissionObjectsByPlanet(body));
    add(PassingMissionObjectsByPlanet(body));
    add(OrbitMissionObjectsByPlanet(body));
    return tags;
}

std::optional<std::string> MissionModelTag(int32_t id, const SolarOrbit& orbit) {
    switch (orbit.orbitType) {
        case SolarOrbit::Passing:
            return ModelTagOf<PassingMissionObject>(id);
        case SolarOrbit::Stationary:
            return ModelTagOf<LandingMissionObject>(id);
        case SolarOrbit::Orbiting:
            return ModelTagOf<OrbitMissionObject>(id);
    }
    // For an orbit type that has no case above.
    return std::nullopt;
}

void UpdateConstellation(const ConstellationRow& row) {
    // REPLACE removes the old row and writes a whole new one, so every member of `row` has to be
    // filled in, not just the corrected ones. Unlike the lookups, this lets errors through to the
    // caller.
    Database().InsertOrReplace(row);
}

void UpdateDSO(const DeepSpaceRow& row) {
    Database().InsertOrReplace(row);
}

void UpdateDSOClusterInfo(const DSOGlobularInfo& row) {
    Database().InsertOrReplace(row);
}

void UpdateDSONebulaInfo(const DSONebulaInfo& row) {
    Database().InsertOrReplace(row);
}

std::optional<std::string> CheckEmptyString(std::string value) {
    return value.empty() ? std::nullopt : std::optional(std::move(value));
}

// There is one slot, handed out by reference: assigning a listener replaces the earlier one.
std::function<void(const EllipticalRows&, const EllipticalRows&, const EllipticalRows&)>&
OnUpdateEllipticals() {
    return Shared().onUpdateEllipticals;
}

void UpdateEllipticalsFromServer(const EllipticalRows& rows) {
    EllipticalRows inserted, updated, removed;
    ISQLiteConnection& database = Database();
    database.RunInTransaction([&] {
        // What the table holds before the merge, by id. EllipticalObjects() uses the same
        // connection, so it reads within this transaction.
        std::map<int32_t, EllipticalObject> known;
        for (EllipticalObject& row : EllipticalObjects())
            known.emplace(row.id, std::move(row));

        // A copy, because the flag is changed. A known row keeps its old fromServer: a packaged
        // row that a server has updated still counts as packaged and isn't removed when a later
        // list lacks it.
        for (EllipticalObject row : rows) {
            const auto old = known.find(row.id);
            if (old != known.end())
                row.fromServer = old->second.fromServer;
            database.InsertOrReplace(row);
            (old == known.end() ? inserted : updated).push_back(std::move(row));
        }
        // Done after the loop above rather than in it, so that an id that stands twice in the list
        // is found both times and keeps its flag.
        for (const EllipticalObject& row : rows)
            known.erase(row.id);
        // What is left wasn't in the list. Packaged rows stay, rows from a server go; an empty
        // list therefore removes all of a server's rows.
        for (const auto& [id, row] : known) {
            if (!row.fromServer)
                continue;
            database.Delete(row);
            removed.push_back(row);
        }
    });
    // After the commit, so the listener can read the new state from the database. It is called
    // even when nothing changed, but not when the merge threw.
    if (Shared().onUpdateEllipticals)
        Shared().onUpdateEllipticals(inserted, updated, removed);
}

}  // namespace Corvane::Sky::ObjectsDB
