/*
 * Finds corrections that keep the camera from sinking below the ground around a spacecraft.
 * KeepOverHorizon limits the angle from the zenith, and KeepOutOfGround measures against the
 * parent's surface. Both return a rotation to apply to the direction from the craft to the camera,
 * and identity when nothing has to change. Turn serves moves that must not tilt the horizon.
 */
#include "app/core/camera/GroundView.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2::GroundView {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
namespace MathEx = MathLib::MathEx;

namespace {

constexpr double Pi = std::numbers::pi;

// From the zenith of a landed spacecraft
constexpr double HighestView = 0.15 * Pi, LowestView = 0.43 * Pi;
constexpr double SoftHighestView = 0.105 * Pi, SoftLowestView = 0.4945 * Pi;
constexpr double LooksUp = 0.8;          // cosine: a rocket that stands upright
constexpr double AngleRubberStep = 0.2;  // share of the way in a frame

/// The part of `v` across the axis, of length 1.
Vector3D Across(const Vector3D& v, const Vector3D& axis) {
    return (v - Vector3D::Dot(v, axis) * axis).normalized();
}

}  // namespace

// A rocket standing upright has its forward axis near the vertical, so its own up points sideways.
// Within about 37 degrees, cosine 0.8, the direction away from the parent's centre replaces it.
Vector3D Zenith(SkyObject& object, double jd, bool atLaunch) {
    const QuaternionD rotation = SkyObjectExtensions::GetLocalRotation(&object, jd);
    const Sky::SolarObject* parent =
        atLaunch ? SkyObjectExtensions::GetParent(&object, jd) : nullptr;
    if (parent) {
        const Vector3D away = (object.position - parent->position).normalized();
        if (Vector3D::Dot((rotation * Vector3D::forward).normalized(), away) > LooksUp)
            return away;
    }
    return (rotation * Vector3D::up).normalized();
}

// Neither direction may lie along the zenith, as no side or azimuth could be derived from it.
QuaternionD Turn(const Vector3D& from, const Vector3D& to, const Vector3D& zenith) {
    // First up or down, then round the zenith: the horizon stays level.
    const Vector3D side = Vector3D::Cross(zenith, from).normalized();
    const QuaternionD elevation = QuaternionD::FromToRotation(Across(from, side), Across(to, side));
    const QuaternionD azimuth =
        QuaternionD::FromToRotation(Across(from, zenith), Across(to, zenith));
    return azimuth * elevation;
}

QuaternionD KeepOverHorizon(const Vector3D& direction, const Vector3D& zenith, bool atLaunch,
                            bool isHeld) {
    Vector3D axis;
    double angle = 0;
    QuaternionD::FromToRotation(direction, zenith).GetAxisAngleAbs(axis, angle);
    // Allowed are 27 to 77.4 degrees from the zenith. At launch the upper bound on height is
    // dropped, so the camera may look straight down.
    if (angle <= LowestView && (atLaunch || angle >= HighestView))
        return QuaternionD::identity;
    const double soft =
        MathEx::ClampRubber(angle, HighestView, LowestView, SoftHighestView, SoftLowestView);
    // While held, the limit acts at once. After release each call covers a fifth of the way: from
    // 85 degrees towards 80 it gives 84.
    const double now = isHeld ? soft : std::lerp(angle, soft, AngleRubberStep);
    // The axis turns the direction towards the zenith, so a negative angle leads from the zenith
    // back to the camera's side.
    const Vector3D allowed = (QuaternionD::AngleAxis(-now, axis) * zenith).normalized();
    return QuaternionD::FromToRotation(direction, allowed);
}

QuaternionD KeepOutOfGround(SkyObject& craft, double jd, const Vector3D& direction, double distance,
                            SkyViewerScript& viewer) {
    constexpr double Room = 0.1;  // above the ground, in distances from the craft
    Sky::SolarObject* parent = dynamic_cast<Sky::MissionSolarObject*>(&craft)
                                   ? SkyObjectExtensions::GetParent(&craft, jd)
                                   : nullptr;
    const Vector3D offset = parent ? craft.position - parent->position : Vector3D::zero;
    const double height = offset.magnitude();
    // Covers a craft without a parent too, so parent is not null below and the division by height
    // is possible.
    if (height == 0)
        return QuaternionD::identity;
    // By the law of cosines: in the triangle of the body's centre, the craft and the camera.
    const double ground = viewer.SurfaceRadius(*parent) + Room * distance;
    // The smallest cosine from the zenith that keeps the camera at the ground radius or above. For
    // radius 1, height 1 and distance 0.1, ground is 1.01 and the result 0.0505, about 3 degrees
    // above level. The distance must not be 0.
    const double lowest =
        ((ground - height) * (ground + height) / distance - distance) / (2 * height);
    const Vector3D zenith = offset / height;
    if (Vector3D::Dot(direction, zenith) >= lowest)
        return QuaternionD::identity;
    Vector3D axis = Vector3D::Cross(zenith, direction);
    // Straight below the craft the cross product vanishes, and any axis across the zenith will do.
    if (axis.sqrMagnitude() == 0)
        axis = zenith.orthogonal();
    // A craft lying deep enough below the required radius gives a value above 1. Clamped, it puts
    // the camera at the zenith.
    const double angle = std::acos(std::clamp(lowest, -1.0, 1.0));
    return QuaternionD::FromToRotation(direction, QuaternionD::AngleAxis(angle, axis) * zenith);
}

}  // namespace Corvane::Kelvara2::GroundView
