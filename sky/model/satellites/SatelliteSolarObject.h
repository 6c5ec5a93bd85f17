#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

struct SatellitesCategory;

/// An Earth satellite. Its id is the number in the NORAD catalogue; its orbit comes from a two-line
/// element set, which later ones replace.
class SatelliteSolarObject : public MissionSolarObject {
public:
    static constexpr float DEFAULT_STD_MAGNITUDE = 99.9f;  // not known
    static constexpr float DEFAULT_MAGNITUDE = 5;
    static constexpr double SurfaceRadius = 0.0001;
    /// Whether trajectories are drawn from the current segment; the layer's end sets it again.
    static bool& UseOrbitTrajectory();

    /// Launch data come from the mission catalogue, if it knows the satellite. Throws when the
    /// element set can't be used.
    SatelliteSolarObject(int32_t noradID, const std::string& name, const std::string& tle1,
                         const std::string& tle2);
    SatelliteSolarObject(const MissionData& mission, const std::string& tle1,
                         const std::string& tle2);

    /// Newer elements; the old ones stay when these can't be used.
    void UpdateData(const std::string& name, const std::string& tle1, const std::string& tle2);

    std::vector<SatellitesCategory*> categories;  // in which it is listed
    float PixelSize;                              // the renderer's
    std::string LaunchDate;                       // the year

    float StdMagnitude();
    /// Elements are good for some days, and a fast clock would only show flicker.
    bool IsValidTime();
    /// Days a frame.
    double TopSpeed();

    /// Of an element set's second line.
    static int32_t GetNoradID(const std::string& tle2);
    /// The launch year in an element set's first line.
    static std::string ParseLaunchDate(const std::string& tle1);
    static std::string GetLocalizedName(const std::string& name, const std::string& idString);
    static std::string GetSearchName(const std::string& name, const std::string& idString);

    /// From the Earth's centre.
    MathLib::Vector3D GetPosition(double JD, const MathLib::Vector3D& zeroPoint) override;
    double TargetFov(const MathLib::Vector3D& from, double JD) override;
    float GetMagnitude(SkyObject& sun, double JD, INavigator& navigator) override;
    std::string tag() override { return idString; }
    std::string Title() override;
    std::optional<std::string> Comment() override { return "NORAD ID " + idString; }
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override;
    std::string DefaultIconName() override { return "Satellites/Default"; }
    std::string galleryTag() override { return "sat" + tag(); }
    std::optional<std::string> TypeIdentifier() override { return "Satellites"; }
    std::optional<std::string> GetFiguresKind() override { return "satellite"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;

private:
    void MakeTrajectory();

    std::optional<float> stdMagnitude_;
};

}  // namespace Corvane::Sky
