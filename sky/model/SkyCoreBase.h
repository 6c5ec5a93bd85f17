#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/math/Matrix4x4.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Astronomy {
class OrbitCache;
}

namespace Corvane::Sky {

class BaseSurface;
class ITrajectoryObject;
class IViewer;
class MissionSolarObject;
class OrbitBuilder;
class SkyObject;
class SolarObject;
struct MissionData;

/// Where there is no viewer, using it is an error with a name: a damaged scene has none.
class ViewerPointer {
public:
    explicit ViewerPointer(IViewer* viewer) : viewer_(viewer) {}
    IViewer& operator*() const;
    IViewer* operator->() const { return &**this; }
    operator IViewer*() const { return viewer_; }

private:
    IViewer* viewer_;
};

/// What the sky's objects need of areas that stand on them. Their owners install the functions each
/// time the layer starts, and its end empties them. Main thread.
class SkyCoreBase {
public:
    static SkyCoreBase& Instance();

    // The scene core: the camera, the observer and the selection.

    Engine::MultiFunction<MathLib::Vector3D()> GetNavigatorPosition;
    Engine::MultiFunction<MathLib::Vector3D()> GetNavigatorCenter;
    Engine::MultiFunction<MathLib::QuaternionD()> GetNavigatorLookRotation;
    Engine::MultiFunction<IViewer*()> GetViewer;
    Engine::MultiFunction<SkyObject*()> GetSelectedObject;
    Engine::MultiFunction<bool()> GetProjectionHighQuality;
    Engine::Event<BaseSurface*> OnSurfaceEnabled, OnSurfaceDisabled;
    // For the layers of spacecraft. Without one, objects do without the service, here and below.
    std::function<std::string(MissionSolarObject* mission)> ModelTag;
    std::function<float(SkyObject& object)> FlyShift;

    /// The missions: who makes the flight for the record's kind of orbit. Never null.
    std::function<std::unique_ptr<OrbitBuilder>(const MissionData& mission)> GetOrbitBuilder;

    // The line drawing. Whoever installs the first calls it for the objects that are in the
    // registry already, too.
    std::function<std::unique_ptr<ITrajectoryObject>(SolarObject& object)> MakeTrajectoryObject;
    std::function<std::unique_ptr<ITrajectoryObject>(Astronomy::OrbitCache& orbit, double radius)>
        MakeOrbitTrajectoryObject;
    /// Scales the line that is drawn in this viewer, if there is one.
    std::function<void(ITrajectoryObject& source, IViewer& viewer, float scale)> SetTrajectoryScale;

    // How far surfaces and stars have faded for the information view; 1 is fully there. Their
    // renderers write them.
    float surfaceInfoFade = 1;
    float starInfoFade = 1;

    // The answers of the scene core's functions. One that nobody installed is an error with its
    // name; `Viewer` may be looked at without one.

    static MathLib::Vector3D NavigatorPosition();
    static MathLib::Vector3D NavigatorCenter();
    static MathLib::QuaternionD NavigatorLookRotation();
    static ViewerPointer Viewer();
    static SkyObject* SelectedObject();
    static bool ProjectionHighQuality();

    static void SurfaceEnabled(BaseSurface* surface);
    static void SurfaceDisabled(BaseSurface* surface);

    /// Selected, followed or shown in the information view: its data must stay loaded.
    static bool IsBusy(SkyObject* object);

    /// What shaders get as "mvp1": the matrix from an object to the screen for a camera at
    /// `observer`, computed in double precision and divided by its largest element. Depth runs from
    /// 0 at `near` to 1 at `near + farmnear`; the camera looks along its +z; vectors are columns.
    static void UpdateMatrix(Engine::Matrix4x4& mvp1, const MathLib::Vector3D& observer,
                             const Engine::Matrix4x4& objectMatrix, double near, double farmnear);
};

}  // namespace Corvane::Sky
