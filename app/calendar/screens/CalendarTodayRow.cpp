/*
 * Sizes the two buttons of a row so that each is as wide as it wants, but no wider than its half.
 */
#include "app/calendar/screens/CalendarTodayRow.h"

#include <algorithm>

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarTodayRow, "Corvane.Kelvara2.CalendarTodayRow")
void CalendarTodayRow::Describe(Engine::ClassBuilder<CalendarTodayRow>& c) {
    c.Field("currentTimeButton", &CalendarTodayRow::currentTimeButton)
        .Field("timePickerButton", &CalendarTodayRow::timePickerButton);
}

void CalendarTodayRow::OnLayout() {
    constexpr float Gap = 4;  // points
    const float border = currentTimeButton->BorderMin.x;
    // A row of 304 points and a border of 10 give (304 - 4) / 2 - 10 = 140 as the limit for each
    // button.
    const float half = (Size(true).x - Gap) / 2 - border;
    for (Interface::TextButton* button : {currentTimeButton.Get(), timePickerButton.Get()})
        button->DesignSize.x = std::min(button->DesiredWidth(), half);
}

}  // namespace Corvane::Kelvara2
