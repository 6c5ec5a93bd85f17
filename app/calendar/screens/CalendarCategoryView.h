#pragma once

#include "app/calendar/screens/CalendarEventList.h"
#include "app/calendar/screens/CalendarGeneralInfoList.h"
#include "app/calendar/screens/CalendarTitlePage.h"
#include "engine/assets/Template.h"
#include "ui/toolkit/widgets/TabControl.h"

namespace Corvane::Kelvara2 {

/// A category: what it is about, and its events.
class CalendarCategoryView : public CalendarTitlePage {
    ENGINE_CLASS(CalendarCategoryView)

public:
    // Names of the tabs
    static constexpr const char *InfoTab = "Info", *EventsTab = "Events";

    void SelectTab(const char* tab);
    /// Shown when the page is presented.
    void SetCategory(std::shared_ptr<CalendarCategory> category);

    bool Init() override;
    void UpdateData() override;
    void WillBePresented(CalendarSubview* previousView) override;
    /// First closes the picture that fills the screen.
    bool OnBackButtonPressed() override;

private:
    void MakeInfoList();
    void UpdateView();

    Engine::Ref<CalendarEventList> eventList_;
    Engine::Ref<Engine::Template> infoListTemplate_;
    Engine::Ref<CalendarGeneralInfoList> infoList_;
    Engine::Ref<Interface::TabControl> tabControl_;
    Engine::Ref<Interface::CheckBox> infoCheckBox_, eventsCheckBox_;
    CalendarPictureViewer bigGallery_;
    std::shared_ptr<CalendarCategory> category_;
};

}  // namespace Corvane::Kelvara2
