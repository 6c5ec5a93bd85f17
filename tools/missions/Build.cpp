#include "tools/missions/Build.h"

#include <fmt/format.h>

#include "sky/missions/MissionSolarObject.h"
#include "sky/model/Objects.h"
#include "tools/missions/Catalogue.h"
#include "tools/missions/Flights.h"

namespace Corvane::Missions {

namespace fs = std::filesystem;

int Build(const fs::path& content) {
    Catalogue catalogue = Catalogue::Read(content / "catalog");
    catalogue.Write(content / "data");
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
