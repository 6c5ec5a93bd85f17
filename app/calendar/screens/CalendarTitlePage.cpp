/*
 * Gives a calendar page its title and a way back. Set-up finds the title and the back button
 * inside the bar, and a click on the button leads through GoBack to the calendar view's animated
 * dismissal.
 */
#include "app/calendar/screens/CalendarTitlePage.h"

#include "app/calendar/screens/CalendarView.h"
#include "foundation/device/Audio.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

using Interface::Button;
using Interface::ControlExtensions::GetChild;
using Interface::ControlExtensions::NeedChild;

ENGINE_REGISTER(Corvane::Kelvara2::CalendarTitlePage, "Corvane.Kelvara2.CalendarTitlePage")
void CalendarTitlePage::Describe(Engine::ClassBuilder<CalendarTitlePage>& c) {
    c.Field("_titleBar", &CalendarTitlePage::titleBar_);
}

bool CalendarTitlePage::Init() {
    if (!CalendarSubview::Init())
        return false;
    // A page without a bar still counts as set up; titleControl_ stays null and SetTitle then does
    // nothing.
    if (!titleBar_)
        return true;
    titleBar_->ForceInit();
    titleControl_ = &NeedChild<Interface::SpriteText>(*titleBar_, "CalendarTitle");
    NeedChild<Button>(*titleBar_, "BackButton").OnButtonClick.Set([this](Button&) { GoBack(); });
    if (auto* wheel = GetChild<Control>(*titleBar_, "NavigationWaitWheel"))
        wheel->SetActive(false);
    return true;
}

void CalendarTitlePage::SetTitle(const std::string& title) {
    if (titleControl_)
        titleControl_->SetText(title);
}

void CalendarTitlePage::GoBack() {
    // The click sounds even if the view refuses, as it does during a slide.
    Audio::PlayClick();
    _calendarView->DismissAnimated();
}

}  // namespace Corvane::Kelvara2
