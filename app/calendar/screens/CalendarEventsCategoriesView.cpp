/*
 * Runs the calendar's main page, which shows one of three lists: events, categories or search
 * results. Text in the search field outranks the selected tab. UpdateView decides which list is
 * active and where it stands, while UpdateData fills the lists from the provider; a change of the
 * search text needs both. Taps on rows lead on to the event page or the category page.
 */
#include "app/calendar/screens/CalendarEventsCategoriesView.h"

#include "app/calendar/screens/CalendarCategoryView.h"
#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarTimePickView.h"
#include "app/calendar/screens/CalendarView.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "foundation/threads/Dispatcher.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Button;
using Interface::CheckBox;

ENGINE_REGISTER(Corvane::Kelvara2::CalendarEventsCategoriesView,
                "Corvane.Kelvara2.CalendarEventsCategoriesView")
void CalendarEventsCategoriesView::Describe(Engine::ClassBuilder<CalendarEventsCategoriesView>& c) {
    using Page = CalendarEventsCategoriesView;
    c.Field("_eventsCategoriesTabControl", &Page::eventsCategoriesTabControl_)
        .Field("_eventsCategoriesTabSafeZoneControl", &Page::eventsCategoriesTabSafeZoneControl_)
        .Field("_eventList", &Page::eventList_)
        .Field("_categoryList", &Page::categoryList_)
        .Field("_searchList", &Page::searchList_)
        .Field("_searchBar", &Page::searchBar_);
}

// --- Set-up ---

bool CalendarEventsCategoriesView::Init() {
    // UpdateView and UpdateData call Init as well, so the set-up below must be skipped when the
    // base class returns false.
    if (!CalendarSubview::Init())
        return false;
    categoryList_->SetActive(false);
    searchList_->SetActive(false);
    for (CheckBox* tab : eventsCategoriesTabControl_->GetNode()->GetAllInChildren<CheckBox>(true))
        eventsCategoriesTabControl_->AddElement(tab);
    // Selected before the handler is set, so that this first choice neither plays a click nor
    // calls UpdateView in the middle of Init.
    eventsCategoriesTabControl_->SelectElement("Events");
    eventsCategoriesTabControl_->OnElementSelected.Set([this](Interface::TabControl&, CheckBox&) {
        Audio::PlayClick();
        UpdateView(false);
    });
    searchText_ = &Interface::ControlExtensions::NeedChild<Interface::EditText>(
        *searchBar_, "SearchBar/EditField");
    // Stays hidden until DidPresented, when the page has come to rest.
    searchText_->SetVisibility(false);
    // Each change of the text first switches the lists, then fills the one that is now in use.
    searchText_->OnTextChanged.Set([this](Interface::EditText&, const std::string&) {
        UpdateView(false);
        UpdateData();
    });
    Interface::ControlExtensions::NeedChild<Button>(*searchBar_, "BackButton")
        .OnButtonClick.Set([this](Button&) { OnBack(); });
    FollowLists();
    Interface::UIUtils::ApplyStyles(GetNode());
    return true;
}

void CalendarEventsCategoriesView::FollowLists() {
    using Clicked = const CalendarListItemClickedEventArgs&;
    // The braces need elements of one type, hence the cast. The handler captures the list pointer
    // by value, so each list looks up the tapped index in its own events.
    for (CalendarEventList* list :
         {static_cast<CalendarEventList*>(eventList_.Get()), searchList_.Get()})
        list->ItemClicked.Set(
            [this, list](CalendarList&, Clicked row) { OpenEvent(*list, row.Index); });
    // A tap on the row opens the description, a tap on its button the events; both go through
    // OpenCategory and differ in the tab and the logged action.
    categoryList_->ItemClicked.Set([this](CalendarList&, Clicked row) {
        OpenCategory(row.Index, CalendarCategoryView::InfoTab, "Category Info");
    });
    categoryList_->ItemDetailClicked.Set([this](CalendarList&, Clicked row) {
        OpenCategory(row.Index, CalendarCategoryView::EventsTab, "Category Selected");
    });
    eventList_->CurrentTimeButton().OnButtonClick.Set([this](Button&) { OnCurrentTime(); });
    eventList_->TimePickerButton().OnButtonClick.Set([this](Button&) { OnTimePicker(); });
}

void CalendarEventsCategoriesView::OnLayout() {
    CalendarSubview::OnLayout();
    const Control* tabs = eventsCategoriesTabSafeZoneControl_.Get();
    if (!tabs)
        return;
    // The tab strip reaches from the top of the page to the lower edge of the safe-zone control:
    // with that control at 20 and 44 high, it is 64 high and both lists begin at 64.
    const float height = tabs->DesignSize.y + tabs->BorderMin.y;
    eventsCategoriesTabControl_->DesignSize.y = height;
    eventList_->BorderMin.y = categoryList_->BorderMin.y = height;
}

// --- What is shown ---

std::string CalendarEventsCategoriesView::SearchText() {
    // Empty until Init has found the field, so it can be asked early.
    return searchText_ ? searchText_->GetText() : "";
}

CalendarEventsCategoriesView::Shown CalendarEventsCategoriesView::WhatToShow() {
    // The selected tab is left as it is during a search, so clearing the text brings back the list
    // that was shown before.
    if (!SearchText().empty())
        return Shown::Search;
    return eventsCategoriesTabControl_->Selected == "Categories" ? Shown::Categories
                                                                 : Shown::Events;
}

// Activates one list and hides the tabs during a search. Unless keepScrollPosition is set, the
// event list also goes back to the present date of the scene; a null event list skips that step.
void CalendarEventsCategoriesView::UpdateView(bool keepScrollPosition) {
    Init();
    const Shown shown = WhatToShow();
    eventsCategoriesTabControl_->SetActive(shown != Shown::Search);
    searchList_->SetActive(shown == Shown::Search);
    categoryList_->SetActive(shown == Shown::Categories);
    eventList_->SetActive(shown == Shown::Events);
    if (const CalendarEvents& events = eventList_->Events();
        events && shown == Shown::Events && !keepScrollPosition) {
        eventList_->SetTodayIndex(CalendarProvider::FindTodayIndex(events));  // Days may have gone.
        eventList_->SetInitialViewIndex(CalendarProvider::FindKelvaraNowIndex(events));
    }
    // The lower border is taken from the event list whichever list is active.
    _calendarView->LayoutListClippingPanel({}, {0, eventList_->BorderMax.y});
}

void CalendarEventsCategoriesView::WillBePresented(CalendarSubview* previousView) {
    // Coming back from an event's page, people find the list where they left it; from elsewhere it
    // returns to the shown date.
    UpdateView(dynamic_cast<CalendarEventView*>(previousView) != nullptr);
}

void CalendarEventsCategoriesView::DidPresented(CalendarSubview* /*previousView*/) {
    // If the calendar isn't open at this moment, the field stays hidden.
    searchText_->SetVisibility(_calendarView->IsOpened());
}

/// The device draws its field over everything: it can't slide away with the page.
void CalendarEventsCategoriesView::WillBeDismissed(CalendarSubview* /*nextView*/) {
    searchText_->SetVisibility(false);
}

// Fills the search list while there is search text, otherwise the event and category lists. The
// latter two wait during a search and catch up once the text is cleared, since that change calls
// UpdateData again.
void CalendarEventsCategoriesView::UpdateData() {
    Init();
    CalendarProvider* provider = Provider();
    if (!provider)
        return;
    if (const std::string text = SearchText(); !text.empty()) {
        searchList_->SetFormatter(provider->Formatter());
        searchList_->SetEvents(provider->GetEvents(text));
        searchList_->ScrollToShownDate();
    } else {
        const CalendarEvents events = provider->GetEvents();
        eventList_->SetFormatter(provider->Formatter());
        // Compares the handles, not the events in them: another list object counts as new even if
        // its content is equal.
        const bool isNew = eventList_->Events() != events;  // Else people read on.
        if (isNew)
            eventList_->SetEvents(events);
        // Renewed even for an unchanged list, because the day may have changed since; the view
        // itself moves only for a new one.
        eventList_->SetTodayIndex(CalendarProvider::FindTodayIndex(events));
        if (isNew)
            eventList_->SetInitialViewIndex(CalendarProvider::FindKelvaraNowIndex(events));
        categoryList_->SetFormatter(provider->Formatter());
        categoryList_->SetCategories(provider->GetCategories());
    }
    _calendarView->HideWaitWheel();
}

// --- What people do ---

void CalendarEventsCategoriesView::OnBack() {
    Audio::PlayClick();
    // During a search the button ends the search first; with no text it closes the calendar.
    if (SearchText().empty())
        _calendarView->Close();
    else
        searchText_->SetText("");  // The lists follow when the field reports its change.
}

void CalendarEventsCategoriesView::OnCurrentTime() {
    Audio::PlayClick();
    // In a later step: the clock changes first.
    const auto completion = [page = Engine::Ref(this)] {
        Dispatcher::Add([page] {
            if (page)
                page->UpdateView(false);
        });
    };
    // A listener gets the completion to call once it has set the time. With no listener it is
    // called at once, so the list still returns to the shown date.
    if (NowSelected.HasHandlers())
        NowSelected.Raise(completion);
    else
        completion();
}

void CalendarEventsCategoriesView::OnTimePicker() {
    // Without a time page in this calendar the button does nothing, not even click.
    if (auto* page = _calendarView->GetCalendarSubview<CalendarTimePickView>()) {
        Audio::PlayClick();
        _calendarView->PresentAnimated(*page);
    }
}

// Serves both the event list and the search list, so the caller passes the one that was tapped:
// row 3 of the results is a different event from row 3 of the full list.
void CalendarEventsCategoriesView::OpenEvent(const CalendarEventList& list, int index) {
    const auto event = list.EventAt(index);
    if (!event)
        return;
    LaterServices::Current().LogEvent("CalendarEventCategoryView", "Event Selected", event->Name(),
                                      false);
    CalendarEventView::PresentEventViewAnimated(*_calendarView, event);
}

void CalendarEventsCategoriesView::OpenCategory(int index, const char* tab, const char* action) {
    const auto category = categoryList_->CategoryAt(index);
    auto* page = _calendarView->GetCalendarSubview<CalendarCategoryView>();
    // Tested before anything is changed, as the category page could be the one that is sliding and
    // would switch its content in view.
    if (!category || !page || _calendarView->IsSliding())
        return;
    LaterServices::Current().LogEvent("CalendarEventCategoryView", action, category->Name(), false);
    // The page is prepared before it slides in. SelectTab comes first and runs the page's Init, so
    // its lists are set up when SetCategory clears the old events.
    page->SelectTab(tab);
    page->SetCategory(category);
    _calendarView->PresentAnimated(*page);
}

}  // namespace Corvane::Kelvara2
