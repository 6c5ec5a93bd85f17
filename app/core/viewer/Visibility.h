#pragma once

#include "app/core/viewer/FrameTable.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class MissionSolarObject;
class SkyObject;
class SolarObject;
struct SolarOrbit;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class SkyViewerScript;

/// How large objects are on the viewer's screen, and which are worth showing. Lengths are Earth
/// radii, sizes on the screen pixels.
class Visibility {
public:
    using MissionSolarObject = Sky::MissionSolarObject;
    using SkyObject = Sky::SkyObject;
    using SolarObject = Sky::SolarObject;
    using Vector3D = MathLib::Vector3D;

    explicit Visibility(SkyViewerScript& viewer) : viewer_(viewer) {}

    // Computed once a frame and object

    float PixelSize(SkyObject& object);
    float PixelOrbitSize(SkyObject& object);
    double SurfaceRadius(SkyObject& object);
    /// Whether it is worth showing, wherever on the screen or beside it.
    bool IsVisible(SkyObject& object);
    /// To be called when sizes change in the middle of a frame.
    void Invalidate();

    static double GetSurfaceRadius(SkyObject* object);
    double OrbitRadius(SkyObject& object);
    static bool IsFixedRadiusOrbit(const Sky::SolarOrbit& orbit);

    /// `useSelection`: what is selected or followed always counts as visible.
    bool GetVisibility(SkyObject& object, bool useSelection);
    /// Whether some part of a disc touches the screen.
    bool GetVisibility(const Vector3D& direction, double pixelSize);
    bool GetScreenVisibility(SkyObject& object);
    /// Whether it lies in the cone around the view, without regard to its size.
    bool GetFastVisibility(SkyObject& object);
    /// Selected, followed or belonging to what is selected.
    bool IsNeeded(SkyObject& object);

    // Detail of its maps

    int LODNumber(SolarObject& object);
    float LODCoef(SolarObject& object, int minLOD, int maxLOD);

private:
    float ComputePixelSize(SkyObject& object);
    float ComputePixelOrbitSize(SkyObject& object);
    double MissionOrbitRadius(MissionSolarObject& mission);
    bool IsMissionVisible(MissionSolarObject& mission);
    /// Whether it would sit on a planet's picture.
    bool IsOnPlanet(const SolarObject& mission);
    bool IsBodyVisible(SkyObject& object);
    bool IsInsideBody(SkyObject& object);
    /// Height on the screen of a sphere.
    float PixelsOf(double radius, double distance) const;
    double DistanceTo(const SkyObject& object) const;
    Vector3D DirectionTo(SkyObject& object) const;

    SkyViewerScript& viewer_;
    FrameTable<float> pixelSizes_, pixelOrbitSizes_;
    FrameTable<double> surfaceRadii_;
    FrameTable<bool> visible_;
};

}  // namespace Corvane::Kelvara2
