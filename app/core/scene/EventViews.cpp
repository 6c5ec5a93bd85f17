/*
 * Turns an event into a date on the clock, a selected object and a place for the camera. Show
 * drives it: DateOf picks the moment, the clock is set to it, sizes and selection are settled, and
 * PlanView then chooses a View by the kind of event. Directions are computed for the date that the
 * clock shows, so the clock has to be set before the view is planned. Some helpers also act on
 * shared state while planning, as GoOutwards does on the followed object, so the order of steps in
 * Show matters.
 */
#include "app/core/scene/EventViews.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SpacecraftViews.h"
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
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double LandingTolerance = 1;  // days between an event's date and the landing itself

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

// Starts from the event's own date and corrects it for spacecraft. With a start at 100.5 and a
// craft that stops at 100.2, the result is 100.2 less 2e-5 days, not quite two seconds before the
// end. Without a start date it is empty, and Show leaves the clock alone.
std::optional<double> DateOf(IShownEvent& event, SkyObject* object) {
    std::optional<double> start = event.StartDate();
    const std::optional<double> finish = event.FinishJD();
    // The middle is when the shadow falls deepest onto the Earth, which ViewOfSolarEclipse needs
    // for its ray. From 10.0 to 10.2 that is 10.1.
    if (start && finish && IsSolarEclipse(event))
        return (*start + *finish) / 2;
    auto* mission = dynamic_cast<MissionSolarObject*>(object);
    // Events without a known hour stand at noon, when the craft may be gone already.
    if (start && mission)
        start = std::min(*start, mission->StopJD() - 2e-5);
    // The start has already been cut to the end of the mission here. A landing less than a day
    // from it wins, so that people see the touchdown and not noon of that day.
    if (start && mission && mission->StationaryOrbit &&
        event.IsOfType(EventType::SpacecraftLanding)) {
        const double landing = mission->StationaryOrbit->startJD;
        if (std::abs(landing - *start) < LandingTolerance)
            return landing;
    }
    return start;
}

// An event from 10.0 to 10.2 gives 0.02 days a second and so passes in SecondsOfEvent. With either
// date missing no speed is set by the event.
std::optional<double> SpeedOf(IShownEvent& event) {
    const std::optional<double> start = event.StartDate(), finish = event.FinishJD();
    return start && finish ? std::optional((*finish - *start) / SecondsOfEvent) : std::nullopt;
}

// The views

/// Down on the ecliptic from the north, with the Sun at the upper edge.
QuaternionD FromNorth(SkyObject* from, SkyObject* above, double jd) {
    return ViewRotation(-Vector3D::up, Direction(from, above, jd));
}

/// From where the Moon's shadow falls on the Earth.
View ViewOfSolarEclipse(IShownEvent& event, double jd, const DateLimits& limits) {
    // Sends a ray from the Sun through the Moon and looks at the Earth from where it hits. The jd
    // is the middle of the eclipse when both of its dates are known.
    SolarObject* earth = Objects::earth();
    const Vector3D sun = PositionOf(Objects::sun(), jd), centre = PositionOf(earth, jd);
    Vector3D hit;
    // A ray that passes the Earth by still yields its point nearest to the centre, so a partial
    // eclipse also has a side to look from.
    if (!RaySphereIntersection(sun, Direction(Objects::sun(), Objects::moon(), jd), centre,
                               earth->baseObject->Radius, hit))
        Log::Error("WTF? No eclipse???");
    // The view is fixed for the middle, but the clock goes back to the start so that the whole
    // eclipse plays.
    if (const std::optional<double> start = event.StartDate())
        KelvaraTimeManager::Instance().SetJDAndLimits(*start, limits.from, limits.to);
    return {.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*earth), 0.8),
            .rotation = ViewRotation((centre - hit).normalized(), Vector3D::up),
            .speed = SpeedOf(event)};
}

// Fits the outer of the two orbits into the picture, judged by the distances from the Sun on that
// date. For Venus at 0.72 and the Earth at 1 the squares are 0.52 and 1, so the Earth's orbit
// fills 0.7 of the screen; for Mars it is the orbit of Mars, at 0.75.
View ViewOfAspect(SkyObject* object, double jd) {
    SolarObject* earth = Objects::earth();
    const bool earthIsOutside =
        PositionOf(earth, jd).sqrMagnitude() > PositionOf(object, jd).sqrMagnitude();
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    return {.distance = earthIsOutside ? Fill(viewer.OrbitRadius(*earth), 0.7)
                                       : Fill(viewer.OrbitRadius(*object), 0.75),
            .rotation = FromNorth(earth, Objects::sun(), jd)};
}

View ViewOfObject(SkyObject* object, double jd) {
    if (!SkyObjectExtensions::IsStationarSolarObject(object, jd))
        return ViewOfBody(object, jd);
    SetOrreryMode(false);
    return ViewOfEnd(object, jd);
}

// Looks from the Earth towards the Moon, but turned aside so that the Moon doesn't stand in the
// middle. A field of view of 40 degrees turns it by 30, about an axis at right angles to both the
// Moon's direction and up. AngleAxis of QuaternionD takes radians, hence Deg2Rad.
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

/// Where the picture is as wide as its orbit, a comet from far outside can't be told from the Sun.
bool IsLostBesideSun(SkyObject* object, double jd) {
    // With an orbit radius of 18, a comet nearer to the Sun than 1.8 counts as lost.
    constexpr double Least = 0.1;  // of the way to the picture's edge
    return object->type() == SkyObjectType::Comet &&
           PositionOf(object, jd).magnitude() < Least * SkyCore::skyViewer->OrbitRadius(*object);
}

/// The comet itself, with what the Sun's heat drives out of it.
View ViewOfGlowingComet(SkyObject* comet, double jd) {
    // At 80 degrees from the Sun's direction the tail, which points away from the Sun, lies nearly
    // across the view. The clock runs an hour a second.
    return {.distance = Fill(SkyCore::skyViewer->SurfaceRadius(*comet), 0.25),
            .rotation = FromDaySide(comet, jd, 80),
            .speed = 1 / 24.0};
}

// A comet too close to the Sun stays the followed object and is shown from nearby. Otherwise
// GoOutwards moves on to what it circles, and the distance to the Sun on that date sets the scale.
View ViewOfPerihelion(SkyObject* object, double jd) {
    if (IsLostBesideSun(object, jd))
        return ViewOfGlowingComet(object, jd);
    GoOutwards();
    return {.distance = Fill(PositionOf(object, jd).magnitude(), 0.7),
            .rotation = FromNorth(object, Objects::sun(), jd)};
}

/// Some kinds also stop the clock or look from farther outside.
View PlanView(IShownEvent& event, SkyObject* object, double jd, const DateLimits& limits) {
    // The first case that fits wins, so the order counts: Perihelion comes before the spacecraft
    // views, and an aspect of a spacecraft falls through to ViewOfObject.
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    SolarObject *sun = Objects::sun(), *earth = Objects::earth(), *moon = Objects::moon();

    if (event.IsOfType(EventType::Perihelion))
        return ViewOfPerihelion(object, jd);
    if (const std::optional<View> view = ViewOfSpacecraft(event, object, jd))
        return *view;
    if (IsAny(event, {EventType::Equinox, EventType::Solstice})) {
        clock.Stop();
        return {.distance = Fill(viewer.OrbitRadius(*earth), 0.7),
                .rotation = FromNorth(earth, sun, jd)};
    }
    // Only the rotation is given: distance and speed are not this event's business.
    if (IsAny(event, {EventType::MoonAtApogee, EventType::MoonAtPerigee})) {
        GoOutwards();
        return {.rotation = FromNorth(moon, earth, jd)};
    }
    if (IsLunarEclipse(event))
        return {.distance = Fill(viewer.SurfaceRadius(*moon), 0.8),
                .rotation = ViewRotation(Direction(earth, moon, jd), Vector3D::up),
                .speed = SpeedOf(event)};
    if (IsSolarEclipse(event)) {
        // Show doesn't switch the orrery off for solar eclipses, so it happens here, before the
        // Earth's radius is asked for.
        SetOrreryMode(false);
        return ViewOfSolarEclipse(event, jd, limits);
    }
    if (IsAspect(event) && !SkyObjectExtensions::IsSpacecraft(object)) {
        clock.Stop();
        GoOutwards();
        return ViewOfAspect(object, jd);
    }
    return IsMoonPhase(event) ? ViewOfMoonPhase(jd) : ViewOfObject(object, jd);
}

}  // namespace

void Show(IShownEvent& event) {
    // An event without an object is shown at the Sun, so the code below never meets null.
    SkyObject* object = event.SelectedObject() ? event.SelectedObject() : Objects::sun();
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    const DateLimits limits(object);
    if (const std::optional<double> date = DateOf(event, object))
        clock.SetJDAndLimits(*date, limits.from, limits.to);
    // Read back from the clock, because an event without a date is shown at whatever time it is
    // now.
    const double jd = clock.JD();

    const SkyObjectType type = object->type();
    // These are shown in true sizes, and that is settled before the selection. The opposition of
    // an asteroid passes here too and gets its orrery back after Select.
    if (dynamic_cast<MissionSolarObject*>(object) || type == SkyObjectType::Asteroid ||
        type == SkyObjectType::Comet || type == SkyObjectType::Dwarf || IsLunarEclipse(event) ||
        event.IsOfType(EventType::Perihelion))
        SetOrreryMode(false);
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    // Comets and asteroids are only seen beside a craft when they were selected before it.
    SolarObject* world = dynamic_cast<MissionSolarObject*>(object) ? WorldOf(event) : nullptr;
    // The event's own object is selected after this one and so remains the selection.
    if (world && world->IsElliptical())
        SkyCore::selection->SetSelectedObject(world);
    Select(object);
    if (IsAspect(event) || IsMoonPhase(event))
        SetOrreryMode(true);

    // Planned only now, since GoOutwards starts from the object just selected and the radii depend
    // on the mode just set.
    const View view = PlanView(event, object, jd, limits);
    viewer.cameraManager->FixCamera(view.distance, view.rotation, false);
    SkyCore::Instance->UpdateSpeedForCurrentView(true);
    // Comes after UpdateSpeedForCurrentView, which would otherwise replace the event's own speed.
    if (view.speed)
        clock.SetSpeedExternal(*view.speed);
}

// Solves t² + 2bt + c = 0, where the factor of t² is 1 only because rayDir has unit length. From
// 10 units away, aimed at the centre of a sphere of radius 1, b is -10 and the discriminant 100 -
// 99 = 1, so the solutions are 9 and 11 and the hit lies 9 along the ray.
bool RaySphereIntersection(const Vector3D& rayPos, const Vector3D& rayDir,
                           const Vector3D& spherePos, double radius, Vector3D& hit) {
    Log::Info(fmt::format("RayPos: {}, RayDir: {}, SpherePos: {}, R: {}", rayPos.ToString(),
                          rayDir.ToString(), spherePos.ToString(), radius));
    // |m + t·rayDir|² = radius²
    const Vector3D m = rayPos - spherePos;
    const double b = Vector3D::Dot(m, rayDir);
    const double discriminant = b * b - (m.sqrMagnitude() - radius * radius);
    // The point of closest approach, kept when the ray misses the sphere.
    double t = -b;
    if (discriminant < 0) {
        Log::Info(fmt::format("Negative d: {}", discriminant));
    } else {
        const double far = -b + std::sqrt(discriminant), near = -b - std::sqrt(discriminant);
        Log::Info(fmt::format("D: {}, t1: {}, t2: {}", discriminant, far, near));
        // A start inside the sphere makes near negative; the ray then meets the surface only on
        // its way out.
        t = near >= 0 ? near : far;
    }
    hit = rayPos + t * rayDir;
    return discriminant < 0 || t > 0;
}

}  // namespace Corvane::Kelvara2::EventViews
