#include "app/core/scene/CloseLook.h"

#include <algorithm>

#include "app/core/quality/FeatureAvailability.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/bodies/SurfaceActionQueue.h"
#include "sky/render/hires/HDSurface.h"
#include "sky/render/hires/TileFiles.h"

ENGINE_REGISTER(Corvane::Kelvara2::CloseLook, "CloseLook")

namespace Corvane::Kelvara2 {

using Sky::SolarObject;

namespace {

// Shares of the screen's shorter side. The gap between them keeps the mode from flickering.
constexpr float DetailFrom = 0.5f, DetailUntil = 0.4f;

constexpr const char* DetailMode = "AtlasMode";
constexpr const char* Names = "Atlas";

constexpr int TextureLodOfWeakDevices = 3;
constexpr int FinestTiles = 4, FinestTilesOfWeakDevices = 2;

}  // namespace

void CloseLook::Describe(Engine::ClassBuilder<CloseLook>& c) {
    c.FrameOrder(-695);
}

SolarObject* CloseLook::Followed() const {
    auto* followed = dynamic_cast<SolarObject*>(SkyCore::skyViewer->FollowObject());
    return dynamic_cast<Sky::MissionSolarObject*>(followed) ? nullptr : followed;
}

void CloseLook::TurnTo(SolarObject* world) {
    SetDetail(false);
    world_ = world;
    const auto* shown = world ? SkyCore::solar->GetSolarSceneObject(world) : nullptr;
    body_ = shown ? shown->surfaceBody : nullptr;
    hasDetail_ = body_ && (world->AtlasAvailability() ||
                           Sky::HiRes::TileFiles::FinestLevel(Sky::HDSurface::FolderOf(*world)));
}

void CloseLook::ContentChanged() {
    TurnTo(world_);
}

void CloseLook::OnFrame() {
    if (SolarObject* followed = Followed(); followed != world_)
        TurnTo(followed);
    if (!body_)
        return;
    SetDetail(WantsDetail());
    if (auto* ground = dynamic_cast<Sky::HDSurface*>(body_->GetSurface("HD")))
        ground->SetDrawLevelLimit(FeatureAvailability::TextureMaxLod() <= TextureLodOfWeakDevices
                                      ? FinestTilesOfWeakDevices
                                      : FinestTiles);
    UpdateNames();
}

bool CloseLook::WantsDetail() const {
    if (!hasDetail_ || States::isOrreryMode)
        return false;
    const float side = float(std::min(Engine::Screen::Width(), Engine::Screen::Height()));
    const float share = SkyCore::skyViewer->PixelSize(*world_) / side;
    return share > (body_->SurfaceMode() == DetailMode ? DetailUntil : DetailFrom);
}

void CloseLook::SetDetail(bool on) {
    const std::string mode = on ? DetailMode : "";
    // Other modes belong to the information panel.
    if (body_ && body_->SurfaceMode() != mode &&
        (body_->SurfaceMode().empty() || body_->SurfaceMode() == DetailMode))
        body_->SetSurfaceMode(mode);
}

/// Names follow the setting of all names; the tiles stay.
void CloseLook::UpdateNames() {
    const Sky::BaseSurface* names = body_->GetSurface(Names);
    if (!names || body_->SurfaceMode() != DetailMode || !body_->actionQueue->IsIdle())
        return;
    const bool wanted = States::isCaptions && world_->AtlasAvailability();
    if (wanted == names->GetNode()->ActiveSelf())
        return;
    if (wanted)
        body_->EnableSurface(Names, true);
    else
        body_->DisableSurface(Names, true);
}

}  // namespace Corvane::Kelvara2
