#pragma once

#include "app/calendar/screens/CalendarView.h"
#include "app/screens/main_screen/MainScreenParts.h"

namespace Corvane::Kelvara2 {

class CalendarCategoryView;
class CalendarEventView;
class CalendarEventsCategoriesView;
class CalendarTimePickView;

/// The calendar of the main screen: its root page has all events and categories, from which people
/// go on to one event, one category, or any date.
class CalendarGeneralView : public CalendarView, public ICalendarPanel {
    ENGINE_CLASS(CalendarGeneralView)

public:
    /// On top of the root page, at once. False without an event, and while a page slides.
    bool ShowEventInfo(const std::shared_ptr<CalendarEvent>& event);

    Engine::Event<double, Completion>& JdSelected() override;
    Engine::Event<Completion>* NowSelected() override;

    bool Init() override;

protected:
    std::vector<CalendarSubview*> Subviews() const override;

private:
    Engine::Ref<CalendarEventsCategoriesView> eventsCategoriesView_;
    Engine::Ref<CalendarCategoryView> categoryView_;
    Engine::Ref<CalendarEventView> eventView_;
    Engine::Ref<CalendarTimePickView> timePickView_;
};

}  // namespace Corvane::Kelvara2
