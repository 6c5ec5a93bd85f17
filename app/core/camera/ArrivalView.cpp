#include "app/core/camera/ArrivalView.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "app/core/camera/CameraFlight.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2::ArrivalView {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
using SkyObjectExtensions::GetLocalRotation;

namespace {

constexpr double FacesAway = 0.8;  // cosine: a rocket that stands upright

/// Away from the ground from which a spacecraft starts or over which it flies low; else none.
std::optional<Vector3D> ZenithOf(SkyObject& object, double jd) {
    if (!SkyObjectExtensions::IsSolarObjectAtLaunch(&object, jd) &&
        !SkyObjectExtensions::IsNearGround(&object, jd))
        return std::nullopt;
    // Not by the bodies' places in the scene, which may still be those of another date.
    return static_cast<Sky::SolarObject&>(object).baseObject->GetEclipticPosition(jd).normalized();
}

/// A view past a spacecraft, turned until the edge of the world that looks largest from there comes
/// into it.
Vector3D WithWorld(const Sky::SolarObject& craft, double jd, const Vector3D& forward) {
    constexpr double EdgeOffCentre = 12 * MathLib::MathEx::Deg2Rad;
    constexpr double Dot = 1 * MathLib::MathEx::Deg2Rad;  // half as wide it isn't worth a turn
    const Vector3D place = craft.baseObject->GetHeliocentricEclipticPosition(jd, false);
    Vector3D toWorld;
    double size = std::sin(Dot);
    for (const Sky::SolarObject* world : Sky::Objects::Instance().solarObjects) {
        const Vector3D way = world->baseObject->GetHeliocentricEclipticPosition(jd, false) - place;
        if (const double its = world->baseObject->Radius / way.magnitude();
            its > size && world != Sky::Objects::sun()) {
            size = its;
            toWorld = way;
        }
    }
    const double toEdge = Vector3D::Angle(forward, toWorld) - std::asin(std::min(size, 1.0));
    if (toWorld == Vector3D::zero || toEdge < EdgeOffCentre)
        return forward;
    return QuaternionD::AngleAxis(toEdge - EdgeOffCentre, Vector3D::Cross(forward, toWorld)) *
           forward;
}

/// The direction `forward`, turned no farther than until a third of a world's disc lies in
/// daylight.
Vector3D OverDay(const Sky::SolarObject& world, double jd, const Vector3D& forward) {
    const double farthest = std::acos(-1.0 / 3);  // A third of the disc is lit.
    // Comets have no place in the scene until somebody chooses them.
    const Vector3D fromSun =
        world.baseObject->GetHeliocentricEclipticPosition(jd, false).normalized();
    if (Vector3D::Angle(fromSun, forward) <= farthest)
        return forward;
    Vector3D axis = Vector3D::Cross(fromSun, forward);
    if (axis.sqrMagnitude() == 0)
        axis = Vector3D::up;
    return QuaternionD::AngleAxis(farthest, axis.normalized()) * fromSun;
}

}  // namespace

Vector3D Turned(const SkyObject& object, double jd, const Vector3D& forward) {
    if (const auto* craft = dynamic_cast<const Sky::MissionSolarObject*>(&object))
        return WithWorld(*craft, jd, forward);
    const auto* world = dynamic_cast<const Sky::SolarObject*>(&object);
    return world && world != Sky::Objects::sun() ? OverDay(*world, jd, forward) : forward;
}

QuaternionD Of(SkyObject& object, double jd, double launchJD) {
    const QuaternionD rotation = GetLocalRotation(&object, jd);
    const Vector3D forward = rotation * Vector3D::forward, up = rotation * Vector3D::up;
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    if (!zenith)
        return ViewRotation(Turned(object, jd, (0.8 * forward - 0.2 * up).normalized()), up);

    // From above, whether it climbs, falls or flies along the ground
    const double climb = Vector3D::Dot(forward, *zenith);
    if (climb > FacesAway)  // The horizon comes up from below when the rocket leans over.
        return ViewRotation(-forward.normalized(), up.normalized());
    const Vector3D& course = climb < -FacesAway ? up : forward;
    const Vector3D ahead = (course - Vector3D::Dot(course, *zenith) * *zenith).normalized();
    return ViewRotation(Turned(object, jd, (0.8 * ahead - 0.2 * *zenith).normalized()), *zenith);
}

Vector3D DownOn(SkyObject& object, double jd, double launchJD) {
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    return -zenith.value_or((GetLocalRotation(&object, jd) * Vector3D::up).normalized());
}

void Plan(CameraFlight& flight, SkyObject& from, SkyObject& to, double distance,
          const QuaternionD& view, float time) {
    if (!SkyObjectExtensions::IsStationar(&to)) {
        flight.SetAnimation(&from, &to, distance, view, time);
        return;
    }
    const QuaternionD tilt = QuaternionD::AngleAxis(LandedTilt, view * Vector3D::right);
    flight.SetAnimation(&from, &to, distance, tilt * view, time);
    flight.SetFinalExtRotation(tilt);
}

}  // namespace Corvane::Kelvara2::ArrivalView
