#pragma once

#include <optional>

#include "app/core/viewer/TaggedSkyObject.h"
#include "engine/core/Classes.h"

namespace Corvane::Sky {
class SkyObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// How near and how far the camera may go from what it follows. Lengths are Earth radii.
class CameraLimits {
    ENGINE_CLASS(CameraLimits)

public:
    // Between which the Sun is seen as a star
    static constexpr double DISTANCE_SUN_STAR_MIN = 2e9;
    static constexpr double DISTANCE_SUN_STAR_MAX = 1e11;

    // Between these the finger moves the camera.
    double MinDistance = 0, MaxDistance = 0;

    struct Range {
        double min, max;
    };
    /// The same place between other limits, or as far beyond them.
    double CarryOver(double distance, const Range& to) const;
    void Set(const Range& range) { MinDistance = range.min, MaxDistance = range.max; }

    double CalculateMinDistance(const FollowEntry& entry) const;
    double CalculateMaxDistance(const FollowEntry& entry) const;
    /// Around a body that a selected spacecraft belongs to, the limits follow the spacecraft; else
    /// none.
    std::optional<Range> AroundSpacecraft(const FollowEntry& entry) const;

    /// The distance at which a radius fills `share` of the screen's shorter side.
    static double Fill(double radius, double share);
    /// The same for an orbit that has to be seen whole.
    double FillWithOrbit(double radius) const { return Fill(radius, maxOrbitSizeCoef_); }
    /// Of what there is to see: some spacecraft are much smaller than their radius says.
    static double VisibleRadius(Sky::SkyObject& object);
    /// From where the camera sees an object on arrival.
    static double ViewingDistance(Sky::SkyObject& object);
    /// Of the Sun, with room for the camera.
    static double SunRadius();

private:
    /// What has to be seen of an object's way round the Sun: its orbit. A comet's may reach a
    /// thousand times farther out than the comet is: then only what lies between the two.
    static double WayRadius(Sky::SkyObject& object);
    /// Radius of the largest orbit round the body; 0 without moons.
    static double OutermostMoon(const Sky::SolarObject* body);
    /// How far the camera can go from a planet without getting into the Sun.
    static double RoomBeforeSun(Sky::SkyObject& object);

    // How much of the screen's shorter side a body or orbit fills at the limits
    float maxObjectSizeCoefForPlanetStage0_ = 1.9f, maxObjectSizeCoefForStage0_ = 1.5f;
    float maxObjectSizeCoefForMoonStage0_ = 2.4f;  // its map carries nearer
    float minObjectSizeCoefForStage0_ = 0.1f, minObjectSizeCoefForStage0Stationar_ = 0.3f;
    float maxObjectSizeCoef_ = 1.2f, minObjectSizeCoef_ = 0.15f;
    float maxOrbitSizeCoef_ = 0.8f, minOrbitSizeCoef_ = 0.5f;
};

}  // namespace Corvane::Kelvara2
