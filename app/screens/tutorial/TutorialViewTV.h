#pragma once

#include <vector>

#include "app/core/state/StateMachine.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Kelvara2 {

/// The welcome for a television with a remote control: what its keys do, and the way into the sky.
/// Nothing in this program opens it.
class TutorialViewTV : public Interface::Panel {
    ENGINE_CLASS(TutorialViewTV)
public:
    Engine::Ref<Interface::SpriteText> title, playTitle;
    Engine::Ref<Interface::TabControl> tabControl;
    std::vector<Engine::Ref<Interface::SpriteText>> remoteTexts;

    /// What comes next.
    StateMachine::Panel SelectCurrent();
    void DPadPressed(Interface::DPad) {}

    void OnCreate() override;
    Interface::PanelAnchorType PanelAnchorX() const override {
        return Interface::PanelAnchorType::Full;
    }

protected:
    void WillOpen() override;

private:
    bool firstLaunch_ = true;
};

}  // namespace Corvane::Kelvara2
