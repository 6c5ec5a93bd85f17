#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <vector>

#include "sky/model/missions/MissionData.h"

namespace Corvane::Missions {

/// Spacecraft, satellites and launch sites as the text tables in content/catalog/ tell them.
struct Catalogue {
    struct Site {
        int id;
        std::string name;
        double latitude, longitude;  // degrees
    };

    std::vector<Site> sites;
    /// Spacecraft, then satellites.
    std::vector<Sky::MissionData> missions;
    /// Names of spacecraft that can't fly and so aren't shown.
    std::set<std::string> leftOut;

    /// Throws with file and line at the first thing that can't be right.
    static Catalogue Read(const std::filesystem::path& content);

    const Sky::MissionData* Find(const std::string& name) const;

    /// Writes MissionData.json and launchsites.json.
    void Write(const std::filesystem::path& folder) const;
};

}  // namespace Corvane::Missions
