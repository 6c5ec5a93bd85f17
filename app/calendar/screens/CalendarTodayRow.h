#pragma once

#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Kelvara2 {

/// Stands between past and coming events.
class CalendarTodayRow : public Interface::Control {
    ENGINE_CLASS(CalendarTodayRow)

public:
    /// Shows the sky of now, or leads to the page for any other date.
    Engine::Ref<Interface::TextButton> currentTimeButton, timePickerButton;

    /// Where there isn't room for both, each gets half of the row.
    void OnLayout() override;
};

}  // namespace Corvane::Kelvara2
