#include "app/core/camera/ArrivalView.h"

#include <cmath>
#include <optional>

#include "app/core/camera/CameraFlight.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"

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

}  // namespace

QuaternionD Of(SkyObject& object, double jd, double launchJD) {
    const QuaternionD rotation = GetLocalRotation(&object, jd);
    const Vector3D forward = rotation * Vector3D::forward, up = rotation * Vector3D::up;
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    if (!zenith)
        return ViewRotation((0.8 * forward - 0.2 * up).normalized(), up);

    // From above, whether it climbs, falls or flies along the ground
    const double climb = Vector3D::Dot(forward, *zenith);
    if (climb > FacesAway)  // The horizon comes up from below when the rocket leans over.
        return ViewRotation(-forward.normalized(), up.normalized());
    const Vector3D& course = climb < -FacesAway ? up : forward;
    const Vector3D ahead = (course - Vector3D::Dot(course, *zenith) * *zenith).normalized();
    return ViewRotation((0.8 * ahead - 0.2 * *zenith).normalized(), *zenith);
}

QuaternionD OverDay(const SkyObject& world, const QuaternionD& view) {
    const double farthest = std::acos(-1.0 / 3);  // A third of the disc is lit.
    const Vector3D toCamera = -(view * Vector3D::forward);
    const Vector3D toSun = Sky::Objects::sun()->position - world.position;
    const double beyond = Vector3D::Angle(toCamera, toSun) - farthest;
    if (beyond <= 0)
        return view;
    Vector3D axis = Vector3D::Cross(toCamera, toSun);
    if (axis.sqrMagnitude() == 0)
        axis = view * Vector3D::up;
    return QuaternionD::AngleAxis(beyond, axis.normalized()) * view;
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
