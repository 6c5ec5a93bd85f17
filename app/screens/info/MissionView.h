#pragma once

#include <vector>

#include "app/screens/info/MissionList.h"
#include "engine/core/Event.h"

namespace Corvane::Kelvara2 {

/// The page with the spacecraft that went to a body.
class MissionView : public Interface::Control {
    ENGINE_CLASS(MissionView)

public:
    Engine::Event<const Sky::MissionData&> OnMissionItemSelected;

    /// Shows them by their names in the person's language.
    void Prepare(std::vector<const Sky::MissionData*> missions);
    void ScrollToStart();

    void OnCreate() override;
    void OnEnableImplCorvane() override;

private:
    /// Also before this control was ever in view.
    MissionList& List();

    Engine::Ref<MissionList> missionList_;
};

}  // namespace Corvane::Kelvara2
