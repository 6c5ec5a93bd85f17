#pragma once

#include <string>
#include <vector>

#include "app/screens/info/RowList.h"
#include "sky/model/missions/MissionData.h"

namespace Corvane::Kelvara2 {

/// Spacecraft with their pictures and what they were for. A tap goes to the `MissionView` above.
class MissionList : public RowList {
    ENGINE_CLASS(MissionList)

public:
    static std::string TitleOf(const Sky::MissionData& mission);

    void SetMissions(std::vector<const Sky::MissionData*> missions);

    int SectionCount() override { return missionItems_.empty() ? 0 : 1; }
    int ItemCount(int section) override;
    Interface::Control* CreateItem(int section, int index) override;
    float GetItemSpace(int /*section*/, int /*index*/) override { return RowHeight; }
    void OnItemClick(int section, int index) override;

private:
    static constexpr float RowHeight = 48;  // points

    static void SetIcon(Interface::ListItem& row, const std::string& icon);

    std::vector<const Sky::MissionData*> missionItems_;
};

}  // namespace Corvane::Kelvara2
