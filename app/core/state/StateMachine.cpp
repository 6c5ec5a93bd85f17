#include "app/core/state/StateMachine.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::StateMachine, "Corvane.Kelvara2.StateMachine")

void StateMachine::Describe(Engine::ClassBuilder<StateMachine>& c) {
    c.Field("interfaceScript", &StateMachine::interfaceScript);
}

void StateMachine::SetActivePanel(Panel panel) {
    if (panel == activePanel_)
        return;
    activePanel_ = panel;
    if (ActivePanelChanged)
        ActivePanelChanged();
}

}  // namespace Corvane::Kelvara2
