#pragma once

#include "app/calendar/CalendarProvider.h"
#include "app/calendar/screens/CalendarInfoList.h"
#include "app/calendar/screens/CalendarPictureViewer.h"
#include "app/calendar/screens/CalendarTitlePage.h"
#include "engine/assets/Template.h"

namespace Corvane::Kelvara2 {

/// The page about one event. Its button shows the event in the scene.
class CalendarEventView : public CalendarTitlePage {
    ENGINE_CLASS(CalendarEventView)

public:
    /// On the panel's own page for events; refused while another page slides.
    static void PresentEventViewAnimated(CalendarView& calendarView,
                                         const std::shared_ptr<CalendarEvent>& event);

    const std::shared_ptr<CalendarEvent>& Event() const { return event_; }
    /// Shown when the page is presented.
    void SetEvent(std::shared_ptr<CalendarEvent> event) { event_ = std::move(event); }

    bool Init() override;
    void UpdateData() override;
    void WillBePresented(CalendarSubview* previousView) override;
    /// First closes the picture that fills the screen.
    bool OnBackButtonPressed() override;

protected:
    /// Back from the whole screen to the page.
    virtual void HideBigGallery() {}
    CalendarInfoList& InfoList() const { return *infoList_; }

    CalendarPictureViewer bigGallery_;

private:
    void ViewButtonClicked();

    Engine::Ref<Engine::Template> infoListTemplate_;
    Engine::Ref<CalendarInfoList> infoList_;
    std::shared_ptr<CalendarEvent> event_;
};

}  // namespace Corvane::Kelvara2
