#pragma once

#include "engine/core/Event.h"
#include "engine/math/Matrix4x4.h"
#include "foundation/QuaternionD.h"
#include "foundation/Vector3D.h"

namespace Corvane::Sky {

class BaseSurface;
class IViewer;
class SkyObject;

/// Through this the sky asks for the camera, the observer and the selection. The scene core adds
/// its functions each time the layer starts; its end removes them. Main thread.
class SkyCoreBase {
public:
    static SkyCoreBase& Instance();

    Engine::MultiFunction<MathLib::Vector3D()> GetNavigatorPosition;
    Engine::MultiFunction<MathLib::Vector3D()> GetNavigatorCenter;
    Engine::MultiFunction<MathLib::QuaternionD()> GetNavigatorLookRotation;
    Engine::MultiFunction<IViewer*()> GetViewer;
    Engine::MultiFunction<SkyObject*()> GetSelectedObject;
    Engine::MultiFunction<bool()> GetProjectionHighQuality;
    Engine::Event<BaseSurface*> OnSurfaceEnabled, OnSurfaceDisabled;

    // The answers of these functions. One that nobody installed is an error with its name, but
    // `Viewer` is null then.

    static MathLib::Vector3D NavigatorPosition();
    static MathLib::Vector3D NavigatorCenter();
    static MathLib::QuaternionD NavigatorLookRotation();
    static IViewer* Viewer();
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
