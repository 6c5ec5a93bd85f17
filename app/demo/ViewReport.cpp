#include "app/demo/ViewReport.h"

#include <fmt/format.h>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/core/Log.h"
#include "sky/model/SolarObject.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/hires/HDSurface.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::ViewReport, "ViewReport")

void ViewReport::Describe(Engine::ClassBuilder<ViewReport>& c) {
    c.FrameOrder(-710);
    c.Field("Selected", &ViewReport::Selected, &ViewReport::Ignore)
        .Field("Follows", &ViewReport::Follows, &ViewReport::Ignore)
        .Field("Stack", &ViewReport::Stack, &ViewReport::Ignore)
        .Field("Tracked", &ViewReport::Tracked, &ViewReport::Ignore)
        .Field("Distance", &ViewReport::Distance, &ViewReport::Ignore)
        .Field("Flying", &ViewReport::Flying, &ViewReport::Ignore)
        .Field("MaxSpeed", &ViewReport::MaxSpeed, &ViewReport::Ignore);
}

namespace {

std::string TextOf(const FollowEntry& entry) {
    return entry ? entry->SkyObj->tag() + " " + entry->Tag : "nothing";
}

}  // namespace

std::string ViewReport::Selected() const {
    Sky::SkyObject* selected = SkyCore::selection->SelectedObject();
    return selected ? selected->tag() : "nothing";
}

std::string ViewReport::Follows() const {
    return TextOf(SkyCore::skyViewer->FollowTaggedObject());
}

std::string ViewReport::Stack() const {
    std::string text;
    for (const FollowEntry& entry : SkyCore::skyViewer->FollowStack())
        text += (text.empty() ? "" : ", ") + TextOf(entry);
    return text;
}

std::string ViewReport::Tracked() const {
    Sky::SkyObject* tracked = SkyCore::skyViewer->TrackedObject();
    return tracked ? tracked->tag() : "nothing";
}

std::string ViewReport::Distance() const {
    return fmt::format("{:.3g}", SkyCore::skyViewer->cameraManager->CameraDistance());
}

std::string ViewReport::Flying() const {
    return SkyCore::skyViewer->cameraManager->Flying() ? "yes" : "no";
}

std::string ViewReport::MaxSpeed() const {
    return fmt::format("{:.3g}", KelvaraTimeManager::Instance().MaxSpeed);
}

void ViewReport::OnFrame() {
    const bool flying = SkyCore::skyViewer->cameraManager->Flying();
    if (wasFlying_ && !flying)
        Engine::Log::Info("arrived: " + Follows() + ", " + Distance());
    wasFlying_ = flying;
    ReportGround();
}

void ViewReport::ReportGround() {
    const auto* followed = dynamic_cast<Sky::SolarObject*>(SkyCore::skyViewer->FollowObject());
    const auto* shown = followed ? SkyCore::solar->GetSolarSceneObject(followed) : nullptr;
    const Sky::BaseBody* body = shown ? shown->surfaceBody.Get() : nullptr;
    const auto* ground = body ? dynamic_cast<Sky::HDSurface*>(body->GetSurface("HD")) : nullptr;
    const bool complete = ground && ground->ShowsTiles() && ground->IsSettled();
    if (complete && !wasComplete_)
        Engine::Log::Info("ground complete: " + followed->name);
    wasComplete_ = complete;
}

}  // namespace Corvane::Kelvara2
