/*
 * Presents one category under two tabs, its description and its events, of which one is active at
 * a time. A caller picks the tab, sets the category and then presents the page. UpdateData fills
 * both lists from the provider, whichever tab is selected, so that changing tabs needs no new
 * data.
 */
#include "app/calendar/screens/CalendarCategoryView.h"

#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarView.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Button;

ENGINE_REGISTER(Corvane::Kelvara2::CalendarCategoryView, "Corvane.Kelvara2.CalendarCategoryView")
void CalendarCategoryView::Describe(Engine::ClassBuilder<CalendarCategoryView>& c) {
    c.Field("_eventList", &CalendarCategoryView::eventList_)
        .Field("_infoListTemplate", &CalendarCategoryView::infoListTemplate_)
        .Field("_tabControl", &CalendarCategoryView::tabControl_)
        .Field("_infoCheckBox", &CalendarCategoryView::infoCheckBox_)
        .Field("_eventsCheckBox", &CalendarCategoryView::eventsCheckBox_);
}

// --- Set-up ---

bool CalendarCategoryView::Init() {
    // SelectTab, WillBePresented and UpdateData all call Init, so a false result from the base
    // class must end it before the handlers and the info list are made again.
    if (!CalendarTitlePage::Init())
        return false;
    eventList_->SetActive(false);
    eventList_->ItemClicked.Set([this](CalendarList&, const CalendarListItemClickedEventArgs& row) {
        const auto event = eventList_->EventAt(row.Index);
        if (!event)
            return;
        LaterServices::Current().LogEvent("CalendarCategoryView", "Event Selected", event->Name(),
                                          false);
        CalendarEventView::PresentEventViewAnimated(*_calendarView, event);
    });
    // Comes before the tab handler, because UpdateView dereferences infoList_.
    MakeInfoList();
    tabControl_->AddElement(infoCheckBox_.Get());
    tabControl_->AddElement(eventsCheckBox_.Get());
    tabControl_->OnElementSelected.Set([this](Interface::TabControl&, Interface::CheckBox&) {
        Audio::PlayClick();
        UpdateView();
    });
    Interface::UIUtils::ApplyStyles(GetNode());
    return true;
}

void CalendarCategoryView::MakeInfoList() {
    constexpr float Gap = 10;  // points, below the tabs
    infoList_ = Engine::Instantiate(infoListTemplate_, GetNode())->Get<CalendarGeneralInfoList>();
    infoList_->clippingPanel = _calendarView->ListClippingPanel();
    // The list starts at the lower edge of the tabs: with the tabs at 44 and 40 high, that is 84.
    infoList_->BorderMax.y = tabControl_->BorderMax.y + tabControl_->DesignSize.y;
    infoList_->SetImageTopOffset(Gap);
    infoList_->SetIsViewButtonHidden(true);
    infoList_->SetActive(false);
    // Without a provider there are no images to load, so the gallery is not made.
    if (CalendarProvider* provider = Provider())
        bigGallery_.Make(*this, provider->ImageProvider(), Interface::ScaleMode::ASPECT_FIT,
                         [this] { infoList_->HideBigGallery(bigGallery_); });
    infoList_->FullscreenButton().OnButtonClick.Set([this](Button&) {
        Audio::PlayClick();
        infoList_->ShowFullscreenImage(bigGallery_);
    });
}

// --- What is shown ---

void CalendarCategoryView::SelectTab(const char* tab) {
    // The tabs are added in Init, so it has to run before one can be selected by name.
    Init();
    tabControl_->SelectElement(tab);
}

void CalendarCategoryView::SetCategory(std::shared_ptr<CalendarCategory> category) {
    category_ = std::move(category);
    // With the old events gone, UpdateData finds null, sets the new category's events and scrolls
    // to the shown date.
    eventList_->SetEvents(nullptr);
}

void CalendarCategoryView::WillBePresented(CalendarSubview* /*previousView*/) {
    Init();
    UpdateView();
}

void CalendarCategoryView::UpdateView() {
    const bool isInfo = tabControl_->Selected == InfoTab;
    infoList_->SetActive(isInfo);
    eventList_->SetActive(!isInfo);
    const Control& list = isInfo ? static_cast<Control&>(*infoList_) : *eventList_;
    // The clipping panel belongs to the calendar view and serves its pages, so it is fitted again
    // to whichever list is now active.
    _calendarView->LayoutListClippingPanel({0, list.BorderMin.y}, {0, list.BorderMax.y});
}

void CalendarCategoryView::UpdateData() {
    Init();
    CalendarProvider* provider = Provider();
    if (!provider || !category_)
        return;
    SetTitle(provider->Formatter().FormatName(*category_));
    infoList_->SetText(provider->Formatter().FormatDescription(*category_));
    infoList_->SetImage(*provider, category_->MediaID());
    infoList_->SetDate("");
    eventList_->SetFormatter(provider->Formatter());
    eventList_->AreIconsHidden = CalendarProvider::AreCategoryEventIconsHidden(*category_);
    const CalendarEvents events = provider->GetEvents(category_.get());
    // Compares the events themselves, not the handles, so a new list with the same content leaves
    // the scroll position alone. The null test has to come first, as SetCategory leaves null
    // behind.
    if (!eventList_->Events() || *eventList_->Events() != *events) {  // Else people read on.
        eventList_->SetEvents(events);
        eventList_->ScrollToShownDate();
    }
    _calendarView->HideWaitWheel();
}

bool CalendarCategoryView::OnBackButtonPressed() {
    if (bigGallery_.IsOpen())
        infoList_->HideBigGallery(bigGallery_);
    else
        GoBack();
    // Reports the press as handled in both cases.
    return true;
}

}  // namespace Corvane::Kelvara2
