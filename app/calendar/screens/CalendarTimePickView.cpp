/*
 * Shows a time picker as a page of the calendar and goes back when the picker calls its
 * SettingTime handler. Each presentation first runs the set-up, then fills the picker from the
 * provider and refreshes its text; dismissal stops the picker.
 */
#include "app/calendar/screens/CalendarTimePickView.h"

#include "app/calendar/screens/CalendarView.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarTimePickView, "Corvane.Kelvara2.CalendarTimePickView")
void CalendarTimePickView::Describe(Engine::ClassBuilder<CalendarTimePickView>& c) {
    c.Field("_timeViewPick", &CalendarTimePickView::timeViewPick_);
}

bool CalendarTimePickView::Init() {
    // When the base reports false the rest is skipped, so WillBePresented can call Init at each
    // presentation.
    if (!CalendarTitlePage::Init())
        return false;
    SetTitle(LaterServices::Current().Localize("CALENDAR_CUSTOM_TIME", ""));
    // The page goes in place of the picker.
    timeViewPick_->SettingTime = [this] {
        _calendarView->DismissAnimated();
        return false;
    };
    Interface::UIUtils::ApplyStyles(GetNode());
    return true;
}

void CalendarTimePickView::WillBePresented(CalendarSubview* /*previousView*/) {
    Init();
    CalendarProvider::UpdateTimePicker(*timeViewPick_);
    timeViewPick_->UpdateText();
}

void CalendarTimePickView::WillBeDismissed(CalendarSubview* /*nextView*/) {
    timeViewPick_->timePicker->Stop();
}

}  // namespace Corvane::Kelvara2
