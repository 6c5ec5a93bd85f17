/*
 * Runs the calendar inside the information panel with two pages: the list of an object's events,
 * presented at start, and the page about one event, hidden until it is needed. Events go to the
 * list page first; then the data is refreshed or the provider is set.
 */
#include "app/calendar/info/InfoCalendarView.h"

#include "app/calendar/info/InfoCalendarEventView.h"
#include "app/calendar/info/InfoCalendarEventsView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::InfoCalendarView, "Corvane.Kelvara2.InfoCalendarView")
void InfoCalendarView::Describe(Engine::ClassBuilder<InfoCalendarView>& c) {
    c.Field("_infoEventsView", &InfoCalendarView::infoEventsView_)
        .Field("_eventView", &InfoCalendarView::eventView_);
}

std::vector<CalendarSubview*> InfoCalendarView::Subviews() const {
    return {infoEventsView_.Get(), eventView_.Get()};
}

bool InfoCalendarView::Init() {
    // The fields below are set up when the base class reports success; otherwise the pages stay
    // untouched.
    if (!CalendarView::Init())
        return false;
    eventView_->SetActive(false);
    PresentInitialWithoutAnimation(*infoEventsView_);
    return true;
}

void InfoCalendarView::SetEvents(std::vector<std::shared_ptr<CalendarEvent>> events) {
    infoEventsView_->SetEvents(
        std::make_shared<const std::vector<std::shared_ptr<CalendarEvent>>>(std::move(events)));
    if (Provider())
        UpdateData();
    else
        SetProvider(CalendarProvider::Instance());
}

bool InfoCalendarView::ShowObjectEvents() {
    // The loop has no body: the call itself takes one page off at a time until it returns false.
    while (DismissWithoutAnimation()) {
    }
    return !IsSliding();
}

void InfoCalendarView::Close() {
    // CloseSlider may be empty, and then nothing happens.
    if (const auto& closeSlider = InfoPanelParts::Current().CloseSlider)
        closeSlider(true);
}

// The clipping panel has a camera of its own, which would go on drawing.

void InfoCalendarView::OnEnableImplCorvane() {
    CalendarView::OnEnableImplCorvane();
    if (ListClippingPanel())
        ListClippingPanel()->SetActive(true);
}

void InfoCalendarView::OnDisableImplCorvane() {
    CalendarView::OnDisableImplCorvane();
    if (ListClippingPanel())
        ListClippingPanel()->SetActive(false);
}

}  // namespace Corvane::Kelvara2
