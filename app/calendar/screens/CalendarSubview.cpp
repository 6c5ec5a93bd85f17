#include "app/calendar/screens/CalendarSubview.h"

#include <utility>

#include "app/calendar/screens/CalendarView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarSubview, "Corvane.Kelvara2.CalendarSubview")
void CalendarSubview::Describe(Engine::ClassBuilder<CalendarSubview>& c) {
    c.Field("_calendarView", &CalendarSubview::_calendarView);
}

CalendarProvider* CalendarSubview::Provider() const {
    return _calendarView ? _calendarView->Provider() : nullptr;
}

bool CalendarSubview::Init() {
    return !std::exchange(isInit_, true);
}

void CalendarSubview::OnStart() {
    Control::OnStart();
    Init();
}

}  // namespace Corvane::Kelvara2
