#include "app/core/scene/SpacecraftViews.h"

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraLimits.h"
#include "app/core/camera/FlightFrame.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2::EventViews {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::MissionSolarObject;
using Sky::Objects;
using Sky::SkyObject;
using Sky::SolarObject;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double RealTime = 1 / 86400.0;  // days a second: some dive into their world soon
constexpr double SizeOfCraft = 0.5;       // on the screen
constexpr double SizeAtFlyby = 0.35;
constexpr double TenDegrees = 10 * MathEx::Deg2Rad;

double Apart(SkyObject* mission, SolarObject* world, double jd) {
    return (PositionOf(mission, jd) - PositionOf(world, jd)).magnitude();
}

/// Half of the world's width, as an angle at the craft.
double AngularRadius(SkyObject* mission, SolarObject* world, double jd) {
    return std::asin(std::min(world->baseObject->Radius / Apart(mission, world, jd), 1.0));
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

/// Without a distance of its own, a craft would be as far away as what was looked at before.
double DistanceTo(SkyObject* mission) {
    return Fill(CameraLimits::VisibleRadius(*mission), SizeOfCraft);
}

/// Towards a body, but not with the craft right before it.
Vector3D PastCraft(SkyObject* mission, SolarObject* world, double jd) {
    const double angle = AngularRadius(mission, world, jd);
    const double covered = std::atan(SizeOfCraft * SkyCore::skyViewer->ShorterTan());
    const Vector3D toWorld = Direction(mission, world, jd);
    return angle > covered ? toWorld
                           : QuaternionD::AngleAxis(covered + angle, Vector3D::up) * toWorld;
}

/// Over the ground, with the Sun behind the camera and the horizon so many degrees above the craft.
QuaternionD OverGround(SkyObject* mission, SolarObject* world, double jd, double horizon) {
    const double down = (90 + horizon) * MathEx::Deg2Rad - AngularRadius(mission, world, jd);
    const Vector3D up = Direction(world, mission, jd);
    const Vector3D fromSun = Direction(Objects::sun(), mission, jd);
    const Vector3D ahead = (fromSun - Vector3D::Dot(fromSun, up) * up).normalized();
    return ViewRotation(std::cos(down) * ahead - std::sin(down) * up, up);
}

View ViewOfLanding(SkyObject* mission, double jd) {
    View view{.distance = DistanceTo(mission)};
    if (SolarObject* world = SkyObjectExtensions::GetParent(mission, jd))
        view.rotation = OverGround(mission, world, jd, 12);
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

/// The world stands below the craft, which passes along its edge, or clear of one that it would
/// hide.
QuaternionD AlongEdge(SolarObject& craft, SolarObject* world, double jd, double speed) {
    const double middle = jd + 0.4 * SecondsOfEvent * speed;
    // The camera turns with the craft.
    const auto seen = [&](double seconds) {
        const double date = middle + seconds * speed;
        return TurnOfFlight(craft, middle, date).Inverse() * Direction(&craft, world, date);
    };
    const Vector3D toWorld = seen(0);
    Vector3D up = Vector3D::Cross(toWorld, seen(1) - seen(-1)).normalized();
    if (Vector3D::Dot(up, Direction(&craft, Objects::sun(), middle)) < 0)
        up = -up;
    double angle = AngularRadius(&craft, world, middle);
    if (angle < TenDegrees)
        angle += std::atan(SizeAtFlyby * SkyCore::skyViewer->ShorterTan());
    return TurnOfFlight(craft, jd, middle).Inverse() *
           ViewRotation(std::cos(angle) * toWorld + std::sin(angle) * up, up);
}

View ViewOfFlyby(IShownEvent& event, SkyObject* mission, double jd) {
    Vector3D forward = SkyObjectExtensions::GetLocalRotation(mission, jd) * Vector3D::forward;
    Vector3D up = Vector3D::up;
    SolarObject* body = WorldOf(event);
    constexpr double Dot = 2 * MathEx::Deg2Rad;
    const double distance = Fill(CameraLimits::VisibleRadius(*mission), SizeAtFlyby);
    if (!body)
        return {.distance = distance, .rotation = ViewRotation(forward, up)};
    const double speed = SpeedOfFlyby(mission, body, jd);
    if (AngularRadius(mission, body, jd) > Dot)
        return {.distance = distance,
                .rotation = AlongEdge(dynamic_cast<SolarObject&>(*mission), body, jd, speed),
                .speed = speed};
    const Vector3D aside = QuaternionD::AngleAxis(TenDegrees, up) * Direction(mission, body, jd);
    up = QuaternionD::FromToRotation(forward, aside) * up;
    return {.distance = distance, .rotation = ViewRotation(aside, up), .speed = speed};
}

/// The craft's new world, with room for the craft beside it unless that is still far away.
View ViewOfArrival(SkyObject* mission, double jd) {
    SolarObject* world = SkyObjectExtensions::GetParent(mission, jd);
    if (!world)
        return {};
    const double craft = Apart(mission, world, jd);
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
    View view{.distance = Fill(CameraLimits::VisibleRadius(*mission), Size)};
    SolarObject* world = WorldOf(event);
    if (!world)
        return view;
    const Vector3D toWorld = Direction(mission, world, jd);
    const Vector3D toSun = Direction(mission, Objects::sun(), jd);
    const Vector3D aside = (toSun - Vector3D::Dot(toSun, toWorld) * toWorld).normalized();
    const double angle = AngularRadius(mission, world, jd) +
                         std::atan(Size * SkyCore::skyViewer->ShorterTan()) + Gap;
    view.rotation = ViewRotation(std::cos(angle) * toWorld + std::sin(angle) * aside, Vector3D::up);
    view.speed = SpeedOfFlyby(mission, world, jd);
    return view;
}

/// From the craft, its new world is a dot, or shows little more than its night.
bool IsWorldBetterAlone(SkyObject* mission, SolarObject* world, double jd) {
    constexpr double Farthest = 500;   // radii of the world
    constexpr double LeastDay = -0.4;  // cosine of the angle at the world between craft and Sun
    return Apart(mission, world, jd) > Farthest * world->baseObject->Radius ||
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
        return ViewOfBody(world, jd);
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

}  // namespace

SolarObject* WorldOf(IShownEvent& event) {
    constexpr const char* MissionPrefix = "10";  // of the ids of spacecraft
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

View ViewOfEnd(SkyObject* mission, double jd) {
    if (SkyObjectExtensions::IsStationarSolarObject(mission, jd)) {
        const QuaternionD rotation = SkyObjectExtensions::GetLocalRotation(mission, jd);
        const Vector3D forward = rotation * Vector3D::forward, up = rotation * Vector3D::up;
        return {.distance = DistanceTo(mission),
                .rotation = ViewRotation((0.7 * forward - 0.3 * up).normalized(), up)};
    }
    // The world that looks largest: some still circled the Earth or the Sun when they hit another.
    const auto size = [&](SolarObject* world) { return AngularRadius(mission, world, jd); };
    SolarObject* world = *std::ranges::max_element(Objects::Instance().solarObjects, {}, size);
    // From so near, the world alone would fill the picture like a wall.
    constexpr double Near = 25 * MathEx::Deg2Rad;
    return {.distance = DistanceTo(mission),
            .rotation = size(world) > Near
                            ? OverGround(mission, world, jd, 6)
                            : ViewRotation(PastCraft(mission, world, jd), Vector3D::up),
            .speed = RealTime};
}

std::optional<View> ViewOfSpacecraft(IShownEvent& event, SkyObject* object, double jd) {
    // Satellites have no place on the day of their launch, and landers no body on their way home:
    // these events name the Earth. Others may name the world that a craft comes to.
    if (!dynamic_cast<MissionSolarObject*>(object))
        return std::nullopt;
    if (event.IsOfType(EventType::SpacecraftLaunch))
        return ViewOfLaunch(object, jd);
    if (event.IsOfType(EventType::SpacecraftLanding)) {
        KelvaraTimeManager::Instance().Stop();
        return IsDot(object, jd) ? ViewFromAbove(object, jd) : ViewOfLanding(object, jd);
    }
    if (IsAny(event, {EventType::SpacecraftLastContact, EventType::SpacecraftFailure}))
        return IsDot(object, jd) ? ViewFromAbove(object, jd) : ViewOfEnd(object, jd);
    if (event.IsOfType(EventType::SpacecraftFlyby))
        return ViewOfFlyby(event, object, jd);
    if (event.IsOfType(EventType::OrbitInsertion))
        return ViewOfInsertion(event, object, jd);
    return std::nullopt;
}

}  // namespace Corvane::Kelvara2::EventViews
