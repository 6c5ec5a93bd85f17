/*
 * Builds the sky when the scene starts and drives it from then on. OnCreate fills the catalogue,
 * installs the functions through which lower layers ask for navigator, viewer and selection, and
 * finds the scene's nodes; OnStart relies on those nodes to begin the first flight. A frame then
 * moves time on, places the bodies and lets the camera follow. The static references are the state
 * shared with the rest of the app, filled during set-up and emptied on a reset. Selections and
 * calendar events arrive as callbacks and change limits, sizes and views.
 */
#include "app/core/scene/SkyCore.h"

#include <fmt/format.h>

#include "app/core/camera/CameraManager.h"
#include "app/core/content/PathManagerTune.h"
#include "app/core/content/PreloadedShaders.h"
#include "app/core/navigator/Navigator.h"
#include "app/core/quality/FeatureAvailability.h"
#include "app/core/scene/EventViews.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/stars/IFarSky.h"
#include "app/core/stars/IStarField.h"
#include "app/core/startup/StartFailure.h"
#include "app/core/state/States.h"
#include "app/core/time/DateLimits.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/render/Shader.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/AssetBundleLoader.h"
#include "sky/model/InfoState.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/VisualState.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/render/bodies/SkySceneObject.h"
#include "sky/render/bodies/TransparentSorter.h"
#include "sky/render/lines/SolarTrajectoryObject.h"
#include "sky/render/trajectories/Trajectory.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/Styles.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::SkyCore, "SkyCore")

using Engine::Node;
using Engine::Shader;
using MathLib::Vector3D;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SolarObject;

Engine::Ref<SkyCore> SkyCore::Instance;
std::shared_ptr<Navigator> SkyCore::navigator;
Engine::Ref<SkyViewerScript> SkyCore::skyViewer;
Engine::Ref<SolarScript> SkyCore::solar;
Engine::Ref<SelectionScript> SkyCore::selection;
Engine::Ref<IStarField> SkyCore::starsScript;
Engine::Ref<IFarSky> SkyCore::farSky;

void SkyCore::Describe(Engine::ClassBuilder<SkyCore>& c) {
    c.SetupOrder(-900).FrameOrder(-800);
    c.Field("TrajectoryParentTest", &SkyCore::TrajectoryParentTest)
        .Field("blockSpeed", &SkyCore::blockSpeed)
        .Field("TrajectoryAlphaOneForInspector", &SkyCore::TrajectoryAlphaOneForInspector)
        .Field("LogSelectedObjectTrajectoryAlphaForInspector",
               &SkyCore::LogSelectedObjectTrajectoryAlphaForInspector)
        .Field("LogSpeedForInspector", &SkyCore::LogSpeedForInspector);
}

namespace {

// The constant exists only so that its initializer runs as the program loads and registers the
// reset. Statics outlive a run, and without this the next one would start with references to the
// last one's scene.
[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] {
        SkyCore::Instance = nullptr;
        SkyCore::navigator = nullptr;
        SkyCore::skyViewer = nullptr;
        SkyCore::solar = nullptr;
        SkyCore::selection = nullptr;
        SkyCore::starsScript = nullptr;
        SkyCore::farSky = nullptr;
    });
    return true;
}();

void SetGlobalKeyword(const std::string& keyword, bool on) {
    if (on)
        Shader::EnableGlobalKeyword(keyword);
    else
        Shader::DisableGlobalKeyword(keyword);
}

/// How far the ground around a landed spacecraft has come in: it goes with the camera's flight.
float FlyShift(const SkyObject& object) {
    // Leaving the object, the value falls as the flight proceeds: at 0.25 of the way it is 0.75.
    // Arriving at it, the value rises with the progress. It is 1 for a flight that starts and ends
    // at the same object, and 0 for objects that are neither followed now nor were before.
    CameraManager& camera = *SkyCore::skyViewer->cameraManager;
    const FollowEntry& previous = SkyCore::skyViewer->PrevFollowTaggedObject();
    const bool wasFollowed = previous && previous->SkyObj == &object;
    if (SkyCore::skyViewer->FollowObject() != &object)
        return wasFollowed ? 1 - camera.FlyProgress() : 0;
    const SkyObject* to = camera.FlyToObject();
    if (wasFollowed || (to == &object && camera.FlyFromObject() == to))
        return 1;
    return to && to != &object ? 0 : camera.FlyProgress();
}

/// The Sun is a star for whoever looks from far outside.
bool IsSunPoint() {
    // With nothing followed the Sun is a point too. The same goes for stars and whatever lies
    // beyond the planets; at the Sun itself the camera's distance decides.
    const FollowEntry& followed = SkyCore::skyViewer->FollowTaggedObject();
    if (!followed || followed->Tag == "star" ||
        SkyObjectExtensions::IsBeyondPlanets(followed->SkyObj))
        return true;
    return followed->SkyObj == Objects::sun() &&
           SkyCore::skyViewer->cameraManager->CameraDistance() >=
               CameraLimits::DISTANCE_SUN_STAR_MIN;
}

/// Whether spacecraft and satellites move: the full orrery doesn't show them.
bool WithArtificialObjects() {
    // Only the exact end of the change counts: at a progress of 0.9 they still move.
    return Objects::Instance().FakeSizeProgress() != 1;
}

/// The body whose own orrery scale counts for the object: a moon's is that of its planet.
SolarObject* OrreryCentre(SkyObject* object) {
    // A planet stands for itself and a moon for its planet, so Io gets Jupiter's scale. Other
    // kinds of objects, and null, give null.
    auto* body = dynamic_cast<SolarObject*>(object);
    if (!body || body->type() != Sky::SkyObjectType::Planet || !body->IsMoon)
        return body && body->type() == Sky::SkyObjectType::Planet ? body : nullptr;
    // The parent is asked for at the shown date and comes as a base object, so the list is
    // searched for the solar object that holds it. If none does, the moon stands for itself.
    const Sky::BaseSolarObject* parent = body->baseObject->Parent(Sky::ShownJD());
    for (SolarObject* other : Objects::Instance().solarObjects)
        if (other->baseObject.get() == parent)
            return other;
    return body;
}

template <class T>
Engine::Ref<T> FindPart(const char* path, const char* className) {
    // Logs a missing part but doesn't throw, so that FindSceneParts can look for the others as
    // well and the log names whatever is absent.
    const Node* node = Node::FindGlobal(path);
    T* part = node ? node->Get<T>() : nullptr;
    if (!part)
        Engine::Log::Error(
            fmt::format("SkyCore: the scene needs a node \"{}\" with a {}", path, className));
    return part;
}

}  // namespace

Engine::Quaternion SkyCore::GalaRotation() {
    using Engine::Quaternion;
    // Engine quaternions take degrees here, unlike QuaternionD in EventViews. Rotations don't
    // commute, so the factors must keep their order.
    const Engine::Vector3 x(1, 0, 0), z(0, 0, 1);
    return Quaternion::AngleAxis(270 - galacticToElliptic, z) * Quaternion::AngleAxis(180, x) *
           Quaternion::AngleAxis(-3.5f, x);
}

// Set-up

void SkyCore::OnCreate() {
    try {
        // An exception from any step ends on the loading screen with its text, rather than leaving
        // the engine's callback.
        SetUp();
    } catch (const std::exception& error) {
        Fail(error.what());
    }
}

void SkyCore::SetUp() {
    // Comes first, since the static functions of this class reach the object through it.
    Instance = this;
    KelvaraTimeManager::Instance();  // Before anything reads the clock.
    Dispatcher::Instance()->Ensure();
    PathManagerTune::Init();
    InstallVisualState();
    FillCatalogue();
    InstallSkyHooks();
    ConnectCalendar();
    SetShaderDefaults();
    // The hooks installed above read this reference when they are called, not when they are
    // installed, so it can be made after them. It has to exist before the first frame writes its
    // jd.
    navigator = std::make_shared<Navigator>();
    // Nobody has said where he stands: figures are those for the Earth's centre, as almanacs have
    // them.
    navigator->GetObserver()->SetCurrentLocation(
        {.Altitude = -1000 * Astronomy::AstroConstants::EarthRadiusKM});
    // Gives the navigator a valid date until UpdateClock takes over.
    navigator->jd = KelvaraTimeManager::Instance().JD();
    Sky::Trajectory::AppearingViaAlpha = true;
    FindSceneParts();
    PreloadShaders();
}

void SkyCore::InstallVisualState() {
    Sky::VisualState& state = Sky::VisualState::Current();
    state.SupportStarTwinkle = FeatureAvailability::SupportStarTwinkle;
    state.SupportStarTrails = FeatureAvailability::SupportStarTrails;
    state.SupportPreloadSelectedObject = FeatureAvailability::SupportPreloadSelectedObject;
    state.SupportHiEarth = FeatureAvailability::SupportHIEarth;
    // A function and not a value, so a change of units is seen at the next question.
    state.ShowMiles = [] { return States::isImperial; };
    state.StarCoronaResolution = FeatureAvailability::StarCoronaResolution;

    Styles& styles = Styles::Instance();
    // An empty default key means that the caller has none, and the lookup with one key is used.
    state.GetColorByKey = [&styles](const std::string& key, const std::string& defaultKey) {
        return defaultKey.empty() ? styles.ColorByKey(key) : styles.ColorByKey(key, defaultKey);
    };
    subscriptions_.push_back(styles.OnModeChanged.Add(Sky::VisualState::StyleChanged));
}

// Fills the lists in an order that later steps rely on: the Sun, Earth and Moon are checked right
// after the solar objects, before anything here dereferences them.
void SkyCore::FillCatalogue() {
    Sky::InstallTrajectoryHooks();
    Sky::SatelliteSolarObject::UseOrbitTrajectory() = false;
    Objects& objects = Objects::Instance();
    objects.FillStars();
    objects.FillConstellations();
    objects.FillDeepSpaceObjects();
    objects.FillSolarObjects();
    // Throwing here leads through OnCreate to the loading screen, with this text as the reason.
    if (!Objects::sun() || !Objects::earth() || !Objects::moon())
        throw Engine::FormatError("the catalogue has no Sun, Earth or Moon");
    objects.FillNinth();
    objects.FillSatellitesEmpty();
    objects.FillMissionsFromProvider(Sky::MissionDataProvider::Instance());
    Sky::SatellitesCollection::LoadCategoryForced(SolarScript::MainCategoryName(), true, false);
    Objects::moon()->IsMoon = true;
    // The body is asked again whenever it matters, because the answer changes with the camera's
    // distance.
    Objects::sun()->IsPointCustom = IsSunPoint;
}

void SkyCore::InstallSkyHooks() {
    // These functions capture no nodes. They read the static references at the time of the call,
    // so they can be installed before FindSceneParts has filled them, as long as nobody calls the
    // sorter earlier.
    Sky::SkySceneObject::getSorter() = [] {
        return skyViewer->cameraManager->lens.MainCamera->GetNode()->Get<Sky::TransparentSorter>();
    };

    Sky::SkyCoreBase& sky = Sky::SkyCoreBase::Instance();
    // Collects the subscriptions in the component, which holds them for as long as it needs the
    // hooks.
    const auto keep = [this](Engine::Subscription subscription) {
        subscriptions_.push_back(std::move(subscription));
    };
    keep(sky.GetNavigatorCenter.Add([] { return navigator->Center(); }));
    keep(sky.GetNavigatorPosition.Add([] { return navigator->Position(); }));
    keep(sky.GetNavigatorLookRotation.Add([] { return navigator->LookRotation(); }));
    // Tests the reference, since the question may come before the scene's parts are found; the
    // answer is null then.
    keep(sky.GetSelectedObject.Add(
        [] { return selection ? selection->SelectedObject() : nullptr; }));
    keep(sky.GetProjectionHighQuality.Add([] { return false; }));
    keep(sky.GetViewer.Add([]() -> Sky::IViewer* { return skyViewer.Get(); }));
    keep(sky.OnSurfaceEnabled.Add(
        [](Sky::BaseSurface*) { Engine::Log::Info("SkyCoreBase delegate OnSurfaceEnabled"); }));
    keep(sky.OnSurfaceDisabled.Add(
        [](Sky::BaseSurface*) { Engine::Log::Info("SkyCoreBase delegate OnSurfaceDisabled"); }));

    // Plain assignments, not subscriptions: a later assignment replaces these functions.
    Sky::SkyCoreBase::Instance().FlyShift = FlyShift;
    Sky::SkyCoreBase::Instance().ModelTag = [](Sky::MissionSolarObject* mission) {
        // A mission without a model gets an empty tag.
        return Sky::MissionDataProvider::Instance().GetModel(*mission).value_or("");
    };
}

void SkyCore::ConnectCalendar() {
    // The calendar may keep the function longer than this component lives. The reference is tested
    // at each event, and one that comes too late is dropped.
    const Engine::Ref<SkyCore> self(this);
    SceneLinks::Current().ConnectCalendar([self](std::shared_ptr<IShownEvent> event) {
        if (self)
            self->OnShowEvent(std::move(event));
    });
}

void SkyCore::SetShaderDefaults() {
    // Global keywords keep their state until someone changes it, so both halves of a pair are set:
    // night mode starts with OFF enabled and ON disabled.
    SetGlobalKeyword("BLUR_ON", false);
    SetGlobalKeyword("DARKEN_ON", false);
    SetGlobalKeyword("NIGHTMODE_OFF", true);
    SetGlobalKeyword("NIGHTMODE_ON", false);
    Shader::SetGlobalInt("_ProjectionQuality", 0);
}

void SkyCore::FindSceneParts() {
    skyViewer = FindPart<SkyViewerScript>("SkyViewer", "SkyViewerScript");
    solar = FindPart<SolarScript>("Sky/Solar", "SolarScript");
    selection = FindPart<SelectionScript>("Selection", "SelectionScript");
    // The star field and the far sky are optional: without their nodes the references stay null,
    // and OnSelectionUpdated tests them before use.
    if (const Node* stars = Node::FindGlobal("Stars"))
        starsScript = stars->Get<IStarField>();
    if (const Node* behind = Node::FindGlobal("FarSky"))
        farSky = behind->Get<IFarSky>();
    // The frame and the reactions use these three without testing them, so a scene that lacks one
    // must not start.
    if (!skyViewer || !solar || !selection)
        throw Engine::FormatError("the scene lacks one of its main nodes");
    subscriptions_.push_back(selection->UpdateSelection.Add([this] { OnSelectionUpdated(); }));
}

void SkyCore::Fail(const std::string& reason) {
    LoadingScreen::GiveUp(*GetNode()->GetScene(), reason);
}

void SkyCore::PreloadShaders() {
    // Loading them is all that is wanted.
    AssetBundleLoader::LoadAsset<PreloadedShaders>(
        Utils::StreamingAssetBundlePath() + "/PreloadShaders.bundle", "PreloadShaders",
        [](const Engine::Ref<Engine::Asset>&) {});
}

void SkyCore::OnStart() {
    try {
        Begin();
    } catch (const std::exception& error) {
        Fail(error.what());
    }
}

void SkyCore::Begin() {
    Engine::Time::SetTargetFrameRate(60);
    // The viewer and the solar script are initialized before the first selection, which already
    // makes use of them.
    skyViewer->Init();
    solar->Init();
    // The flight that follows heeds the sizes of the view that people left.
    Objects::Instance().SetFakeSizeProgress(States::isOrreryMode ? 1 : 0);
    // The flag goes up before the Sun is selected, so whatever the selection sets off already
    // finds the first flight running.
    SetInitialFlight(true);
    selection->SetSelectedObject(Objects::sun());
    KelvaraTimeManager::Instance().IsOptimal(true);
    if (Node* galaxy = Node::FindGlobal("Sky/Gala"))
        galaxy->SetRotation(GalaRotation());
    // Its line is drawn around the Sun, not around the middle between it and Charon.
    SolarObject* pluto = Objects::Instance().SolarObjectByTag("Pluto");
    if (pluto && pluto->TrajectoryObject)
        pluto->TrajectoryObject->SetTrajectoryParent(Objects::sun()->baseObject.get());
}

void SkyCore::OnDestroy() {
    Sky::ObjectsDB::CloseDB();
    Localization::SetLocalizationMapper(nullptr);
}

// The frame

void SkyCore::OnFrame() {
    // The order is fixed by the data. UpdateClock writes the navigator's jd, which both passes
    // over the positions read. The real positions must be current before the viewer picks its zero
    // point, and UpdatePositions places the bodies relative to that point. Only then can the
    // followed object and the speed be brought up to date.
    SetScatteringKeyword();
    EndInitialFlight();
    UpdateDeviceParams();
    UpdateClock();
    UpdateRealPositions();
    skyViewer->UpdateZeroPoint();
    UpdatePositions();
    skyViewer->UpdateFollowedObject(0);
    UpdateSpeedForCurrentView(false);
    UpdateTrajectoryParent();
}

void SkyCore::SetScatteringKeyword() {
    // Static, so that the string isn't built anew in each frame. The keyword itself is set each
    // time, which lets a change of quality take effect at once.
    static const std::string keyword = "SCATTERING_IN_PIXEL";
    SetGlobalKeyword(keyword, FeatureAvailability::SupportAtmosphereScatteringInPixel());
}

void SkyCore::EndInitialFlight() {
    // The flag is tested first, so once the first flight is over the camera is no longer asked.
    if (initialFlight_ && !skyViewer->cameraManager->Flying())
        SetInitialFlight(false);
}

void SkyCore::UpdateDeviceParams() {
    const int width = Engine::Screen::Width(), height = Engine::Screen::Height();
    // The shader parameters depend on the size of the screen and are sent again only when it
    // changes, for instance when the device is turned.
    if (width == lastScreenWidth_ && height == lastScreenHeight_)
        return;
    lastScreenWidth_ = width;
    lastScreenHeight_ = height;
    Shader::SetGlobalVector("_DeviceScreenParams",
                            {float(width), float(height), Device::Aspect(), Utils::PixelScale(1)});
}

void SkyCore::UpdateClock() {
    navigator->jd = Sky::TimeManager::Instance().Update();
}

void SkyCore::UpdateRealPositions() {
    Objects::Instance().UpdateRealPositions(navigator->jd, WithArtificialObjects());
}

void SkyCore::UpdatePositions() {
    Objects::Instance().UpdatePositions(skyViewer->ZeroPoint(), navigator->jd,
                                        WithArtificialObjects());
}

void SkyCore::UpdateTrajectoryParent() {
    auto* mission = dynamic_cast<Sky::MissionSolarObject*>(selection->SelectedObject());
    if (!mission)
        return;
    // An empty test field gives null, which SetTrajectoryParent takes as the object's own parent.
    // A tag in the field forces another body.
    SolarObject* parent = TrajectoryParentTest.empty()
                              ? nullptr
                              : Objects::Instance().SolarObjectByTag(TrajectoryParentTest);
    // Both are compared, because a new mission needs its parent set even when the parent is the
    // same as before.
    if (parent == prevTrajectoryParent_ && mission == prevSelected_)
        return;
    prevTrajectoryParent_ = parent;
    prevSelected_ = mission;
    if (mission->TrajectoryObject)
        SceneLinks::Current().SetTrajectoryParent(
            *mission->TrajectoryObject, parent ? parent->baseObject.get() : nullptr, true);
}

// The first flight

void SkyCore::SetInitialFlight(bool running) {
    // Listeners hear of changes only, so repeated calls are harmless. The field is written before
    // the event is raised, and a listener that asks for it gets the new state.
    if (running == initialFlight_)
        return;
    initialFlight_ = running;
    InitialFlightChanged.Raise(running);
}

// Ends the first flight early so that something else can take the camera. Does nothing without a
// scene or once that flight is over.
void SkyCore::BreakInitialFlight() {
    if (!Instance || !Instance->InitialFlight())
        return;
    // Lowered first, so that EndInitialFlight doesn't report the same end again.
    Instance->SetInitialFlight(false);
    CameraManager& camera = *skyViewer->cameraManager;
    if (camera.CameraDistance() > CameraLimits::DISTANCE_SUN_STAR_MIN)
        skyViewer->UpdateFollowedObject(1);
    // Neither a distance nor a rotation is given: the camera is fixed where the flight has brought
    // it.
    camera.FixCamera({}, {}, true);
    // Between the Sun's limit and the distance from which it is a star no stage would fit.
    if (camera.CameraDistance() > camera.limits.MaxDistance)
        camera.FixCamera(camera.limits.MaxDistance, {}, true);
}

void SkyCore::SelectEarth() {
    // Must come before the selection: called after it, it would stop the flight that the selection
    // has just begun.
    BreakInitialFlight();
    selection->SetSelectedObject(Objects::earth());
}

void SkyCore::SelectSun() {
    BreakInitialFlight();
    selection->SetSelectedObject(Objects::sun());
}

// Reactions

void SkyCore::OnSelectionUpdated() {
    SkyObject* selected = selection->SelectedObject();
    // What the orrery hides has no size there, and the camera no place to go.
    const bool inOrrery = States::isOrreryMode || Objects::Instance().FakeSizeProgress() != 0;
    IMainScreen* screen = IMainScreen::Current();
    // Switched at once and not animated, so that the sizes are right for the rest of this reaction
    // and for the camera.
    if (screen && inOrrery && selected && !SkyObjectExtensions::IsEnabledInOrrery(selected))
        screen->SetOrreryMode(false, true);
    // A selection that brings its own time leaves the limits alone here; otherwise they follow the
    // new object.
    if (!selection->targetSelectTime) {
        const DateLimits limits(selected);
        KelvaraTimeManager::Instance().SetJDLimits(limits.from, limits.to);
    }
    const SolarObject* centre = OrreryCentre(selected);
    // Shared by the solar objects. It goes back to 1 when the selection has no planet to scale by,
    // so that the last planet's scale doesn't linger.
    SolarObject::MainFakeGlobalScale() = centre ? centre->FakeGlobalScale() : 1;
    const bool isStar = selected && selected->type() == Sky::SkyObjectType::Star;
    if (starsScript)
        starsScript->UpdateSelectedStar(isStar ? selected : nullptr);
    if (farSky)
        farSky->UpdateSelected(selected);
}

void SkyCore::OnShowEvent(std::shared_ptr<IShownEvent> event) {
    Engine::Log::Info("SkyCore.OnShowEvent");
    // The jump runs behind the fade, perhaps after this call has returned. The lambda therefore
    // holds its own share of the event, which keeps it alive until then.
    skyViewer->JumpBehindFade([this, event] { EventSelection(*event); });
}

void SkyCore::EventSelection(IShownEvent& event) {
    EventViews::Show(event);
}

bool SkyCore::RaySphereIntersection(const Vector3D& rayPos, const Vector3D& rayDir,
                                    const Vector3D& spherePos, double radius, Vector3D& hit) {
    return EventViews::RaySphereIntersection(rayPos, rayDir, spherePos, radius, hit);
}

// Questions

bool SkyCore::IsBusy(const SkyObject* object) {
    const Sky::InfoState& info = Sky::InfoState::Current();
    // The information panel counts with both its present and its previous object, since the old
    // one may still be needed while the panel changes. A null argument counts as busy when one of
    // the four is null.
    return object == selection->SelectedObject() || object == skyViewer->TrackedObject() ||
           object == info.skyObject || object == info.prevSkyObject;
}

double SkyCore::InfoTargetDistance(const SolarObject& object) {
    return Vector3D::Distance(object.position, skyViewer->Position());
}

void SkyCore::InitRotation() {
    // Both upright positions are ruled out before automatic rotation is switched on, so the device
    // can't turn into one of them.
    Engine::Screen::AllowedRotations() = {.portrait = false, .portraitUpsideDown = false};
    Engine::Screen::SetOrientation(Engine::ScreenOrientation::AutoRotation);
}

}  // namespace Corvane::Kelvara2
