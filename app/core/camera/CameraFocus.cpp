// Flights to what was selected; the rest of the class stands in CameraManager.cpp.

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/core/camera/CameraManager.h"
#include "app/core/camera/FocusRoute.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using MathLib::MathEx::Deg2Rad;
using Sky::SkyObject;
using SkyObjectExtensions::GetLocalRotation;
using SkyObjectExtensions::IsSolarObjectAtLaunch;
using SkyObjectExtensions::IsStationar;
using SkyObjectExtensions::IsStationarSolarObject;

namespace {

constexpr float OpeningTime = 3, InteriorTime = 1;  // seconds

// Share of the screen's shorter side that a landed object fills on arrival
constexpr double LandedSize = 0.5;

constexpr double FacesAway = 0.8;  // cosine: a rocket that stands upright

/// Away from the ground from which a spacecraft starts or over which it flies low; else none.
std::optional<Vector3D> ZenithOf(SkyObject& object, double jd) {
    if (!IsSolarObjectAtLaunch(&object, jd) && !SkyObjectExtensions::IsNearGround(&object, jd))
        return std::nullopt;
    // Not by the bodies' places in the scene, which may still be those of another date.
    return static_cast<Sky::SolarObject&>(object).baseObject->GetEclipticPosition(jd).normalized();
}

}  // namespace

QuaternionD CameraManager::ArrivalView(SkyObject& object, double jd, double launchJD) {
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

Vector3D CameraManager::DownOn(SkyObject& object, double jd, double launchJD) {
    const std::optional<Vector3D> zenith = ZenithOf(object, launchJD);
    return -zenith.value_or((GetLocalRotation(&object, jd) * Vector3D::up).normalized());
}

void CameraManager::PlanArrival(SkyObject& from, SkyObject& to, const QuaternionD& view,
                                float time) {
    if (!IsStationar(&to)) {
        flight_.SetAnimation(&from, &to, targetCameraDistance_, view, time);
        return;
    }
    const QuaternionD tilt = QuaternionD::AngleAxis(LandedTilt, view * Vector3D::right);
    flight_.SetAnimation(&from, &to, targetCameraDistance_, tilt * view, time);
    flight_.SetFinalExtRotation(tilt);
}

void CameraManager::ChangeCameraOnUpdateFollowObject(const FollowEntry& previous,
                                                     const FollowEntry& entry, bool onSelection) {
    SkyObject& object = *entry->SkyObj;
    if (NoAnimation)
        flight_.StopAnimation();
    screenTouched_ = false;
    UpdateCameraDistances(entry, false);
    relativePosition_ = DirectionFrom(object);
    if (!onSelection) {
        OnZoomChanged(previous, entry);
    } else {
        const bool isLanded = IsStationarSolarObject(&object, Sky::ShownJD());
        targetCameraDistance_ =
            Fill(Viewer().SurfaceRadius(object), isLanded ? LandedSize : ArrivalSize);
        if (previous)
            FocusRoute(*this, *previous->SkyObj, object).Plan();
        else
            flight_.SetAnimation(nullptr, &object, targetCameraDistance_, {}, OpeningTime);
    }
    TuneFlightFinalizer(onSelection);
}

// The interior view of the information panel

void CameraManager::OnInfoModeChanged(const std::string& mode, Sky::IInfoObject* infoObject) {
    SkyObject* selected = SkyCore::selection->SelectedObject();
    openedBody_ = nullptr;
    if (mode != "Interior" || !selected || dynamic_cast<SkyObject*>(infoObject) != selected)
        return;
    openedBody_ = selected;
    SkyObject* followed = Viewer().FollowObject();
    Viewer().ResetFollowStack();
    UpdateCameraDistances(Viewer().FollowTaggedObject(), true);

    // As the body will stand when the camera arrives: time runs fast enough to see it spin.
    const double arrivalJD = Sky::ShownJD() + InteriorTime * Sky::TimeManager::Instance().JDspeed();
    const QuaternionD rotation = GetLocalRotation(selected, arrivalJD);
    const auto turn = [&](double degrees, const Vector3D& axis) {
        return QuaternionD::AngleAxis(degrees * Deg2Rad, rotation * axis);
    };
    const QuaternionD view = selected->tag() == "Santa"
                                 ? turn(-90, Vector3D::left) * turn(180, Vector3D::up) * rotation
                                 : turn(20, Vector3D::up) * turn(-40, Vector3D::right) * rotation;
    targetCameraDistance_ = Fill(Viewer().SurfaceRadius(*selected), ArrivalSize);
    flight_.SetAnimation(followed, selected, targetCameraDistance_, view, InteriorTime);
    TuneFlightFinalizer(false);
}

}  // namespace Corvane::Kelvara2
