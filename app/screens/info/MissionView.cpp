/*
 * Sorts missions by their localized names and hands them to a child list, which stays hidden until
 * the page is enabled. Enabling scrolls to the start and builds the content afresh, and a chosen
 * mission leaves through `OnMissionItemSelected`.
 */
#include "app/screens/info/MissionView.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/texts/Localization.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/ClippingPanel.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::MissionView, "MissionView")
void MissionView::Describe(Engine::ClassBuilder<MissionView>&) {}

void MissionView::OnCreate() {
    Control::OnCreate();
    Engine::Log::Info("MissionView awake");
    List().SetActive(false);
}

MissionList& MissionView::List() {
    // Looked up on first use, because `Prepare` may come before `OnCreate`.
    if (!missionList_)
        missionList_ = &Interface::ControlExtensions::NeedChild<MissionList>(*this, "CommonList");
    return *missionList_;
}

void MissionView::Prepare(std::vector<const Sky::MissionData*> missions) {
    const auto& culture = Localization::RegionCultureInfo();
    // Compared by the rules of the person's region, not by character codes. Missions with equal
    // names keep the order they came in.
    std::ranges::stable_sort(missions, [&](const auto* a, const auto* b) {
        return culture.Compare(MissionList::TitleOf(*a), MissionList::TitleOf(*b)) < 0;
    });
    List().SetMissions(std::move(missions));
}

void MissionView::ScrollToStart() {
    List().ScrollToItem(0, 0, false);
}

void MissionView::OnEnableImplCorvane() {
    Control::OnEnableImplCorvane();
    ScrollToStart();
    MissionList& list = List();
    list.SetActive(true);
    list.BorderMin.y = 0;
    list.ResetContent();
    if (list.clippingPanel)
        list.clippingPanel->BorderMin.y = 0;
}

}  // namespace Corvane::Kelvara2
