/*
 * Moves the sky between true sizes, progress 0, and the compact orrery, progress 1. Set stores the
 * wanted mode, and Update brings the progress towards it frame by frame through Show, which also
 * corrects the camera. The progress itself lives in Objects, so there is no second copy to keep in
 * step.
 */
#include "app/core/scene/OrreryView.h"

#include <utility>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Objects.h"

namespace Corvane::Kelvara2 {

using Sky::Objects;

namespace {

float TargetProgress() {
    return States::isOrreryMode ? 1 : 0;
}

}  // namespace

void OrreryView::Restore() {
    Objects::Instance().ResetGlobalMultiplier(States::isOrreryMode);
    Objects::Instance().SetFakeSizeProgress(TargetProgress());
}

void OrreryView::Set(bool on, bool immediately) {
    if (on != States::isOrreryMode && SkyCore::selection)
        SkyCore::selection->CleanHistory();
    States::isOrreryMode = on;
    States::Save();
    // Show resets the multiplier once, at the first step of a change, not here.
    isBeginning_ = true;
    if (immediately)
        Show(TargetProgress());
}

void OrreryView::Show(float progress) {
    if (std::exchange(isBeginning_, false))
        Objects::Instance().ResetGlobalMultiplier(States::isOrreryMode);
    SkyViewerScript* viewer = SkyCore::skyViewer.Get();
    if (!viewer || !viewer->FollowObject()) {
        Objects::Instance().SetFakeSizeProgress(progress);
        return;
    }
    // Taken before the sizes change: the camera needs the old radius to compare with the new one.
    const double radius = viewer->GetSurfaceRadius(viewer->FollowObject());
    Objects::Instance().SetFakeSizeProgress(progress);
    viewer->cameraManager->ChangeCameraOnOrreryProgress(viewer->FollowTaggedObject(), radius);
}

void OrreryView::Update() {
    constexpr float Speed = 2.5f;  // of the whole way, a second
    float progress = Objects::Instance().FakeSizeProgress();
    if (progress == TargetProgress() || !SkyCore::skyViewer)
        return;
    // A flight ends first: its goal would leap away from under the camera.
    if (SkyCore::skyViewer->cameraManager->Flying()) {
        // Once the flight is over, the change begins anew with a fresh multiplier.
        isBeginning_ = true;
        return;
    }
    // At 2.5 a second the whole way takes 0.4 seconds.
    MathLib::MathEx::go_to(progress, TargetProgress(), Speed * Engine::Time::Delta());
    Show(progress);
}

}  // namespace Corvane::Kelvara2
