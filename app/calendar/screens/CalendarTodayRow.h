#pragma once

#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// Stands between past and coming events.
class CalendarTodayRow : public Interface::Control {
    ENGINE_CLASS(CalendarTodayRow)

public:
    /// Shows the sky of now, or leads to the page for any other date.
    Engine::Ref<Interface::Button> currentTimeButton, timePickerButton;
};

}  // namespace Corvane::Kelvara2
