/*
 * Gathers spacecraft from the mission table and satellites from a second one, and completes them
 * from figures.tsv, the launch sites and the 3D models. Reader loads the lookup tables once, then
 * turns each row into a Craft. Launch dates are settled in a second pass over the missions,
 * because a craft may take its date from another row. Satellites get only a tag, a mass and a
 * site.
 */
#include <algorithm>
#include <map>
#include <set>

#include "astronomy/time/DateText.h"
#include "tools/craft/ModelFile.h"
#include "tools/figures/Figures.h"
#include "tools/missions/BarTable.h"
#include "tools/tables/TextTable.h"

namespace Corvane::Figures {

namespace fs = std::filesystem;
using Missions::BarRow;

namespace {

/// What figures.tsv says of a craft, by its tag.
struct Known {
    std::optional<double> mass, arrived;
    bool goesOn = false;
};

std::map<std::string, Known> ReadKnown(const fs::path& content) {
    std::map<std::string, Known> known;
    const auto table = Catalog::TextTable::Read(content / "catalog/figures.tsv");
    for (size_t i = 0; i < table.Size(); ++i) {
        // Several rows with one tag share an entry: an empty mass or date keeps the earlier value,
        // while goesOn follows the last row.
        Known& craft = known[table[i].Text("tag")];
        if (!table[i].Text("mass").empty())
            craft.mass = table[i].Number("mass");
        if (!table[i].Text("arrived").empty())
            craft.arrived = Astronomy::ParseDate(table[i].Text("arrived"));
        craft.goesOn = table[i].Text("goesOn") == "yes";
    }
    return known;
}

std::map<std::string, std::string> ReadSites(const fs::path& content) {
    std::map<std::string, std::string> sites;
    // When a site is listed twice, the later name wins.
    for (const BarRow& row : Missions::ReadBarTable(content / "catalog/launch-sites.txt"))
        sites[row.Text(0)] = row.Text(1);
    return sites;
}

/// The longest side of a model, which is described in metres.
double SizeOf(const Corvane::Craft::Model& model) {
    Engine::Vector3 least, most;
    for (const auto& corner : model.solid.corners) {
        // Turned first, so the box is measured along the axes in which the model is shown, and its
        // sides can differ from those of the raw corners.
        const Engine::Vector3 point = model.turn * corner.position;
        least = {std::min(least.x, point.x), std::min(least.y, point.y),
                 std::min(least.z, point.z)};
        most = {std::max(most.x, point.x), std::max(most.y, point.y), std::max(most.z, point.z)};
    }
    const Engine::Vector3 sides = most - least;
    return std::max({sides.x, sides.y, sides.z});
}

class Reader {
public:
    explicit Reader(const fs::path& content)
        : known_(ReadKnown(content)), sites_(ReadSites(content)), models_(content / "models") {}

    std::vector<Craft> Read(const fs::path& content) {
        std::vector<Craft> craft;
        enum { Columns = 11, SatelliteSite = 2 };
        // Rows with another number of columns are no missions and are passed over; ReadMission
        // relies on column 10 being there.
        for (const BarRow& row : Missions::ReadBarTable(content / "catalog/missions.txt"))
            if (row.Size() == Columns)
                craft.push_back(ReadMission(row));
        TakeLaunchesOfCarriers(craft);
        for (const BarRow& row : Missions::ReadBarTable(content / "catalog/mission-satellites.txt"))
            craft.push_back(Start(row, SatelliteSite));
        return craft;
    }

private:
    /// What a carrier sets free begins its flight there, but was launched with it: the designators
    /// differ only in the last two digits.
    static void TakeLaunchesOfCarriers(std::vector<Craft>& craft) {
        constexpr size_t Launch = 7;  // "2004006"
        std::map<std::string, double> launches;
        // Finds the earliest launch for each group of tags that agree in their first seven
        // characters. If 200400601 has 2453066 and 200400602 has 2456974, both end up with
        // 2453066.
        for (const Craft& each : craft)
            if (each.launch) {
                // When the key is already there, emplace leaves it alone and hands back the old
                // entry, so the minimum works whichever row comes first.
                double& first =
                    launches.emplace(each.tag.substr(0, Launch), *each.launch).first->second;
                first = std::min(first, *each.launch);
            }
        // Needs a loop of its own: the earliest date is known only after all rows have been seen.
        for (Craft& each : craft)
            if (each.launch)
                each.launch = launches.at(each.tag.substr(0, Launch));
    }

    // The part that missions and satellites have in common; only the column of the site differs.
    // Without an entry in the lookup tables the mass stays unknown and the site empty.
    Craft Start(const BarRow& row, size_t siteColumn) const {
        Craft craft;
        craft.tag = row.Text(0);
        if (const auto known = known_.find(craft.tag); known != known_.end())
            craft.mass = known->second.mass;
        if (const auto site = sites_.find(row.Text(siteColumn)); site != sites_.end())
            craft.site = site->second;
        return craft;
    }

    Craft ReadMission(const BarRow& row) {
        enum { Parent = 2, Site = 3, Launch = 4, End = 5, Sort = 8, Model = 9, Name = 10 };
        Craft craft = Start(row, Site);
        // A craft without a designator goes by its name. It returns before any date or model is
        // read, and having no launch it is also left out when launches are shared.
        if (craft.tag == "0") {
            craft.tag = row.Text(Name);
            craft.site = "North Pole";
            return craft;
        }
        craft.launch = row.Date(Launch);
        craft.hasGround = row.Text(Parent) != "0" && row.Text(Sort) != "flyby";
        // Makes an empty entry for a craft that figures.tsv doesn't mention, so the lines below
        // need no check. That is why this method can't be const. The arrival date found here
        // becomes the landing for landers and the arrival for the rest.
        const Known& known = known_[craft.tag];
        // A craft that goes on has no end, even if its row gives a date.
        if (!row.Text(End).empty() && !known.goesOn)
            craft.end = row.Date(End);
        const std::string& model = row.Text(Model);
        // An equals sign stands for a model with the same name as the craft.
        craft.model = "Missions/" + (model == "=" ? row.Text(Name) : model);
        craft.size = SizeOf(models_.Get(craft.model));
        static const std::set<std::string> Landing{"lander", "rover", "impactor"};
        // What came back from the Moon had landed there, too.
        craft.isLander = Landing.contains(row.Text(Sort)) ||
                         (row.Text(Parent) == "31" && row.Text(Sort) != "orbiter");
        (craft.isLander ? craft.landing : craft.arrival) = known.arrived;
        return craft;
    }

    std::map<std::string, Known> known_;
    std::map<std::string, std::string> sites_;
    Corvane::Craft::ModelFiles models_;
};

}  // namespace

std::vector<Craft> ReadCraft(const fs::path& content) {
    return Reader(content).Read(content);
}

}  // namespace Corvane::Figures
