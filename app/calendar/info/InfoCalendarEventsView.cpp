/*
 * Lists a given set of events and opens the one that is tapped. SetEvents only stores the set;
 * UpdateData passes it to the list control and scrolls to the shown date. Both UpdateData and
 * WillBePresented call Init first, so either may come first.
 */
#include "app/calendar/info/InfoCalendarEventsView.h"

#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarView.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfoCalendarEventsView,
                "Corvane.Kelvara2.InfoCalendarEventsView")
void InfoCalendarEventsView::Describe(Engine::ClassBuilder<InfoCalendarEventsView>& c) {
    c.Field("_eventList", &InfoCalendarEventsView::eventList_);
}

bool InfoCalendarEventsView::Init() {
    if (!CalendarSubview::Init())
        return false;
    eventList_->ItemClicked.Set([this](CalendarList&, const CalendarListItemClickedEventArgs& row) {
        CalendarEventView::PresentEventViewAnimated(*_calendarView, eventList_->EventAt(row.Index));
    });
    Interface::UIUtils::ApplyStyles(GetNode());
    return true;
}

void InfoCalendarEventsView::WillBePresented(CalendarSubview* /*previousView*/) {
    Init();
    _calendarView->LayoutListClippingPanel({0, eventList_->BorderMin.y},
                                           {0, eventList_->BorderMax.y});
}

void InfoCalendarEventsView::UpdateData() {
    Init();
    CalendarProvider* provider = Provider();
    // Compares the pointers, not the contents. While the list is the same, repeated updates leave
    // the scroll position alone; a newly made list counts as a change even with equal events.
    if (!provider || eventList_->Events() == events_)
        return;
    eventList_->SetFormatter(provider->Formatter());
    eventList_->SetEvents(events_);
    eventList_->ScrollToShownDate();
}

}  // namespace Corvane::Kelvara2
