#pragma once

#include <memory>

#include "sky/model/SolarObject.h"

namespace Corvane::Sky {

struct PlanetObject;

/// The Sun, a planet or a moon.
class PlanetSolarObject : public SolarObject {
public:
    static constexpr double DifractionAngle = 0.5666666666666667;  // refraction at the horizon

    PlanetSolarObject(const PlanetObject& row, SolarObject* parent, SolarOrbit::BodyPtr bodyMath,
                      bool isMoon);

    std::optional<std::string> TypeIdentifier() override { return "Planets"; }
    /// Saturn's with its rings.
    double AngularSize() override;
    double RiseSetCorrection() override;
    /// By the formulas of the Astronomical Almanac.
    float GetMagnitude(SkyObject& sun, double JD, INavigator& navigator) override;
    std::optional<std::string> Comment() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Planets/" + baseObject->Name; }
    std::optional<std::string> GetFiguresKind() override;
    bool AtlasAvailability() override;
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;
};

}  // namespace Corvane::Sky
