/*
 * Lets a finger turn the view around while an object stays on the screen. The finger's turn is
 * first tried out to see how near the object would come to the edge; depending on that it is
 * applied, weakened or replaced by a slow turn back. Afterwards the viewer's extra rotation is
 * worked out anew from the result, and for a stationary object the horizon is levelled as well.
 */
#include "app/core/camera/AutoRotation.h"

#include <algorithm>
#include <cmath>

#include "app/core/camera/ArrivalView.h"
#include "app/core/camera/CameraControl.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/TimeManager.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
namespace MathEx = MathLib::MathEx;

namespace {

// The view turns back once the object is this far on its way from the middle to the screen's edge
constexpr double TurnsBack = 0.3;
constexpr double TurnBackStep = 0.02, LeastTurnBackStep = 0.001;

constexpr double LeastRoll = 0.02;  // radians by which a landed spacecraft may lean

/// 0 in the middle half of the screen, 1 from the edge on.
double ShareToEdge(double offset, double screen) {
    // The offset counts from the middle: on a screen of 1000 pixels 250 gives 0, 375 gives 0.5 and
    // 500 gives 1.
    return MathEx::clamp01((offset - screen / 4) / (screen / 4));
}

Vector3D DirectionTo(const SkyObject& object, SkyViewerScript& viewer) {
    return (object.position - viewer.Position()).normalized();
}

// Stores the turn from the object's direction to the view's, so it has to follow each change of
// the viewer's rotation.
void UpdateExtRotation(SkyViewerScript& viewer, const SkyObject& object) {
    viewer.SetExtRotation(
        QuaternionD::FromToRotation(DirectionTo(object, viewer), viewer.Forward()));
}

void StandUpright(SkyViewerScript& viewer, SkyObject& object) {
    // Radians, share in a frame, radians a second
    constexpr double LargestRoll = 0.05, RollStep = 0.1, FastestRoll = 2;
    // Takes the extra rotation out again, which leaves the view that looks straight at the object.
    const QuaternionD straight =
        (QuaternionD::Inverse(viewer.ExtRotation()) * viewer.Rotation()).normalized();
    const Vector3D forward = straight * Vector3D::forward;
    const Vector3D zenith =
        (SkyObjectExtensions::GetLocalRotation(&object, Sky::ShownJD()) * Vector3D::up)
            .normalized();
    // The part of the zenith square to the view, so that the correction is a pure roll and the
    // object stays in the middle.
    const Vector3D up = (zenith - Vector3D::Dot(forward, zenith) * forward).normalized();
    const QuaternionD roll = QuaternionD::FromToRotation(straight * Vector3D::up, up);
    Vector3D axis;
    double angle = 0;
    roll.GetAxisAngleAbs(axis, angle);
    // Smaller leans are left alone, and those up to 0.05 are corrected in one go. A lean of 0.5 at
    // 60 frames a second turns by the smaller of 0.05 and 0.033.
    if (angle <= LeastRoll)
        return;
    // After a landing the horizon comes gently to its place.
    if (angle > LargestRoll)
        angle = std::min(RollStep * angle, FastestRoll * Engine::Time::Delta());
    const QuaternionD upright = (QuaternionD::AngleAxis(angle, axis) * straight).normalized();
    viewer.SetRotation(QuaternionD::AngleAxis(ArrivalView::LandedTilt, upright * Vector3D::right) *
                       upright);
    UpdateExtRotation(viewer, object);
}

}  // namespace

void AutoRotation(SkyViewerScript& viewer, CameraControl& control, SkyObject& object) {
    const QuaternionD byFinger = control.ExtRotation();
    const QuaternionD wanted = byFinger * viewer.Rotation();
    const Vector3D toObject = DirectionTo(object, viewer);
    const Vector3D screen = MathEx::WorldToScreenCenteredPoint(toObject, wanted, viewer.Tan());
    const double radius = viewer.PixelSize(object) / 2;
    // Measures from the object's near rim, so a disc that covers the middle counts as 0 however
    // large it is.
    const auto beyond = [&](double offset) { return std::max(std::abs(offset) - radius, 0.0); };
    // A negative z means behind the camera, where the screen coordinates say nothing; it counts as
    // fully at the edge.
    const double toEdge = screen.z < 0
                              ? 1
                              : std::max(ShareToEdge(beyond(screen.x), Engine::Screen::Width()),
                                         ShareToEdge(beyond(screen.y), Engine::Screen::Height()));
    if (toEdge > TurnsBack && !control.touched) {
        // At the edge the share is 0.7 * 0.02 = 0.014 a call. The lower limit keeps the turn from
        // stalling just above the threshold.
        const double share = std::max(LeastTurnBackStep, (toEdge - TurnsBack) * TurnBackStep);
        viewer.SetRotation(QuaternionD::Slerp(wanted, ViewRotation(toObject, viewer.Up()), share));
    } else {
        // The finger has its full effect in the middle, half of it at 0.5 and none at the edge, so
        // it can't push the object out.
        viewer.SetRotation(QuaternionD::Slerp(QuaternionD::identity, byFinger, 1 - toEdge) *
                           viewer.Rotation());
    }
    UpdateExtRotation(viewer, object);
    if (SkyObjectExtensions::IsStationar(&object))
        StandUpright(viewer, object);
}

}  // namespace Corvane::Kelvara2
