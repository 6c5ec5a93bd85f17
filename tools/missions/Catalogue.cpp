/*
 * Reads launch sites, missions and satellites from bar tables into one catalogue and writes it as
 * two JSON files. Read fills the sites first, since Reader looks up the launch site of each record
 * it adds. Both lists pass through Reader::Add, which shares its sets of keys and names between
 * them, and a record that breaks a rule ends the reading with its file and line. Write can run
 * repeatedly, as `leftOut` and the links of the missions change in between.
 */
#include "tools/missions/Catalogue.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "tools/missions/BarTable.h"

namespace Corvane::Missions {

namespace fs = std::filesystem;
using Sky::MissionData;

namespace {

constexpr double StillFlying = 2488069.5;  // 1 January 2100

/// Spacecraft that another one carries, which must stand in front of them.
struct Carried {
    int32_t id, carrier;
};
// Checked in Reader::Add while the list grows, so the order of lines in the table matters.
constexpr Carried Passengers[] = {
    {197006002, 197006001}, {197808603, 197808601}, {198110604, 198110601},
    {198111004, 198111001}, {197104903, 197104901}, {201601702, 201601701},
    {199706103, 199706101}, {200500104, 200500101}, {200400603, 200400601}};

std::vector<Catalogue::Site> ReadSites(const fs::path& file) {
    std::vector<Catalogue::Site> sites;
    for (const BarRow& row : ReadBarTable(file)) {
        const Catalogue::Site site{row.Integer(0), row.Text(1), row.Number(2), row.Number(3)};
        if (std::abs(site.latitude) > 90 || std::abs(site.longitude) > 180)
            row.Fail("there is no such place");
        // The second of two equal numbers is the one reported, as its row is being read.
        if (std::any_of(sites.begin(), sites.end(),
                        [&](const Catalogue::Site& other) { return other.id == site.id; }))
            row.Fail(fmt::format("site {} stands here twice", site.id));
        sites.push_back(site);
    }
    return sites;
}

/// Reads records and compares each with those before it.
class Reader {
public:
    /// `models` is the folder with the descriptions of all models.
    Reader(Catalogue& catalogue, fs::path models)
        : catalogue_(catalogue), models_(std::move(models)) {}

    // A row that begins with "orbit" describes no new spacecraft but adds elements to one further
    // up, so it must come after that one's row.
    void ReadMissions(const fs::path& file) {
        for (const BarRow& row : ReadBarTable(file))
            if (row.Text(0) == "orbit")
                AddElements(row);
            else
                Add(row, ReadMission(row));
    }

    // Satellites get neither model nor orbit data, and they count as flying to the end of the
    // covered time.
    void ReadSatellites(const fs::path& file) {
        for (const BarRow& row : ReadBarTable(file)) {
            MissionData satellite;
            satellite.type = "Satellite";
            satellite.noradID = row.Integer(0);
            satellite.id = row.Integer(1);
            satellite.launchSiteID = row.Integer(2);
            satellite.launchJD = row.Date(3);
            satellite.stopJD = StillFlying;
            satellite.name = row.Text(4);
            Add(row, std::move(satellite));
        }
    }

private:
    // Fills a record from its columns without looking at other records; Add does that. Columns 5
    // to 7 may be empty: without an end the craft still flies, and without a latitude it has no
    // landing place.
    static MissionData ReadMission(const BarRow& row) {
        constexpr size_t Name = 10;
        MissionData mission;
        mission.type = "Mission";
        mission.id = row.Integer(0);
        mission.name = row.Text(Name);
        // "=" saves writing the name again where the model is called the same.
        mission.model = row.Text(9) == "=" ? mission.name : row.Text(9);
        mission.launchSiteID = row.Integer(3);
        mission.launchJD = row.Date(4);
        mission.stopJD = row.Text(5).empty() ? StillFlying : row.Date(5);

        // Every mission gets orbit data, even when no "orbit" row follows. AddElements relies on
        // that when it dereferences them.
        Sky::OrbitData& orbit = mission.OrbitData.emplace();
        const auto kind =
            std::find(Sky::OrbitKindNames.begin(), Sky::OrbitKindNames.end(), row.Text(1));
        if (kind == Sky::OrbitKindNames.end())
            row.Fail("unknown kind " + row.Text(1));
        // The place in the list of names is the value of the enum, so both must keep the same
        // order. OrbitJson goes the same way back.
        orbit.Kind = static_cast<Sky::OrbitKind>(kind - Sky::OrbitKindNames.begin());
        orbit.ParentID = row.Integer(2);
        // A filled latitude makes the longitude compulsory, as Number fails on an empty cell.
        // Longitudes may run to 180 either way or round to 360.
        if (!row.Text(6).empty()) {
            orbit.Latitude = row.Number(6);
            orbit.Longitude = row.Number(7);
            if (std::abs(orbit.Latitude) > 90 || std::abs(orbit.Longitude) > 360)
                row.Fail("there is no such landing place");
        }
        return mission;
    }

    void AddElements(const BarRow& row) {
        const int id = row.Integer(1);
        // Satellites are read later, so what is found here is a mission and has orbit data.
        const auto mission = std::find_if(catalogue_.missions.begin(), catalogue_.missions.end(),
                                          [&](const MissionData& other) { return other.id == id; });
        if (mission == catalogue_.missions.end())
            row.Fail(fmt::format("there is no spacecraft {}", id));
        Sky::OrbitData& orbit = *mission->OrbitData;
        // The elements hold for the launch date. An epoch other than 0 is also what tells
        // OrbitJson that there are elements to write.
        orbit.Epoch = mission->launchJD;
        orbit.SemiMajorAxis = row.Number(2);
        orbit.Eccentricity = row.Number(3);
        orbit.Inclination = row.Number(4);
        orbit.AscendingNode = row.Number(5);
        orbit.ArgOfPericenter = row.Number(6);
        orbit.Period = row.Number(7);
        // A circle with eccentricity 0 passes; a parabola with 1 doesn't.
        if (orbit.Eccentricity < 0 || orbit.Eccentricity >= 1 || orbit.Period <= 0)
            row.Fail("that is no ellipse");
    }

    // The one way into the list. Fail throws, so a record is appended after it has passed all the
    // checks, and later records can build on those before them.
    void Add(const BarRow& row, MissionData mission) {
        // `insert` answers false in `second` when the key was there already, so one call both
        // tests and notes it. The names below work alike.
        if (!keys_.insert(mission.RealID()).second)
            row.Fail(fmt::format("{} stands here twice", mission.RealID()));
        if (mission.name.empty() || mission.name.find('/') != std::string::npos)
            row.Fail("the name can't be part of a file name");
        if (!names_.insert(mission.name).second)
            row.Fail(mission.name + " stands here twice");
        if (mission.launchJD >= mission.stopJD)
            row.Fail("it ends before its launch");
        if (std::none_of(
                catalogue_.sites.begin(), catalogue_.sites.end(),
                [&](const Catalogue::Site& site) { return site.id == mission.launchSiteID; }))
            row.Fail(fmt::format("unknown launch site {}", mission.launchSiteID));
        // 197808603, for example, passes when 197808601 is among the keys already. Other craft
        // match no entry and go on.
        for (const Carried& passenger : Passengers)
            if (mission.type != "Satellite" && passenger.id == mission.id &&
                !keys_.contains(passenger.carrier))
                row.Fail(
                    fmt::format("{}, which carries it, must stand before it", passenger.carrier));
        // The model "Santa" is exempt from having a description in the folder. Satellites have no
        // model at all.
        if (mission.type != "Satellite" && mission.model != "Santa" &&
            !fs::exists(models_ / "Missions" / (mission.model + ".txt")))
            row.Fail(fmt::format("there is no model {}", mission.model));
        catalogue_.missions.push_back(std::move(mission));
    }

    Catalogue& catalogue_;
    fs::path models_;
    std::set<int32_t> keys_;
    std::set<std::string> names_;
};

// Leaves out what isn't given: elements go with the epoch, a landing place with its coordinates.
// One coordinate other than 0 is enough to write both, so a place on the equator keeps its
// latitude of 0.
Json OrbitJson(const Sky::OrbitData& orbit) {
    Json json{{"Type", Sky::OrbitKindNames[static_cast<size_t>(orbit.Kind)]},
              {"ParentID", orbit.ParentID}};
    if (orbit.Epoch != 0) {
        json["Epoch"] = orbit.Epoch;
        json["Period"] = orbit.Period;
        json["Semimajor Axis"] = orbit.SemiMajorAxis;
        json["Eccentricity"] = orbit.Eccentricity;
        json["Inclination"] = orbit.Inclination;
        json["Ascending Node"] = orbit.AscendingNode;
        json["Arg Of Pericenter"] = orbit.ArgOfPericenter;
    }
    if (orbit.Latitude != 0 || orbit.Longitude != 0) {
        json["Latitude"] = orbit.Latitude;
        json["Longitude"] = orbit.Longitude;
    }
    return json;
}

// `isShown` changes nothing but "Include": a hidden mission keeps all its data in the file. Keys
// without a value, such as the model of a satellite, are left out.
Json MissionJson(const MissionData& mission, bool isShown) {
    Json json{{"Include", isShown ? 1 : 0},
              {"IDFromCosparID", mission.id},
              {"Name", mission.name},
              {"Type", mission.type}};
    if (mission.noradID != 0)
        json["NORAD ID"] = mission.noradID;
    if (!mission.model.empty())
        json["ModelTag"] = mission.model;
    json["LaunchSiteID"] = mission.launchSiteID;
    json["Launch JD"] = mission.launchJD;
    json["Stop JD"] = mission.stopJD;
    // The list comes into being with the first link, so a mission without links has no "objects".
    for (const Sky::ObjectLink& link : mission.tagLinks)
        json["objects"].push_back(
            {{"objectID", link.objID}, {"startJD", link.startJD}, {"endJD", link.endJD}});
    if (mission.OrbitData)
        json["orbit"] = OrbitJson(*mission.OrbitData);
    return json;
}

/// One record a line, so that differences can be read.
void WriteList(const fs::path& file, const char* key, const std::vector<Json>& records) {
    std::string text = fmt::format("{{\"{}\": [\n", key);
    // JSON allows no comma after the last record. The last one is told by its address, which works
    // because the loop takes references and not copies. An empty list leaves just the brackets.
    for (const Json& record : records)
        text += record.dump() + (&record == &records.back() ? "\n" : ",\n");
    Engine::Files::WriteAtomically(file, text + "]}\n");
}

}  // namespace

Catalogue Catalogue::Read(const fs::path& content) {
    const fs::path tables = content / "catalog";
    Catalogue catalogue;
    catalogue.sites = ReadSites(tables / "launch-sites.txt");
    // The reader holds a reference to `catalogue` and needs its sites filled before it reads
    // anything.
    Reader reader(catalogue, content / "models");
    reader.ReadMissions(tables / "missions.txt");
    reader.ReadSatellites(tables / "mission-satellites.txt");
    return catalogue;
}

// Answers null when there is none. The pointer leads into `missions`, so it mustn't outlive the
// catalogue.
const MissionData* Catalogue::Find(const std::string& name) const {
    const auto found = std::find_if(missions.begin(), missions.end(),
                                    [&](const MissionData& m) { return m.name == name; });
    return found == missions.end() ? nullptr : &*found;
}

void Catalogue::Write(const fs::path& folder) const {
    std::vector<Json> records;
    for (const MissionData& mission : missions)
        records.push_back(MissionJson(mission, !leftOut.contains(mission.name)));
    WriteList(folder / "MissionData.json", "missions", records);
    records.clear();
    for (const Site& site : sites)
        records.push_back({{"id", site.id},
                           {"name", site.name},
                           {"lat", site.latitude},
                           {"lon", site.longitude}});
    WriteList(folder / "launchsites.json", "LaunchSites", records);
}

}  // namespace Corvane::Missions
