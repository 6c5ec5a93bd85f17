#include "app/core/scene/EventViews.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/calendar/IShownEvent.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/IMainScreen.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/DateLimits.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2::EventViews {

namespace Log = Engine::Log;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::MissionSolarObject;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SkyObjectType;
using Sky::SolarObject;
using Sky::TimeManager;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double LandingTolerance = 1;    // days between an event's date and the landing itself
constexpr double SecondsOfEvent = 10;     // in which an event passes
constexpr double RealTime = 1 / 86400.0;  // days a second: some dive into their world soon
constexpr double SizeOfCraft = 0.5;       // on the screen
constexpr double TenDegrees = 10 * MathEx::Deg2Rad;
constexpr const char* MissionPrefix = "10";  // of the ids of spacecraft

/// Where the camera goes for an event. What is missing stays as it is.
struct View {
    std::optional<double> distance{};
    std::optional<QuaternionD> rotation{};
    std::optional<double> speed{};  // of time, in days a second
};

bool IsAny(IShownEvent& event, std::initializer_list<EventType> kinds) {
    return std::any_of(kinds.begin(), kinds.end(),
                       [&](EventType kind) { return event.IsOfType(kind); });
}

bool IsSolarEclipse(IShownEvent& event) {
    return IsAny(event, {EventType::SolarEclipse, EventType::TotalSolarEclipse});
}

bool IsLunarEclipse(IShownEvent& event) {
    return IsAny(event, {EventType::LunarEclipse, EventType::PartialLunarEclipse,
                         EventType::PenumbralLunarEclipse});
}

bool IsMoonPhase(IShownEvent& event) {
    return IsAny(event, {EventType::FirstQuarterMoon, EventType::LastQuarterMoon,
                         EventType::NewMoon, EventType::FullMoon});
}

/// Positions of planets among the stars
bool IsAspect(IShownEvent& event) {
    return IsAny(event, {EventType::Conjunction, EventType::Opposition, EventType::Elongation});
}

Vector3D PositionOf(SkyObject* object, double jd) {
    auto* body = dynamic_cast<SolarObject*>(object);
    return body ? body->baseObject->GetHeliocentricEclipticPosition(jd, false) : Vector3D::zero;
}

Vector3D Direction(SkyObject* from, SkyObject* to, double jd) {
    return (PositionOf(to, jd) - PositionOf(from, jd)).normalized();
}

/// The distance at which a radius fills that share of the screen.
double Fill(double radius, double share) {
    return radius / (share * SkyCore::skyViewer->ShorterTan());
}

void SetOrreryMode(bool on) {
    if (IMainScreen* screen = IMainScreen::Current())
        screen->SetOrreryMode(on, true);
}

/// Some craft end inside their world, which is empty from there.
double LastDateOutside(SkyObject* mission, double jd) {
    constexpr double Outside = 1.05;  // radii; giants are flattened
    constexpr double Minute = 1 / 1440.0;
    SolarObject* world = SkyObjectExtensions::GetParent(mission, jd);
    if (!world || SkyObjectExtensions::IsStationarSolarObject(mission, jd))
        return jd;
    for (int minutes = 0; minutes < 15; ++minutes) {
        const double date = jd - minutes * Minute;
        const Vector3D height = PositionOf(mission, date) - PositionOf(world, date);
        if (height.magnitude() > Outside * world->baseObject->Radius)
            return date;
    }
    return jd;
}

std::optional<double> DateOf(IShownEvent& event, SkyObject* object) {
    std::optional<double> start = event.StartDate();
    const std::optional<double> finish = event.FinishJD();
    if (start && finish && IsSolarEclipse(event))
        return (*start + *finish) / 2;
    auto* mission = dynamic_cast<MissionSolarObject*>(object);
    // Events without a known hour stand at noon, when the craft may be gone already.
    if (start && mission)
        start = std::min(*start, mission->StopJD() - 2e-5);
    if (start && mission && event.IsOfType(EventType::SpacecraftLastContact))
        return LastDateOutside(mission, *start);
    if (start && mission && mission->StationaryOrbit &&
        event.IsOfType(EventType::SpacecraftLanding)) {
        const double landing = mission->StationaryOrbit->startJD;
        if (std::abs(landing - *start) < LandingTolerance)
            return landing;
    }
    return start;
}

std::optional<double> SpeedOf(IShownEvent& event) {
    const std::optional<double> start = event.StartDate(), finish = event.FinishJD();
    return start && finish ? std::optional((*finish - *start) / SecondsOfEvent) : std::nullopt;
}

// The views

void Select(SkyObject* object) {
    SkyCore::selection->SetSelectedObject(object);
    SkyCore::skyViewer->ResetFollowStack();
}

/// Follows what the followed object circles.
void GoOutwards() {
    SkyCore::skyViewer->UpdateFollowedObject(1);
}

/// Down on the ecliptic from the north, with the Sun at the upper edge.
QuaternionD FromNorth(SkyObject* from, SkyObject* above, double jd) {
    return ViewRotation(-Vector3D::up, Direction(from, above, jd));
}

/// Down on the Earth, past a craft that has just left it.
QuaternionD FromAboveLaunch(SkyObject* mission, double jd) {
    constexpr double Step = 0.0001;
    const auto fromEarth = [&](double date) {
        return PositionOf(mission, date) - PositionOf(Objects::earth(), date);
    };
    const Vector3D away = fromEarth(jd).normalized();
    const Vector3D motion = fromEarth(jd + Step) - fromEarth(jd);
    const Vector3D across = (motion - Vector3D::Dot(motion, away) * away).normalized();
    Vector3D up = Vector3D::Cross(away, across);
    if (up.y < 0)
        up = -up;
    return QuaternionD::AngleAxis(-TenDegrees, across) * ViewRotation(-away, up);
}

/// From where the Moon's shadow falls on the Earth.
View ViewOfSolarEclipse(IShownEvent& event, double jd, const DateLimits& limits) {
    SolarObject* earth = Objects::earth();
    const Vector3D sun = PositionOf(Objects::sun(), jd), centre = PositionOf(earth, jd);
    Vector3D hit;
    if (!RaySphereIntersection(sun, Direction(Objects::sun(), Objects::moon(), jd), centre,
                               earth->baseObject->Radius, hit))
        Log::Error("WTF? No eclipse???");
    if (const std::optional<double> start = event.StartDate())
        KelvaraTimeManager::Instance().SetJDAndLimits(*start, limits.from, limits.to);
    return {.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*earth), 0.8),
            .rotation = ViewRotation((centre - hit).normalized(), Vector3D::up),
            .speed = SpeedOf(event)};
}

View ViewOfAspect(SkyObject* object, double jd) {
    SolarObject* earth = Objects::earth();
    const bool earthIsOutside =
        PositionOf(earth, jd).sqrMagnitude() > PositionOf(object, jd).sqrMagnitude();
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    return {.distance = earthIsOutside ? Fill(viewer.OrbitRadius(*earth), 0.7)
                                       : Fill(viewer.OrbitRadius(*object), 0.85),
            .rotation = FromNorth(earth, Objects::sun(), jd)};
}

/// The body that a craft meets, unless the event names more or fewer than the two.
SolarObject* WorldOf(IShownEvent& event) {
    const std::vector<std::string> ids = event.ObjectIDs();
    const auto target = std::find_if(ids.rbegin(), ids.rend(), [](const std::string& id) {
        return !id.starts_with(MissionPrefix);
    });
    if (ids.size() != 2 || target == ids.rend())
        return nullptr;
    const auto& bodies = Objects::Instance().solarObjects;
    const auto body = std::ranges::find(bodies, *target, &SolarObject::objString);
    return body == bodies.end() ? nullptr : *body;
}

/// Without a distance of its own, a craft would be as far away as what was looked at before.
double DistanceTo(SkyObject* mission) {
    return Fill(SkyCore::skyViewer->SurfaceRadius(*mission), SizeOfCraft);
}

/// Towards a body, but not with the craft right before it.
Vector3D PastCraft(SkyObject* mission, SolarObject* world, double jd) {
    const double distance = (PositionOf(mission, jd) - PositionOf(world, jd)).magnitude();
    const double angle = std::asin(std::min(world->baseObject->Radius / distance, 1.0));
    const double covered = std::atan(SizeOfCraft * SkyCore::skyViewer->ShorterTan());
    const Vector3D toWorld = Direction(mission, world, jd);
    return angle > covered ? toWorld
                           : QuaternionD::AngleAxis(covered + angle, Vector3D::up) * toWorld;
}

View ViewOfEnd(IShownEvent& event, SkyObject* mission, double jd) {
    if (SkyObjectExtensions::IsStationarSolarObject(mission, jd)) {
        const QuaternionD rotation = SkyObjectExtensions::GetLocalRotation(mission, jd);
        const Vector3D forward = rotation * Vector3D::forward, up = rotation * Vector3D::up;
        return {.distance = DistanceTo(mission),
                .rotation = ViewRotation((0.7 * forward - 0.3 * up).normalized(), up)};
    }
    // Some still circled the Earth when they hit another world.
    SolarObject* world = WorldOf(event);
    if (!world)
        world = SkyObjectExtensions::GetParent(mission, jd);
    if (!world)
        return {};
    return {.distance = DistanceTo(mission),
            .rotation = ViewRotation(PastCraft(mission, world, jd), Vector3D::up),
            .speed = RealTime};
}

/// Over the ground, with the Sun behind the camera.
View ViewOfLanding(SkyObject* mission, double jd) {
    constexpr double Down = 12 * MathEx::Deg2Rad;
    View view{.distance = DistanceTo(mission)};
    if (SolarObject* world = SkyObjectExtensions::GetParent(mission, jd)) {
        const Vector3D up = Direction(world, mission, jd);
        const Vector3D fromSun = Direction(Objects::sun(), mission, jd);
        const Vector3D ahead = (fromSun - Vector3D::Dot(fromSun, up) * up).normalized();
        view.rotation = ViewRotation(std::cos(Down) * ahead - std::sin(Down) * up, up);
    }
    return view;
}

/// So slow that the body stays behind the craft for a while.
double SpeedOfFlyby(SkyObject* mission, SkyObject* body, double jd) {
    constexpr double Step = 1 / 1440.0;
    const auto apart = [&](double date) {
        return PositionOf(mission, date) - PositionOf(body, date);
    };
    const double way = (apart(jd + Step) - apart(jd)).magnitude() / Step;  // in a day
    return apart(jd).magnitude() / way / (2 * SecondsOfEvent);
}

View ViewOfFlyby(IShownEvent& event, SkyObject* mission, double jd) {
    Vector3D forward = SkyObjectExtensions::GetLocalRotation(mission, jd) * Vector3D::forward;
    Vector3D up = Vector3D::up;
    SolarObject* body = WorldOf(event);
    const double distance = Fill(SkyCore::skyViewer->SurfaceRadius(*mission), 0.35);
    if (!body)
        return {.distance = distance, .rotation = ViewRotation(forward, up)};
    const Vector3D aside = QuaternionD::AngleAxis(TenDegrees, up) * Direction(mission, body, jd);
    up = QuaternionD::FromToRotation(forward, aside) * up;
    return {.distance = distance,
            .rotation = ViewRotation(aside, up),
            .speed = SpeedOfFlyby(mission, body, jd)};
}

View ViewOfMoonPhase(double jd) {
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    const Vector3D toMoon = Direction(Objects::earth(), Objects::moon(), jd);
    const float fieldOfView = viewer.FieldOfView();
    Log::Info(fmt::format("Rotate forward with fov: {}", fieldOfView));
    const QuaternionD aside = QuaternionD::AngleAxis(-0.75 * fieldOfView * MathEx::Deg2Rad,
                                                     Vector3D::Cross(toMoon, Vector3D::up));
    return {.distance = Fill(viewer.SurfaceRadius(*Objects::moon()), 0.3),
            .rotation = ViewRotation(aside * toMoon, Vector3D::up)};
}

/// From the side that the Sun lights; 35 degrees are enough to see the border of the night.
QuaternionD FromDaySide(SkyObject* object, double jd, double asideDegrees = 35) {
    const Vector3D fromSun = Direction(Objects::sun(), object, jd);
    return ViewRotation(
        QuaternionD::AngleAxis(asideDegrees * MathEx::Deg2Rad, Vector3D::up) * fromSun,
        Vector3D::up);
}

/// For kinds that only name an object: the last view would fit to another one, and an orrery that
/// the last event left behind puts planets side by side.
View ViewOfObject(IShownEvent& event, SkyObject* object, double jd) {
    SetOrreryMode(false);
    if (SkyObjectExtensions::IsStationarSolarObject(object, jd))
        return ViewOfEnd(event, object, jd);
    // It turns as one watches, but the clock stays on the event's day.
    constexpr double TenMinutes = 10 / 1440.0;
    View view{.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*object), 0.5),
              .speed = TenMinutes};
    if (object != Objects::sun() && dynamic_cast<SolarObject*>(object))
        view.rotation = FromDaySide(object, jd);
    return view;
}

/// The craft's new world, with room for the craft beside it unless that is still far away.
View ViewOfArrival(SkyObject* mission, double jd) {
    SolarObject* world = SkyObjectExtensions::GetParent(mission, jd);
    if (!world)
        return {};
    const double craft = (PositionOf(mission, jd) - PositionOf(world, jd)).magnitude();
    const double radius = SkyCore::skyViewer->SurfaceRadius(*world);
    return {.distance = Fill(std::clamp(craft, 1.5 * radius, 8 * radius), 0.8),
            .rotation = FromDaySide(world, jd)};
}

/// Around a world the camera stays as far away as the craft's orbit is wide: some worlds are a dot
/// from there. `widest`: in radii of the world.
bool IsWorldLostInOrbit(SkyObject* mission, double jd, double widest = 20) {
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    SolarObject* world = SkyObjectExtensions::GetParent(mission, jd);
    return !world || world == Objects::sun() ||
           viewer.OrbitRadius(*mission) > widest * viewer.SurfaceRadius(*world);
}

/// With the Earth below the craft, or alone where it would be a dot.
View ViewOfLaunch(SkyObject* mission, double jd) {
    constexpr double Widest = 5;
    GoOutwards();
    View view{.rotation = FromAboveLaunch(mission, jd)};
    if (IsWorldLostInOrbit(mission, jd, Widest)) {
        Select(Objects::earth());
        view.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*Objects::earth()), 0.5);
    }
    return view;
}

/// The craft itself, before the edge of its new world that the Sun lights.
View ViewBesideWorld(IShownEvent& event, SkyObject* mission, double jd) {
    constexpr double Size = 0.35, Gap = 2 * MathEx::Deg2Rad;
    View view{.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*mission), Size)};
    SolarObject* world = WorldOf(event);
    if (!world)
        return view;
    const double apart = (PositionOf(mission, jd) - PositionOf(world, jd)).magnitude();
    const double edge = std::asin(std::min(world->baseObject->Radius / apart, 1.0));
    const Vector3D toWorld = Direction(mission, world, jd);
    const Vector3D toSun = Direction(mission, Objects::sun(), jd);
    const Vector3D aside = (toSun - Vector3D::Dot(toSun, toWorld) * toWorld).normalized();
    const double angle = edge + std::atan(Size * SkyCore::skyViewer->ShorterTan()) + Gap;
    view.rotation = ViewRotation(std::cos(angle) * toWorld + std::sin(angle) * aside, Vector3D::up);
    view.speed = SpeedOfFlyby(mission, world, jd);
    return view;
}

/// From the craft, its new world is a dot, or shows little more than its night.
bool IsWorldBetterAlone(SkyObject* mission, SolarObject* world, double jd) {
    constexpr double Farthest = 500;   // radii of the world
    constexpr double LeastDay = -0.4;  // cosine of the angle at the world between craft and Sun
    const double apart = (PositionOf(mission, jd) - PositionOf(world, jd)).magnitude();
    return apart > Farthest * world->baseObject->Radius ||
           Vector3D::Dot(Direction(world, mission, jd), Direction(world, Objects::sun(), jd)) <
               LeastDay;
}

View ViewOfInsertion(IShownEvent& event, SkyObject* mission, double jd) {
    GoOutwards();
    if (!IsWorldLostInOrbit(mission, jd))
        return ViewOfArrival(mission, jd);
    SolarObject* world = WorldOf(event);
    if (world && IsWorldBetterAlone(mission, world, jd)) {
        Select(world);
        return ViewOfObject(event, world, jd);
    }
    SkyCore::skyViewer->UpdateFollowedObject(-1);
    return ViewBesideWorld(event, mission, jd);
}

/// Landers have a body on the ground only, NEAR Shoemaker everywhere else. A dot needs its world
/// around it.
bool IsDot(SkyObject* object, double jd) {
    auto* mission = dynamic_cast<MissionSolarObject*>(object);
    return mission && mission->StationaryOrbit &&
           mission->IsStationaryMission() !=
               SkyObjectExtensions::IsStationarSolarObject(mission, jd);
}

View ViewFromAbove(SkyObject* mission, double jd) {
    GoOutwards();
    SolarObject* world = SkyObjectExtensions::GetParent(mission, jd);
    return {.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*world), 0.6),
            .rotation = ViewRotation(Direction(mission, world, jd), Vector3D::up)};
}

/// Where the picture is as wide as its orbit, a comet from far outside can't be told from the Sun.
bool IsLostBesideSun(SkyObject* object, double jd) {
    constexpr double Least = 0.1;  // of the way to the picture's edge
    return object->type() == SkyObjectType::Comet &&
           PositionOf(object, jd).magnitude() < Least * SkyCore::skyViewer->OrbitRadius(*object);
}

/// The comet itself, with what the Sun's heat drives out of it.
View ViewOfGlowingComet(SkyObject* comet, double jd) {
    return {.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*comet), 0.25),
            .rotation = FromDaySide(comet, jd, 80),
            .speed = 1 / 24.0};
}

View ViewOfPerihelion(SkyObject* object, double jd) {
    if (IsLostBesideSun(object, jd))
        return ViewOfGlowingComet(object, jd);
    GoOutwards();
    return {.distance = Fill(PositionOf(object, jd).magnitude(), 0.7),
            .rotation = FromNorth(object, Objects::sun(), jd)};
}

/// Some kinds also stop the clock or look from farther outside.
View PlanView(IShownEvent& event, SkyObject* object, double jd, const DateLimits& limits) {
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    SolarObject *sun = Objects::sun(), *earth = Objects::earth(), *moon = Objects::moon();
    const bool isCraft = dynamic_cast<MissionSolarObject*>(object);

    if (event.IsOfType(EventType::Perihelion))
        return ViewOfPerihelion(object, jd);
    // Satellites have no place on the day of their launch, and landers no body on their way home:
    // these events name the Earth.
    if (isCraft && event.IsOfType(EventType::SpacecraftLaunch))
        return ViewOfLaunch(object, jd);
    if (isCraft && event.IsOfType(EventType::SpacecraftLanding)) {
        clock.Stop();
        return IsDot(object, jd) ? ViewFromAbove(object, jd) : ViewOfLanding(object, jd);
    }
    if (IsAny(event, {EventType::SpacecraftLastContact, EventType::SpacecraftFailure}))
        return IsDot(object, jd) ? ViewFromAbove(object, jd) : ViewOfEnd(event, object, jd);
    if (event.IsOfType(EventType::SpacecraftFlyby))
        return ViewOfFlyby(event, object, jd);
    if (event.IsOfType(EventType::OrbitInsertion))
        return ViewOfInsertion(event, object, jd);
    if (IsAny(event, {EventType::Equinox, EventType::Solstice})) {
        clock.Stop();
        return {.distance = Fill(viewer.OrbitRadius(*earth), 0.7),
                .rotation = FromNorth(earth, sun, jd)};
    }
    if (IsAny(event, {EventType::MoonAtApogee, EventType::MoonAtPerigee})) {
        GoOutwards();
        return {.rotation = FromNorth(moon, earth, jd)};
    }
    if (IsLunarEclipse(event))
        return {.distance = Fill(viewer.SurfaceRadius(*moon), 0.8),
                .rotation = ViewRotation(Direction(earth, moon, jd), Vector3D::up),
                .speed = SpeedOf(event)};
    if (IsSolarEclipse(event)) {
        SetOrreryMode(false);
        return ViewOfSolarEclipse(event, jd, limits);
    }
    if (IsAspect(event)) {
        clock.Stop();
        GoOutwards();
        return ViewOfAspect(object, jd);
    }
    return IsMoonPhase(event) ? ViewOfMoonPhase(jd) : ViewOfObject(event, object, jd);
}

}  // namespace

void Show(IShownEvent& event) {
    SkyObject* object = event.SelectedObject() ? event.SelectedObject() : Objects::sun();
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    const DateLimits limits(object);
    if (const std::optional<double> date = DateOf(event, object))
        clock.SetJDAndLimits(*date, limits.from, limits.to);
    const double jd = clock.JD();

    const SkyObjectType type = object->type();
    if (dynamic_cast<MissionSolarObject*>(object) || type == SkyObjectType::Asteroid ||
        type == SkyObjectType::Comet || type == SkyObjectType::Dwarf || IsLunarEclipse(event) ||
        event.IsOfType(EventType::Perihelion))
        SetOrreryMode(false);
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    // Comets and asteroids are only seen beside a craft when they were selected before it.
    SolarObject* world = dynamic_cast<MissionSolarObject*>(object) ? WorldOf(event) : nullptr;
    if (world && world->IsElliptical())
        SkyCore::selection->SetSelectedObject(world);
    Select(object);
    if (IsAspect(event) || IsMoonPhase(event))
        SetOrreryMode(true);

    const View view = PlanView(event, object, jd, limits);
    viewer.cameraManager->FixCamera(view.distance, view.rotation, false);
    SkyCore::Instance->UpdateSpeedForCurrentView(true);
    if (view.speed)
        clock.SetSpeedExternal(*view.speed);
}

bool RaySphereIntersection(const Vector3D& rayPos, const Vector3D& rayDir,
                           const Vector3D& spherePos, double radius, Vector3D& hit) {
    Log::Info(fmt::format("RayPos: {}, RayDir: {}, SpherePos: {}, R: {}", rayPos.ToString(),
                          rayDir.ToString(), spherePos.ToString(), radius));
    // |m + t·rayDir|² = radius²
    const Vector3D m = rayPos - spherePos;
    const double b = Vector3D::Dot(m, rayDir);
    const double discriminant = b * b - (m.sqrMagnitude() - radius * radius);
    double t = -b;
    if (discriminant < 0) {
        Log::Info(fmt::format("Negative d: {}", discriminant));
    } else {
        const double far = -b + std::sqrt(discriminant), near = -b - std::sqrt(discriminant);
        Log::Info(fmt::format("D: {}, t1: {}, t2: {}", discriminant, far, near));
        t = near >= 0 ? near : far;
    }
    hit = rayPos + t * rayDir;
    return discriminant < 0 || t > 0;
}

}  // namespace Corvane::Kelvara2::EventViews
