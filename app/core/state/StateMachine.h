#pragma once

#include <functional>

#include "app/core/scene/IMainScreen.h"
#include "engine/core/Classes.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Names the panel of the main screen that people use.
class StateMachine : public Engine::Component {
    ENGINE_CLASS(StateMachine)
public:
    enum class Panel { Sky, Select, Info, Tutorial, NoPanel };

    Engine::Ref<IMainScreen> interfaceScript;
    std::function<void()> ActivePanelChanged;

    Panel ActivePanel() const { return activePanel_; }
    void SetActivePanel(Panel panel);

private:
    Panel activePanel_ = Panel::NoPanel;
};

}  // namespace Corvane::Kelvara2
