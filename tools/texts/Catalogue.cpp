/*
 * Collects the tags of the objects that people can select, derives from them the keys of the long
 * texts that are needed, and compares such texts with the data. The constructor fills the lists
 * from Sky::Objects and the tables below the content folder; All joins them, and Texts turns them
 * into keys by group. CheckLaunches and CheckInteriors take parts of a catalogue with the parsed
 * groups and answer with a line for each finding.
 */
#include "tools/texts/Catalogue.h"

#include <algorithm>
#include <map>
#include <regex>

#include "foundation/threads/Dispatcher.h"
#include "sky/model/Constellation.h"
#include "sky/model/Meteor.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "tools/missions/BarTable.h"
#include "tools/tables/InteriorTable.h"

namespace Corvane::Texts {

namespace {

namespace fs = std::filesystem;
using Tags = std::vector<std::string>;

/// Members of Sky::SkyObjectType, which texts about a kind are named after.
const Tags Kinds{"Star",     "Planet", "Constellation", "DeepSpace", "MeteorShower", "Satellite",
                 "Asteroid", "Dwarf",  "Comet",         "Mission",   "UFO"};

// The number of columns tells the rows apart: 11 make a mission and 5 a satellite, and others are
// left out. The launch stands in another column in each kind and has to begin with its four-digit
// year.
std::vector<Catalogue::Craft> ReadCraft(const fs::path& file) {
    enum { Id = 0, SatelliteLaunch = 3, Launch = 4, SatelliteColumns = 5, Name = 10, Columns = 11 };
    std::vector<Catalogue::Craft> craft;
    for (const Missions::BarRow& row : Missions::ReadBarTable(file)) {
        const bool isMission = row.Size() == Columns;
        if (!isMission && row.Size() != SatelliteColumns)
            continue;  // an orbit
        const std::string year = row.Text(isMission ? Launch : SatelliteLaunch).substr(0, 4);
        craft.push_back({row.Text(Id), year});
        // A craft with the Id 0 is listed twice, as "0" and by its Name, both with the same year.
        // Name is the eleventh column, which satellite rows don't have.
        if (row.Text(Id) == "0")
            craft.push_back({row.Text(Name), year});
    }
    return craft;
}

/// How many layers opened bodies have, by their names.
std::map<std::string, int> ReadLayers(const fs::path& catalog) {
    std::map<std::string, int> layers;
    for (const Catalog::Interior& interior : Catalog::ReadInteriors(catalog))
        layers[interior.tag] = int(interior.layers.size());
    return layers;
}

void Append(Tags& all, const Tags& more) {
    all.insert(all.end(), more.begin(), more.end());
}

Tags TagsOf(const std::vector<Catalogue::Craft>& craft) {
    Tags tags;
    std::ranges::transform(craft, std::back_inserter(tags), &Catalogue::Craft::tag);
    return tags;
}

Tags Keys(const std::string& start, const Tags& tags) {
    Tags keys;
    std::ranges::transform(tags, std::back_inserter(keys),
                           [&](const std::string& tag) { return start + tag; });
    return keys;
}

}  // namespace

Catalogue::Catalogue(const fs::path& content) {
    Sky::Objects& objects = Sky::Objects::Instance();
    objects.FillSolarObjects();
    objects.FillNinth();
    objects.FillConstellations();
    objects.FillMeteors();
    for (Sky::SolarObject* body : objects.solarObjects) {
        if (!body->IsSelectable)
            continue;
        const std::string tag = body->tag();
        // Whatever isn't of the type Planet is a small body, dwarfs included. Of the rest, Moon
        // goes with the planets whatever IsMoon says, while Pluto and Ninth go with the moons.
        if (body->type() != Sky::SkyObjectType::Planet)
            smallBodies.push_back(tag);
        else if (tag == "Moon" || !(body->IsMoon || tag == "Pluto" || tag == "Ninth"))
            planets.push_back(tag);
        else
            moons.push_back(tag);
        // These tags are in smallBodies already; the second list serves the legends in Texts.
        if (body->type() == Sky::SkyObjectType::Dwarf)
            dwarfPlanets.push_back(tag);
    }
    for (Sky::Constellation* constellation : objects.constellations)
        constellations.push_back(constellation->tag());
    for (Sky::Meteor* shower : objects.meteorShowers)
        meteorShowers.push_back(shower->tag());
    spacecraft = ReadCraft(content / "catalog/missions.txt");
    satellites = ReadCraft(content / "catalog/mission-satellites.txt");
    layers = ReadLayers(content / "catalog");
}

// Leaves out dwarfPlanets, whose tags would come twice, as they are among smallBodies too.
Tags Catalogue::All() const {
    Tags all;
    for (const Tags& tags : {planets, moons, smallBodies, constellations, meteorShowers,
                             TagsOf(spacecraft), TagsOf(satellites)})
        Append(all, tags);
    return all;
}

Needs Catalogue::Texts() const {
    Tags deepSky;
    constexpr int MessierObjects = 110;
    for (int i = 1; i <= MessierObjects; ++i)
        deepSky.push_back("M" + std::to_string(i));
    // Legends are for planets, moons and dwarf planets. Ninth arrives with the moons, so it can be
    // erased only after they are appended.
    Tags named = planets;
    Append(named, moons);
    std::erase(named, "Ninth");  // it has no name yet
    Append(named, dwarfPlanets);
    Tags opened;
    for (const auto& [tag, count] : layers)
        opened.push_back(tag);
    // One tag can be needed in several groups: Mars gives info_Mars and legend_Mars, and
    // interior_Mars too if it has layers. The part before the first "_" is cut off again where the
    // tag is wanted.
    return {{"planets", Keys("info_", planets)},
            {"moons", Keys("info_", moons)},
            {"small-bodies", Keys("info_", smallBodies)},
            {"spacecraft", Keys("info_", TagsOf(spacecraft))},
            {"satellites", Keys("info_", TagsOf(satellites))},
            {"constellations", Keys("info_", constellations)},
            {"deep-sky", Keys("info_", deepSky)},
            {"kinds", Keys("info_", Kinds)},
            {"legends", Keys("legend_", named)},
            {"interiors", Keys("interior_", opened)}};
}

// Looks at the first text of each entry, which is the English one. For a launch in 1977, a text
// that names just 1979 is reported; one with both years, or without a year, passes. Entries whose
// key belongs to no spacecraft are passed over.
std::vector<std::string> CheckLaunches(const std::vector<Group>& groups,
                                       const std::vector<Catalogue::Craft>& spacecraft) {
    // Whole words from 1900 to 2099, so that 1850 or the start of 20000 isn't taken for a year.
    static const std::regex year("\\b(19|20)[0-9]{2}\\b");
    std::map<std::string, std::string> years;
    for (const Catalogue::Craft& craft : spacecraft)
        years["info_" + craft.tag] = craft.launchYear;
    std::vector<std::string> findings;
    for (const Group& group : groups)
        for (const Entry& entry : group.entries) {
            const auto launch = years.find(entry.key);
            const std::string& text = entry.texts.front();
            if (launch != years.end() && std::regex_search(text, year) &&
                text.find(launch->second) == std::string::npos)
                findings.push_back(entry.place + ": " + entry.key +
                                   ": names years, but not that of the launch, " + launch->second);
        }
    return findings;
}

// Starts from the texts of the group, so a world with layers but no text isn't reported here;
// Catalogue::Texts lists its key among those needed.
std::vector<std::string> CheckInteriors(const std::vector<Group>& groups,
                                        const std::map<std::string, int>& layers,
                                        const std::vector<Entry>& info, const fs::path& meshes) {
    std::vector<std::string> findings;
    const auto interiors = std::ranges::find(groups, "interiors", &Group::name);
    if (interiors == groups.end() || interiors->isInWork)
        return findings;
    for (const Entry& entry : interiors->entries) {
        const auto report = [&](const std::string& what) {
            findings.push_back(entry.place + ": " + entry.key + ": there is no " + what);
        };
        // Cuts at the first "_" alone, so a tag may contain more of them: interior_Mars gives
        // Mars.
        const std::string tag = entry.key.substr(entry.key.find('_') + 1);
        // Without a row there is no number of layers, and layers.at below would throw, so the
        // entry's other checks are skipped.
        if (!layers.contains(tag)) {
            report("row in interiors.tsv");
            continue;
        }
        for (const char* half : {"0.bundle", "1.bundle"})
            if (!fs::exists(meshes / (tag + half)))
                report("model " + (meshes / (tag + half)).generic_string());
        // Labels count from the middle outwards, as the rows do: a Mars with four layers needs
        // interior_Mars_00 to interior_Mars_03.
        for (int layer = 0; layer < layers.at(tag); ++layer) {
            const std::string label = entry.key + "_0" + std::to_string(layer);
            if (std::ranges::find(info, label, &Entry::key) == info.end())
                report("label " + label);
        }
    }
    return findings;
}

}  // namespace Corvane::Texts
