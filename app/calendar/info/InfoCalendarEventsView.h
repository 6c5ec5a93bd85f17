#pragma once

#include "app/calendar/screens/CalendarEventList.h"
#include "app/calendar/screens/CalendarSubview.h"

namespace Corvane::Kelvara2 {

/// The events of the object that the information panel is about.
class InfoCalendarEventsView : public CalendarSubview {
    ENGINE_CLASS(InfoCalendarEventsView)

public:
    /// Shown with the next `UpdateData`.
    void SetEvents(CalendarEvents events) { events_ = std::move(events); }

    bool Init() override;
    void UpdateData() override;
    void WillBePresented(CalendarSubview* previousView) override;

private:
    Engine::Ref<CalendarEventList> eventList_;
    CalendarEvents events_;
};

}  // namespace Corvane::Kelvara2
