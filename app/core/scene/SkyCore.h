#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/core/scene/SpeedRange.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/math/Quaternion.h"
#include "engine/scene/Component.h"
#include "foundation/numbers/Vector3D.h"

namespace Corvane::Sky {
class SkyObject;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

class IFarSky;
class IShownEvent;
class IStarField;
class Navigator;
class SelectionScript;
class SkyViewerScript;
class SolarScript;

/// Holds the main scene together: it fills the catalogue, lets the sky ask for camera, observer and
/// selection, and moves everything in each frame. Its static members are how components of the
/// scene find each other; they are set before any other component starts.
class SkyCore : public Engine::Component {
    ENGINE_CLASS(SkyCore)
public:
    static Engine::Ref<SkyCore> Instance;
    static std::shared_ptr<Navigator> navigator;
    static Engine::Ref<SkyViewerScript> skyViewer;
    static Engine::Ref<SolarScript> solar;
    static Engine::Ref<SelectionScript> selection;
    static Engine::Ref<IStarField> starsScript;
    static Engine::Ref<IFarSky> farSky;

    static constexpr float galacticToElliptic = 60.1923f;
    /// How the Milky Way is turned in the scene.
    static Engine::Quaternion GalaRotation();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    // The flight from interstellar space to the Sun, at the start

    bool InitialFlight() const { return initialFlight_; }
    void SetInitialFlight(bool running);
    Engine::Event<bool> InitialFlightChanged;
    /// The person takes over: the camera stays where it is.
    static void BreakInitialFlight();

    void SelectEarth();
    void SelectSun();

    /// Selected, followed or shown by the information panel.
    static bool IsBusy(const Sky::SkyObject* object);
    /// From the camera to the body, in Earth radii.
    static double InfoTargetDistance(const Sky::SolarObject& object);
    static void InitRotation();

    /// Fits dates, orrery scale and stars to the selected object.
    void OnSelectionUpdated();

    // Astronomical events: see `EventViews`

    /// Shows an event behind a black picture.
    void OnShowEvent(std::shared_ptr<IShownEvent> event);
    void EventSelection(IShownEvent& event);
    static bool RaySphereIntersection(const MathLib::Vector3D& rayPos,
                                      const MathLib::Vector3D& rayDir,
                                      const MathLib::Vector3D& spherePos, double radius,
                                      MathLib::Vector3D& hit);

    // The range of time speeds: see `SpeedRange`

    void UpdateSpeedForCurrentView(bool immediately) { speed_.UpdateForCurrentView(immediately); }
    void UpdateSpeedForCurrentViewImmediately() { UpdateSpeedForCurrentView(true); }
    void UpdateSpeedForStar(Sky::SkyObject* star, bool immediately) {
        speed_.UpdateForStar(star, immediately);
    }
    void UpdateSpeedForNaturalObject(Sky::SolarObject& followObject, bool immediately) {
        speed_.UpdateForNaturalObject(followObject, immediately);
    }
    void UpdateSpeedForArtificialObject(Sky::SolarObject& followObject, bool immediately) {
        speed_.UpdateForArtificialObject(followObject, immediately);
    }
    void SetSpeed(double newSpeed, bool immediately, const std::string& reason = {}) {
        speed_.Set(newSpeed, immediately, reason);
    }
    bool blockSpeed = false;

    // Scene data, for diagnosis

    /// A body's tag: lines of selected spacecraft are drawn around it.
    std::string TrajectoryParentTest;
    bool TrajectoryAlphaOneForInspector = false;
    bool LogSelectedObjectTrajectoryAlphaForInspector = false;
    bool LogSpeedForInspector = false;

private:
    // Set-up
    void SetUp();
    void Begin();
    /// Tells people that there will be no sky.
    void Fail(const std::string& reason);
    void InstallVisualState();
    void FillCatalogue();
    void InstallSkyHooks();
    void ConnectCalendar();
    void SetShaderDefaults();
    void FindSceneParts();
    void PreloadShaders();

    // The steps of a frame
    void SetScatteringKeyword();
    void EndInitialFlight();
    void UpdateDeviceParams();
    void UpdateClock();
    void UpdateRealPositions();
    void UpdatePositions();
    void UpdateTrajectoryParent();

    bool initialFlight_ = false;
    Sky::SolarObject* prevTrajectoryParent_ = nullptr;
    Sky::SolarObject* prevSelected_ = nullptr;
    SpeedRange speed_;
    int lastScreenWidth_ = 0, lastScreenHeight_ = 0;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
