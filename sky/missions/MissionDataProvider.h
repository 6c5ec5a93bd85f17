#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "sky/missions/MissionData.h"

namespace Corvane::Sky {

/// The mission catalogue: the packaged file MissionData.json, read at the first use. Without that
/// file it is empty.
class MissionDataProvider {
public:
    static MissionDataProvider& Instance();

    MissionDataProvider();

    /// In the order of the file.
    const std::vector<MissionData>& AllMissions() const { return missions_; }
    bool SatelliteExists(int32_t noradID) const { return byKey_.contains(noradID); }

private:
    std::vector<MissionData> missions_;
    std::unordered_map<int32_t, size_t> byKey_;
};

}  // namespace Corvane::Sky
