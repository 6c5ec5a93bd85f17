/*
 * Chooses how the camera flies between two zoom stages and hands the legs to its flight, with
 * start, goal, distance, rotation and time. Inwards, a goal that needs a preflight gets a turn on
 * the spot and then the legs of ArrivalView; other goals get a single leg. Outwards there is one
 * leg in each case, and mainly the rotation differs.
 */
#include "app/core/camera/StageRoute.h"

#include <cmath>
#include <numbers>

#include "app/core/camera/ArrivalView.h"
#include "app/core/camera/CameraManager.h"
#include "app/core/camera/ViewRotation.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "sky/model/Objects.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Kelvara2 {

namespace Log = Engine::Log;
using MathLib::QuaternionD;
using MathLib::Vector3D;
using Sky::SkyObject;
using SkyObjectExtensions::Direction;
using SkyObjectExtensions::GetLocalRotation;
using SkyObjectExtensions::GetParent;
using SkyObjectExtensions::IsSolarObjectAtLaunch;
using SkyObjectExtensions::PreflightRequired;

namespace {

constexpr float StageTime = 2, SameObjectTime = 1;

Vector3D Pole(SkyObject& object) {
    // The length of 1 matters, because LookDown passes this on as the forward direction of
    // ViewRotation.
    return (GetLocalRotation(&object, Sky::ShownJD()) * Vector3D::up).normalized();
}

/// Down on an object's equator, with another object at a side of the screen.
QuaternionD LookDown(SkyObject& object, const SkyObject& aside) {
    // The upper edge is at right angles to the way to the other object, which therefore lies left
    // or right. Were that object right above the pole, the cross product would vanish and
    // ViewRotation would ignore it.
    const Vector3D down = -Pole(object);
    return ViewRotation(down, Vector3D::Cross(down, Direction(object, aside)));
}

}  // namespace

void StageRoute::FlyInwards(int stage) {
    const double jd = Sky::ShownJD();
    if (PreflightRequired(&to_, jd, false)) {
        if (camera_.LogsFlights())
            Log::Info("Fly to child with preFlight");
        const QuaternionD down = ViewRotation(ArrivalView::DownOn(to_, jd, jd), Vector3D::up);
        // The turn lasts as many seconds as it has half circles: a quarter of a circle, pi / 2,
        // takes 0.5.
        const double turn =
            QuaternionD::Angle(SkyCore::skyViewer->Rotation(), down) / std::numbers::pi;
        // Start, goal and distance stay the same, so this leg only turns the camera.
        camera_.Flight().SetAnimation(&from_, &from_, camera_.CameraDistance(), down,
                                      static_cast<float>(std::abs(turn)));
        ArrivalView::Plan(camera_.Flight(), from_, to_, distance_, ArrivalView::Of(to_, jd, jd),
                          StageTime);
        return;
    }
    if (camera_.LogsFlights())
        Log::Info("Fly to child directly");
    if (&from_ == &to_) {
        camera_.Flight().SetAnimation(&from_, &from_, distance_, {}, SameObjectTime);
        return;
    }
    const SkyObject* selected = SkyCore::selection->SelectedObject();
    // With nothing selected the cast gives null, so LookDown, which needs the selection, isn't
    // reached.
    const bool besideMission = stage == 1 && dynamic_cast<const Sky::MissionSolarObject*>(selected);
    camera_.Flight().SetAnimation(
        &from_, &to_, distance_,
        besideMission ? LookDown(to_, *selected) : ViewRotation(Direction(from_, to_), Pole(from_)),
        StageTime);
}

void StageRoute::FlyOutwards() {
    const double jd = Sky::ShownJD();
    if (PreflightRequired(&from_, jd, false)) {
        Vector3D down = -Pole(from_);
        const SkyObject* parent =
            IsSolarObjectAtLaunch(&from_, jd) ? GetParent(&from_, jd) : nullptr;
        // At launch the camera looks at the parent instead, if the parent is more than 60 degrees
        // off the pole's axis in either sense: a product of 0.3 or -0.3 switches, 0.8 keeps the
        // view along the axis.
        if (parent && std::abs(Vector3D::Dot(down, Direction(*parent, from_))) < 0.5)
            down = Direction(from_, *parent);
        camera_.Flight().SetAnimation(&from_, &to_, distance_, ViewRotation(down, Vector3D::up),
                                      StageTime);
    } else if (&from_ == &to_) {
        camera_.Flight().SetAnimation(&from_, &from_, distance_, {}, SameObjectTime);
    } else {
        if (camera_.LogsFlights() && &to_ == Sky::Objects::sun() &&
            from_.type() == Sky::SkyObjectType::Star)
            Log::Info("Flight on zoom from star to sun occurs here");
        camera_.Flight().SetAnimation(&from_, &to_, distance_, LookDown(to_, from_), StageTime);
    }
}

}  // namespace Corvane::Kelvara2
