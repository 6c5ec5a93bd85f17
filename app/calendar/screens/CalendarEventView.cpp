/*
 * Fills the page about one event with its name and description, and leads from there to the event
 * in the scene. PresentEventViewAnimated is the way in: it finds the page, hands it the event and
 * slides it in, after which the page reads its data from the provider.
 */
#include "app/calendar/screens/CalendarEventView.h"

#include "app/calendar/screens/CalendarView.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarEventView, "Corvane.Kelvara2.CalendarEventView")
void CalendarEventView::Describe(Engine::ClassBuilder<CalendarEventView>& c) {
    c.Field("_infoListTemplate", &CalendarEventView::infoListTemplate_);
}

void CalendarEventView::PresentEventViewAnimated(CalendarView& calendarView,
                                                 const std::shared_ptr<CalendarEvent>& event) {
    auto* page = calendarView.GetCalendarSubview<CalendarEventView>();
    // Checked before SetEvent, so that a refused call leaves the page's present event as it was.
    if (!event || !page || calendarView.IsSliding())
        return;
    page->SetEvent(event);
    calendarView.PresentAnimated(*page);
}

bool CalendarEventView::Init() {
    // WillBePresented and UpdateData call Init too; when the base class returns false, no second
    // info list is instantiated.
    if (!CalendarTitlePage::Init())
        return false;
    infoList_ = Engine::Instantiate(infoListTemplate_, GetNode())->Get<CalendarInfoList>();
    infoList_->clippingPanel = _calendarView->ListClippingPanel();
    infoList_->BorderMax.y = TitleBarHeight();
    infoList_->ViewButton().OnButtonClick.Set([this](Interface::Button&) { ViewButtonClicked(); });
    Interface::UIUtils::ApplyStyles(GetNode());
    return true;
}

void CalendarEventView::WillBePresented(CalendarSubview* /*previousView*/) {
    Init();
    infoList_->SetActive(true);
    // The panel is shared with other pages, so its borders are set anew for this list on each
    // presentation.
    _calendarView->LayoutListClippingPanel({0, infoList_->BorderMin.y},
                                           {0, infoList_->BorderMax.y});
}

void CalendarEventView::UpdateData() {
    Init();
    CalendarProvider* provider = Provider();
    if (!provider || !event_)
        return;
    SetTitle(provider->Formatter().FormatName(*event_));
    infoList_->SetText(provider->Formatter().FormatDescription(*event_));
    infoList_->SetIsViewButtonHidden(CalendarProvider::IsViewEventButtonHidden(*event_));
    _calendarView->HideWaitWheel();
}

void CalendarEventView::ViewButtonClicked() {
    // Fetched before the calendar closes and kept in a local variable, so the call after Close
    // doesn't look it up again.
    CalendarProvider* provider = Provider();
    if (!provider)
        return;
    Audio::PlayClick();
    _calendarView->Close();
    provider->ShowEvent(event_);
}

bool CalendarEventView::OnBackButtonPressed() {
    if (bigGallery_.IsOpen())
        HideBigGallery();
    else
        GoBack();
    return true;
}

}  // namespace Corvane::Kelvara2
