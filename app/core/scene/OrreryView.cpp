#include "app/core/scene/OrreryView.h"

#include <utility>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/runtime/Time.h"
#include "foundation/MathEx.h"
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
    Objects::Instance().ResetGlobalMultiplier(on);
    if (!immediately)
        return;
    Objects::Instance().SetFakeSizeProgress(TargetProgress());
    if (SkyCore::skyViewer)
        SkyCore::skyViewer->InvalidateCaches();
}

void OrreryView::Update() {
    constexpr float Speed = 2.5f;  // of the whole way, a second
    float progress = Objects::Instance().FakeSizeProgress();
    if (progress == TargetProgress() || !SkyCore::skyViewer)
        return;
    SkyViewerScript& viewer = *SkyCore::skyViewer;
    // A flight ends first: its goal would leap away from under the camera.
    if (viewer.cameraManager->Flying()) {
        waitsForFlight_ = true;
        return;
    }
    if (std::exchange(waitsForFlight_, false))
        Objects::Instance().ResetGlobalMultiplier(States::isOrreryMode);
    const double radius = viewer.GetSurfaceRadius(viewer.FollowObject());
    MathLib::MathEx::go_to(progress, TargetProgress(), Speed * Engine::Time::Delta());
    Objects::Instance().SetFakeSizeProgress(progress);
    viewer.cameraManager->ChangeCameraOnOrreryProgress(viewer.FollowTaggedObject(), radius);
}

}  // namespace Corvane::Kelvara2
