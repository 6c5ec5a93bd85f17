#include "app/calendar/screens/CalendarGeneralView.h"

#include "app/calendar/screens/CalendarCategoryView.h"
#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarEventsCategoriesView.h"
#include "app/calendar/screens/CalendarTimePickView.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarGeneralView, "Corvane.Kelvara2.CalendarGeneralView")
void CalendarGeneralView::Describe(Engine::ClassBuilder<CalendarGeneralView>& c) {
    c.Field("_eventsCategoriesView", &CalendarGeneralView::eventsCategoriesView_)
        .Field("_categoryView", &CalendarGeneralView::categoryView_)
        .Field("_eventView", &CalendarGeneralView::eventView_)
        .Field("_timePickView", &CalendarGeneralView::timePickView_);
}

std::vector<CalendarSubview*> CalendarGeneralView::Subviews() const {
    return {eventsCategoriesView_.Get(), categoryView_.Get(), eventView_.Get(),
            timePickView_.Get()};
}

bool CalendarGeneralView::Init() {
    if (!CalendarView::Init())
        return false;
    for (CalendarSubview* page : Subviews())
        page->SetActive(false);
    PresentInitialWithoutAnimation(*eventsCategoriesView_);
    return true;
}

bool CalendarGeneralView::ShowEventInfo(const std::shared_ptr<CalendarEvent>& event) {
    if (!event || IsSliding())
        return false;
    while (DismissWithoutAnimation()) {
    }
    eventView_->SetEvent(event);
    return PresentWithoutAnimation(*eventView_);
}

Engine::Event<double, ICalendarPanel::Completion>& CalendarGeneralView::JdSelected() {
    return timePickView_->TimePicker().JdSelected;
}

Engine::Event<ICalendarPanel::Completion>* CalendarGeneralView::NowSelected() {
    return &eventsCategoriesView_->NowSelected;
}

}  // namespace Corvane::Kelvara2
