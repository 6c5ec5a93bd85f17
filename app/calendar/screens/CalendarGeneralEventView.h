#pragma once

#include "app/calendar/screens/CalendarEventView.h"
#include "app/calendar/screens/CalendarGeneralInfoList.h"

namespace Corvane::Kelvara2 {

/// With a picture above and the date below it.
class CalendarGeneralEventView : public CalendarEventView {
    ENGINE_CLASS(CalendarGeneralEventView)

public:
    bool Init() override;
    void UpdateData() override;

protected:
    void HideBigGallery() override;

private:
    CalendarGeneralInfoList& PictureList() const;
};

}  // namespace Corvane::Kelvara2
