#pragma once

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarList.h"

namespace Corvane::Kelvara2 {

/// Events with their dates, in the order in which they are given.
class CalendarEventList : public CalendarList {
    ENGINE_CLASS(CalendarEventList)

public:
    /// Where all events are of one type.
    bool AreIconsHidden = false;

    virtual const CalendarEvents& Events() const { return events_; }
    /// Shows them from the first one.
    virtual void SetEvents(CalendarEvents events);
    /// The event of a row that was tapped; null when there is none.
    std::shared_ptr<CalendarEvent> EventAt(int index) const;
    /// To the first event that isn't over on the date that the scene shows, or to the last ones.
    void ScrollToShownDate();

    int ItemCount(int section) override;
    Interface::Control* CreateItem(int section, int index) override;

private:
    CalendarEvents events_;
};

}  // namespace Corvane::Kelvara2
