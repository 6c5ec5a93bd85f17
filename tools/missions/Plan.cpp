/*
 * Reads flight plans from a table and turns their rows into stops for a tour around the Sun.
 * `ReadPlans` splits the table at the rows "flight" and takes name and dates from the catalogue;
 * the rows stay as text until somebody asks for them. `Stops` then reads the ones that describe
 * the way, using `Date` for dates that may count from the launch and `ReadLeg` for the leg that
 * follows. Mistakes are reported through `Fail` of the row in question.
 */
#include "tools/missions/Plan.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "astronomy/frames/AstroConstants.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Missions {

using Astronomy::AstroConstants::KmPerAu;
using MathLib::MathEx::Deg2Rad;

namespace {

constexpr double DepartureHeight = 250;  // km above the ground

/// "inwards 0.90 x 2.28", "tilt", "spiral", "0.51 x 0.84" or nothing.
LegPlan ReadLeg(const BarRow& row, size_t column) {
    LegPlan leg;
    // A row that ends before this column leaves the leg at its defaults.
    if (column >= row.Size())
        return leg;
    std::istringstream words(row.Text(column));
    std::string word;
    words >> word;
    if (word == "tilt") {
        leg.kind = LegPlan::Tilted;
        return leg;
    }
    if (word == "spiral") {
        leg.kind = LegPlan::Spiral;
        words >> leg.startSpeed;
        return leg;
    }
    if (word == "inwards" || word == "outwards") {
        leg.kind = LegPlan::Resonant;
        leg.inwards = word == "inwards";
        // The direction is optional, so the first number is either the next word or the one
        // already read.
        words >> word;
    }
    std::string times;
    leg.nearest = std::atof(word.c_str()) * KmPerAu;
    // For "inwards 0.90 x 2.28" `nearest` is 0.90, `times` is "x" and `farthest` is 2.28, both in
    // AU until they are multiplied. `atof` gives 0 for a word that is no number, which the last
    // test catches.
    if (!(words >> times >> leg.farthest) || times != "x" || leg.nearest <= 0)
        row.Fail("expected a leg as in \"inwards 0.90 x 2.28\", got \"" + row.Text(column) + "\"");
    leg.farthest *= KmPerAu;
    return leg;
}

}  // namespace

double Plan::Date(const BarRow& row, size_t column) const {
    const std::string& text = row.Text(column);
    if (!text.starts_with("launch"))
        return row.Date(column);
    // The 6 is the length of "launch". From "launch+2.5" `atof` reads "+2.5", so the date is two
    // and a half days after `launchJD`.
    return launchJD + (text.size() > 6 ? std::atof(text.c_str() + 6) : 0);
}

// The pointer leads into `rows` and holds only as long as that vector isn't changed. The same goes
// for those of `FindAll`.
const BarRow* Plan::Find(const std::string& keyword) const {
    const auto found = std::find_if(rows.begin(), rows.end(),
                                    [&](const BarRow& row) { return row.Text(0) == keyword; });
    return found == rows.end() ? nullptr : &*found;
}

std::vector<const BarRow*> Plan::FindAll(const std::string& keyword) const {
    std::vector<const BarRow*> found;
    for (const BarRow& row : rows)
        if (row.Text(0) == keyword)
            found.push_back(&row);
    return found;
}

const BarRow& Plan::Row(const std::string& keyword) const {
    const BarRow* row = Find(keyword);
    // `rows.front()` needs at least one row; plans from `ReadPlans` have their row "flight" there.
    if (!row)
        rows.front().Fail(name + " has no row \"" + keyword + "\"");
    return *row;
}

std::vector<Stop> Plan::Stops() const {
    std::vector<Stop> stops;
    for (const BarRow& row : rows) {
        const std::string& word = row.Text(0);
        if (word == "leave" || word == "pass" || word == "meet") {
            Stop& stop = stops.emplace_back();
            stop.body.emplace(row.Text(1));
            stop.jd = Date(row, 2);
            if (word == "pass") {
                // The column is in thousands of km and its sign tells the side: -350 means 350,000
                // km on the side that isn't sunlit.
                stop.distance = std::abs(row.Number(3)) * 1000;
                stop.isSunlit = row.Number(3) > 0;
            }
            // A launch has no distance of its own in the table, so it starts from a low orbit
            // above the body's radius.
            if (word == "leave" && row.Text(2).starts_with("launch"))
                stop.distance = stop.body->Radius() + DepartureHeight;
            // A pass has its distance in column 3, which moves the leg one column on.
            stop.leg = ReadLeg(row, word == "pass" ? 4 : 3);
        } else if (word == "far") {
            Stop& stop = stops.emplace_back();
            stop.jd = Date(row, 1);
            const double longitude = row.Number(3) * Deg2Rad, latitude = row.Number(4) * Deg2Rad;
            // Longitude and latitude become a unit vector, then the distance in AU makes it a
            // place in km. Such a stop has no body.
            stop.place = Vector3D{std::cos(latitude) * std::cos(longitude),
                                  std::cos(latitude) * std::sin(longitude), std::sin(latitude)} *
                         (row.Number(2) * KmPerAu);
        } else {
            continue;
        }
        // Two stops on the same date fail too, so each leg lasts longer than nothing.
        if (stops.size() > 1 && stops.back().jd <= stops[stops.size() - 2].jd)
            row.Fail("it isn't later than the stop before it");
        if (word == "pass" && stops.back().jd > stopJD)
            row.Fail("the mission has ended by then");
    }
    return stops;
}

std::vector<Plan> ReadPlans(const std::filesystem::path& file, const Catalogue& catalogue) {
    std::vector<Plan> plans;
    for (BarRow& row : ReadBarTable(file)) {
        if (row.Text(0) == "flight") {
            const Sky::MissionData* mission = catalogue.Find(row.Text(1));
            if (!mission)
                row.Fail("there is no spacecraft " + row.Text(1));
            plans.push_back({mission->name, mission->launchJD, mission->stopJD, {}});
        }
        if (plans.empty())
            row.Fail("expected a row \"flight\" first");
        // The row "flight" itself is kept as the first row of its plan. The move comes last
        // because the row is still read above.
        plans.back().rows.push_back(std::move(row));
    }
    return plans;
}

}  // namespace Corvane::Missions
