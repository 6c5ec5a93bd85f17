#pragma once

#include "app/calendar/screens/CalendarCategoryList.h"
#include "app/calendar/screens/CalendarGeneralEventList.h"
#include "app/calendar/screens/CalendarSubview.h"
#include "ui/toolkit/widgets/EditText.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Kelvara2 {

/// The calendar's first page: all events, all categories, or what a search finds.
class CalendarEventsCategoriesView : public CalendarSubview {
    ENGINE_CLASS(CalendarEventsCategoriesView)

public:
    /// The scene's clock is to show the present. Whoever sets it calls the completion.
    Engine::Event<std::function<void()>> NowSelected;

    bool Init() override;
    void UpdateData() override;
    void WillBePresented(CalendarSubview* previousView) override;
    void DidPresented(CalendarSubview* previousView) override;
    void WillBeDismissed(CalendarSubview* nextView) override;

    void OnLayout() override;

private:
    enum class Shown { Events, Categories, Search };
    Shown WhatToShow();
    /// Chooses the list. The events stay where they are, or go to the date that the scene shows.
    void UpdateView(bool keepScrollPosition);
    std::string SearchText();

    void FollowLists();
    void OpenEvent(const CalendarEventList& list, int index);
    void OpenCategory(int index, const char* tab, const char* action);
    void OnCurrentTime();
    void OnTimePicker();
    void OnBack();

    Engine::Ref<Interface::TabControl> eventsCategoriesTabControl_;
    Engine::Ref<Interface::Control> eventsCategoriesTabSafeZoneControl_;  // may be missing
    Engine::Ref<CalendarGeneralEventList> eventList_;
    Engine::Ref<CalendarCategoryList> categoryList_;
    Engine::Ref<CalendarEventList> searchList_;
    Engine::Ref<Interface::Control> searchBar_;
    Engine::Ref<Interface::EditText> searchText_;
};

}  // namespace Corvane::Kelvara2
