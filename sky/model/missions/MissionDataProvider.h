#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "sky/model/missions/MissionData.h"

namespace Corvane::Sky {

class SkyObject;

/// The mission catalogue: the packaged file MissionData.json, read at the first use. Without that
/// file it is empty. The catalogue of satellites shows only those that stand in it.
class MissionDataProvider {
public:
    static MissionDataProvider& Instance();

    MissionDataProvider();

    // In the order of the file

    const std::vector<MissionData>& AllMissions() const { return missions_; }
    /// For the builders of flights.
    std::vector<MissionData>& AllMissions() { return missions_; }

    bool SatelliteExists(int32_t noradID) const { return byKey_.contains(noradID); }

    // Of spacecraft and satellites; none for others

    std::optional<std::string> GetIcon(const SkyObject& object) const;
    std::optional<std::string> GetModel(const SkyObject& object) const;

    /// The spacecraft that went to a body; all satellites belong to the Earth.
    std::vector<const MissionData*> GetMissionsForObject(SkyObject& object) const;

private:
    void Add(MissionData mission);
    const MissionData* Find(int32_t key) const;
    const MissionData* Find(const SkyObject& object) const;

    std::vector<MissionData> missions_;
    std::unordered_map<int32_t, size_t> byKey_;
};

}  // namespace Corvane::Sky
