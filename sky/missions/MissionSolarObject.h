#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sky/missions/MissionData.h"
#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

/// A spacecraft. Its flight is the chain of segments that an `OrbitBuilder` made.
class MissionSolarObject : public SolarObject {
public:
    /// With the segments of `baseObject`, which may still be to come.
    MissionSolarObject(int32_t id, const std::string& name,
                       std::shared_ptr<BaseSolarObject> baseObject);
    /// Launch and ascent are put in front of the segments, of which there must be one.
    MissionSolarObject(int32_t id, const std::string& name,
                       std::shared_ptr<BaseSolarObject> baseObject, int32_t launchSiteID,
                       double launchTimeJD);

    /// Throws when the record can't be built.
    static std::unique_ptr<MissionSolarObject> CreateFromMissionData(const MissionData& mission);

    int32_t LaunchSiteID = 0;
    double LaunchTimeJD = 0;
    SolarOrbit* StationaryOrbit = nullptr;  // the first one at rest on a body

    /// Puts a launch from the Earth and the way onto the first segment in front of the chain.
    void BuildOrbits();

    // The dates between which it exists. Setting them only narrows the span.
    double LaunchJD() const;
    void SetLaunchJD(double JD);
    double StopJD() const;
    void SetStopJD(double JD);

    std::string tag() override;
    bool IsStationaryMission() override;
};

}  // namespace Corvane::Sky
