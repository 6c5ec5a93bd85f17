#include "app/calendar/screens/CalendarTodayRow.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarTodayRow, "Corvane.Kelvara2.CalendarTodayRow")
void CalendarTodayRow::Describe(Engine::ClassBuilder<CalendarTodayRow>& c) {
    c.Field("currentTimeButton", &CalendarTodayRow::currentTimeButton)
        .Field("timePickerButton", &CalendarTodayRow::timePickerButton);
}

}  // namespace Corvane::Kelvara2
