#pragma once

#include "app/calendar/screens/CalendarView.h"
#include "app/screens/info/InfoPanelParts.h"

namespace Corvane::Kelvara2 {

class InfoCalendarEventsView;
class InfoCalendarEventView;

/// The calendar's section of the information panel: the events of one object, and a page about
/// each.
class InfoCalendarView : public CalendarView, public IInfoCalendar {
    ENGINE_CLASS(InfoCalendarView)

public:
    void SetEvents(std::vector<std::shared_ptr<CalendarEvent>> events) override;
    bool ShowObjectEvents() override;
    void ResetContent() override { UpdateData(); }
    bool CantGoBack() const override { return NavigationStack().size() < 2; }
    void OnBackButtonPressed() override { CalendarView::OnBackButtonPressed(); }

    bool Init() override;
    /// Closes the slider in which it lies.
    void Close() override;
    void UpdateAppearanceProgress(float /*progress*/) override {}

    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;

protected:
    std::vector<CalendarSubview*> Subviews() const override;

private:
    Engine::Ref<InfoCalendarEventsView> infoEventsView_;
    Engine::Ref<InfoCalendarEventView> eventView_;
};

}  // namespace Corvane::Kelvara2
