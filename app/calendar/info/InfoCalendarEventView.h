#pragma once

#include "app/calendar/info/InfoCalendarInfoList.h"
#include "app/calendar/info/InfoCalendarPicture.h"
#include "app/calendar/screens/CalendarEventView.h"

namespace Corvane::Kelvara2 {

/// An event in the information panel: its text scrolls over its picture.
class InfoCalendarEventView : public CalendarEventView {
    ENGINE_CLASS(InfoCalendarEventView)

public:
    bool Init() override;
    void UpdateData() override;
    void OnLayout() override;

protected:
    void HideBigGallery() override;

private:
    InfoCalendarInfoList& Text() const;
    void OpenBigGallery();

    Engine::Ref<Interface::InfoCalendarPicture> imageControl_;
};

}  // namespace Corvane::Kelvara2
