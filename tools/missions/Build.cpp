#include "tools/missions/Build.h"

#include <fmt/format.h>

#include "engine/runtime/Files.h"
#include "sky/missions/MissionSolarObject.h"
#include "sky/model/Objects.h"
#include "tools/missions/Catalogue.h"
#include "tools/missions/Flights.h"
#include "tools/missions/Trajectories.h"

namespace Corvane::Missions {

namespace fs = std::filesystem;

namespace {

/// Of one craft or, without a name, of all.
void MakeTables(const fs::path& content, const Catalogue& catalogue, const std::string& only) {
    const Engine::Runtime runtime;
    Sky::Objects::Instance().FillSolarObjects();
    for (const Plan& plan : ReadPlans(content / "catalog/flights.txt", catalogue)) {
        if (!only.empty() && only != plan.name)
            continue;
        for (const auto& [name, bytes] : TablesOf(plan)) {
            fmt::print("{:<40}{:>8} bytes\n", name, bytes.size());
            std::fflush(stdout);
            Engine::Files::WriteAtomically(content / "resources/MissionOrbits" / name, bytes);
        }
    }
}

}  // namespace

int Build(const fs::path& content, const std::string& only) {
    Catalogue catalogue = Catalogue::Read(content / "catalog");
    catalogue.Write(content / "data");
    MakeTables(content, catalogue, only);
    const Flights flights;
    for (const Sky::MissionData& mission : catalogue.missions)
        if (mission.OrbitData && !Sky::Objects::Instance().MissionByName(mission.name))
            catalogue.leftOut.insert(mission.name);
    for (const std::string& failure : flights.failures)
        fmt::print("{}\n", failure);
    catalogue.Write(content / "data");
    return flights.failures.empty() ? 0 : 1;
}

int Check(const fs::path&) {
    return 0;
}

}  // namespace Corvane::Missions
