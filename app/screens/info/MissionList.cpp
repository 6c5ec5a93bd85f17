/*
 * Shows one row for a mission, with icon, localized name and a comment. `SetMissions` replaces the
 * data and resets the list, which then asks for its count and for rows through the overridden
 * methods. A tap travels from the row to `OnItemClick` and from there to the parent `MissionView`,
 * whose event carries the mission on.
 */
#include "app/screens/info/MissionList.h"

#include <fmt/format.h>

#include <utility>

#include "app/screens/info/MissionView.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::ListItem;
using Interface::Sprite;

ENGINE_REGISTER(Corvane::Kelvara2::MissionList, "MissionList")
void MissionList::Describe(Engine::ClassBuilder<MissionList>&) {}

namespace {

Engine::Ref<Engine::Texture> LoadIcon(const std::string& icon) {
    const std::string path = "Textures/Interface/Search/" + icon;
    // From a scale of 2 upwards the "@2x" file is taken, below that the plain one.
    const bool isFine = Utils::PixelScale(Utils::BigScale) >= 2;
    return Engine::Resources::Load<Engine::Texture>(isFine ? path + "@2x" : path);
}

}  // namespace

// Also used by `MissionView` for sorting, so the order matches the names that are shown.
std::string MissionList::TitleOf(const Sky::MissionData& mission) {
    return Localization::Localize("name_" + mission.Tag(), "name");
}

void MissionList::SetMissions(std::vector<const Sky::MissionData*> missions) {
    // The list keeps pointers and does not own the missions: they must outlive their stay in it.
    missionItems_ = std::move(missions);
    ResetContent();
}

int MissionList::ItemCount(int /*section*/) {
    return static_cast<int>(missionItems_.size());
}

// --- Rows ---

Control* MissionList::CreateItem(int section, int index) {
    // The index must be below `ItemCount`; it is not checked here.
    const Sky::MissionData& mission = *missionItems_[index];
    ListItem& row = TakeRow();
    row.GetNode()->SetName(mission.Tag());
    SetIcon(row, mission.Icon());
    row.UpdateBorders();
    // The row remembers its place, not its mission; the mission is looked up at the time of the
    // tap.
    row.OnButtonClick.Set(
        [this, section, index](Interface::Button&) { OnItemClick(section, index); });
    row.SetText(TitleOf(mission));
    row.SetComment(Localization::Localize("MISSION_TYPE_TAG_VALUE_" + mission.Tag(), "info"));
    row.SetTextColorTag("cellTextColor");
    row.SetCommentColorTag("cellBottomTextColor");
    Interface::UIUtils::ApplyStyles(row.GetNode());
    return &row;
}

void MissionList::SetIcon(ListItem& row, const std::string& icon) {
    const Engine::Ref<Engine::Texture> texture = LoadIcon(icon);
    if (!texture) {
        // A row may come with an icon from before. Without a texture that icon is removed, or the
        // row would show a picture that is not its own.
        if (Control* old = row.Left())
            Engine::Destroy(old->GetNode());
        row.SetLeft(nullptr);
        return;
    }
    if (!row.Left())
        row.SetLeft(Interface::UIUtils::MakeStyled<Control>("Templates/Interface/Search/Icon"));
    // The icon template needs at least one sprite; the first one found gets the texture.
    row.Left()->GetNode()->GetAllInChildren<Sprite>(true).front()->SetTextureAsync(texture);
}

void MissionList::OnItemClick(int section, int index) {
    Engine::Log::Info(fmt::format("On item click {} {}", section, index));
    // Without a `MissionView` directly above, the tap has no effect beyond the log.
    if (auto* view = GetNode()->Parent()->Get<MissionView>())
        view->OnMissionItemSelected.Raise(*missionItems_[index]);
}

}  // namespace Corvane::Kelvara2
