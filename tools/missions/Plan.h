#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "tools/missions/BarTable.h"
#include "tools/missions/Catalogue.h"
#include "tools/missions/Tour.h"

namespace Corvane::Missions {

/// The rows of one flight in flights.txt.
struct Plan {
    std::string name;
    double launchJD = 0, stopJD = 0;
    std::vector<BarRow> rows;

    /// A date in UTC, "launch" or "launch+DAYS".
    double Date(const BarRow& row, size_t column) const;
    /// The first row with this keyword, or null.
    const BarRow* Find(const std::string& keyword) const;
    std::vector<const BarRow*> FindAll(const std::string& keyword) const;
    /// The same, but throws when there is none.
    const BarRow& Row(const std::string& keyword) const;

    /// The way around the Sun that rows "leave", "pass", "meet" and "far" tell. Empty without them.
    std::vector<Stop> Stops() const;
};

/// Launch dates come from the catalogue.
std::vector<Plan> ReadPlans(const std::filesystem::path& file, const Catalogue& catalogue);

}  // namespace Corvane::Missions
