#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionData.h"

namespace Corvane::Sky {

struct LandingMissionObject;
struct OrbitMissionObject;
struct PassingMissionObject;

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
    static std::unique_ptr<MissionSolarObject> CreateFromMissionData(MissionData& mission);

    // Of rows of the object database

    static std::unique_ptr<MissionSolarObject> Create(const OrbitMissionObject& row,
                                                      SolarObject& parent);
    static std::unique_ptr<MissionSolarObject> Create(const LandingMissionObject& row,
                                                      SolarObject& parent);
    static std::unique_ptr<MissionSolarObject> Create(const PassingMissionObject& row,
                                                      SolarObject& parent);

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

    using Flight = std::vector<BaseSolarObject::OrbitPtr>;
    /// Flies anew, with what `build` gives, whenever the elements of this body are replaced.
    void FollowElementsOf(BaseSolarObject& body, const MissionData& mission,
                          std::function<Flight()> build);

    std::string tag() override;
    std::optional<std::string> Comment() override;
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override;
    bool IsStationaryMission() const override;
    float MinAllowablePixelSize() const override;
    /// Whether it has a model on this piece of its flight, and isn't only a dot.
    bool HasModelOn(const SolarOrbit& piece) const;
    std::optional<std::string> GetFiguresKind() override { return "mission"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;

private:
    /// Takes over the segments and fits them into the span of the record.
    void SetFlight(Flight segments, const MissionData& mission);

    Engine::Subscription newElements_;
};

}  // namespace Corvane::Sky
