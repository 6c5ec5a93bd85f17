/*
 * Lists missions in one section with rows of equal height, and has no section at all when there
 * are no missions.
 */
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "app/screens/info/SectionList.h"
#include "sky/model/missions/MissionData.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Kelvara2 {

/// Spacecraft with their pictures and what they were for. A tap goes to the `MissionView` above.
class MissionList : public Interface::SectionList {
    ENGINE_CLASS(MissionList)

public:
    static std::string TitleOf(const Sky::MissionData& mission);

    void SetMissions(std::vector<const Sky::MissionData*> missions);

    int SectionCount() override { return missionItems_.empty() ? 0 : 1; }
    int ItemCount(int section) override;
    Interface::Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Interface::Control* row, int section, int index) override;
    // The same for every row, so the space is known without building one: ten rows take 480
    // points.
    float GetItemSpace(int /*section*/, int /*index*/) override { return RowHeight; }
    void OnItemClick(int section, int index) override;

    void OnCreate() override;

private:
    static constexpr float RowHeight = 48;  // points

    Interface::ListItem& TakeRow();
    static void SetIcon(Interface::ListItem& row, const std::string& icon);
    void FollowSafeZone();

    // Plain pointers that own nothing: the missions have to outlive their stay in the list.
    std::vector<const Sky::MissionData*> missionItems_;
    std::deque<Engine::Ref<Interface::ListItem>> itemCache_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Kelvara2
