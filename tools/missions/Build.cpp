/*
 * Makes the mission catalogue and the trajectory tables from the hand-written ones, and checks
 * whether those in place still match. Build writes the catalogue, makes the tables, loads the
 * flights from the result and writes the catalogue again with what they tell. Check lets Build run
 * in a temporary folder that links to the rest of the content, and then compares the files.
 */
#include "tools/missions/Build.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tools/missions/Catalogue.h"
#include "tools/missions/Flights.h"
#include "tools/missions/Links.h"
#include "tools/missions/Trajectories.h"

namespace Corvane::Missions {

namespace fs = std::filesystem;

namespace {

// Build writes these below its content folder. Mirror must not link them, and Check compares them.
constexpr const char* Tables = "resources/MissionOrbits";
constexpr const char* Catalogues[] = {"data/MissionData.json", "data/launchsites.json"};

/// Of one craft or, without a name, of all.
void MakeTables(const fs::path& content, const std::vector<Plan>& plans, const std::string& only) {
    const Registry registry(content);
    for (const Plan& plan : plans) {
        if (!only.empty() && only != plan.name)
            continue;
        for (const auto& [name, bytes] : TablesOf(plan)) {
            fmt::print("{:<40}{:>8} bytes\n", name, bytes.size());
            Engine::Files::WriteAtomically(content / Tables / name, bytes);
        }
    }
}

/// The same content, but with room for new catalogues and tables.
void Mirror(const fs::path& content, const fs::path& folder) {
    fs::create_directories(folder / "data");
    fs::create_directories(folder / "resources");
    const auto link = [&](const fs::path& place) {
        for (const auto& entry : fs::directory_iterator(content / place)) {
            const fs::path name = place / entry.path().filename();
            // A linked folder of tables would let Build write through it into the real content.
            const bool isMade = name == Tables || name == Catalogues[0] || name == Catalogues[1];
            // The real folders `data` and `resources` exist already when the top level is linked.
            // This test keeps them, so that their entries get linked one by one.
            if (!isMade && !fs::exists(folder / name))
                fs::create_symlink(fs::absolute(entry.path()), folder / name);
        }
    };
    link("");
    link("data");
    link("resources");
}

/// Whether two tables say the same but for rounding.
bool AreAlike(const std::string& a, const std::string& b) {
    if (a == b)
        return true;
    // Other files than equal ones are read as plain doubles, which needs the same whole number of
    // them on both sides.
    if (a.size() != b.size() || a.size() % sizeof(double) != 0)
        return false;
    for (size_t i = 0; i < a.size(); i += sizeof(double)) {
        double x = 0, y = 0;
        std::memcpy(&x, &a[i], sizeof x);
        std::memcpy(&y, &b[i], sizeof y);
        // The tolerance is absolute near 0 and relative for large values: at 1000 it is about
        // 0.001. The negation makes a NaN count as a difference, since comparisons with it are
        // false.
        if (!(std::abs(x - y) <= 1e-6 * (1 + std::abs(x))))
            return false;
    }
    return true;
}

}  // namespace

int Build(const fs::path& content, const std::string& only) {
    Catalogue catalogue = Catalogue::Read(content);
    const std::vector<Plan> plans = ReadPlans(content / "catalog/flights.txt", catalogue);
    // Comes before the first write, so that a mistyped name changes no file.
    if (!only.empty() && std::ranges::find(plans, only, &Plan::name) == plans.end())
        throw Engine::ArgumentError("no flight in flights.txt has the name " + only);
    catalogue.Write(content / "data");
    MakeTables(content, plans, only);

    const Flights flights(content);
    for (const std::string& failure : flights.failures)
        fmt::print("{}\n", failure);
    // A mission with an orbit that the registry doesn't know after loading stays in the catalogue,
    // but with "Include" 0. Satellites have no orbit data and are passed over.
    for (const Sky::MissionData& mission : catalogue.missions)
        if (mission.OrbitData && !Sky::Objects::Instance().MissionByName(mission.name))
            catalogue.leftOut.insert(mission.name);
    AddLinks(catalogue, plans);
    // Replaces the first version, now that `leftOut` and the links are filled in. Flights that
    // failed don't prevent this; they show in the exit code.
    catalogue.Write(content / "data");
    return flights.failures.empty() ? 0 : 1;
}

int Check(const fs::path& content) {
    const fs::path folder = fs::temp_directory_path() / fmt::format("missions-{}", getpid());
    Mirror(content, folder);
    // A failed flight already makes the result 1, even when all files match.
    int result = Build(folder);
    const auto compare = [&](const fs::path& name) {
        const auto committed = Engine::Files::TryRead(content / name);
        // A file that is missing in `content` counts as a difference.
        if (committed && AreAlike(Engine::Files::Read(folder / name), *committed))
            return;
        fmt::print("{} isn't what the tables in {} give\n", (content / name).string(),
                   (content / "catalog").string());
        result = 1;
    };
    for (const char* name : Catalogues)
        compare(name);
    for (const auto& entry : fs::directory_iterator(folder / Tables))
        compare(Tables / entry.path().filename());
    fs::remove_all(folder);
    if (result == 0)
        fmt::print("the files in {} are what their tables give\n", content.string());
    return result;
}

}  // namespace Corvane::Missions
