#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/math/Vector2.h"
#include "sky/model/database/Rows.h"
#include "sky/render/surfaces/TemplateSurface.h"

namespace Corvane::Sky {

class MissionSolarObject;

/// The model of a spacecraft or an Earth satellite, lit by the Sun and by what it circles.
class MissionSurface : public TemplateSurface {
    ENGINE_CLASS(MissionSurface)
public:
    using ModelTagDelegate = std::function<std::string(MissionSolarObject* mission)>;
    /// The scene core's answer to which model an object has; empty without one.
    static ModelTagDelegate& ModelTagFunction();

    // How much light falls on dark and on lit sides, over the night and over the day of the parent
    Engine::Vector2 shadowIntensityOnDarkSide{0.5f, 0.5f};
    Engine::Vector2 shadowIntensityOnLightSide{0.2f, 0.8f};

    /// The object's row in the table of satellites; null for other objects.
    const SatelliteObject* SatelliteDBObject();
    std::string ModelTag();

    using TemplateSurface::UpdateTransformation;
    void ConfigureLoader() override;
    void UpdateMaterial() override;
    void UpdateTransformation() override;
    /// Models keep the colours that they were loaded with.
    void UpdateColors(const Engine::Color&) override {}
    void LoadingComplete(int lod) override;

private:
    std::string StoredModelTag();
    float SunOverParent() const;

    std::optional<SatelliteObject> _satelliteDBObject;
    bool isSatelliteKnown_ = false;
};

}  // namespace Corvane::Sky
