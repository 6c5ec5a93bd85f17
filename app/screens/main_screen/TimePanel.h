#pragma once

#include "app/core/time/TimePickView.h"
#include "app/screens/main_screen/MainScreenParts.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Kelvara2 {

/// A panel at the right edge with the drums for a date and time.
class TimePanel : public Interface::Panel, public ICalendarPanel {
    ENGINE_CLASS(TimePanel)

public:
    Engine::Ref<TimePickView> timePickView;
    Engine::Ref<Interface::Button> backButton;

    Engine::Event<double, Completion>& JdSelected() override { return timePickView->JdSelected; }
    Engine::Event<Completion>* NowSelected() override { return nullptr; }

    void OnCreate() override;

protected:
    void WillOpen() override;
    void WillClose() override;
};

}  // namespace Corvane::Kelvara2
