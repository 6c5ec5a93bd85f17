#include "app/calendar/screens/CalendarGeneralEventView.h"

#include "foundation/device/Audio.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarGeneralEventView,
                "Corvane.Kelvara2.CalendarGeneralEventView")
void CalendarGeneralEventView::Describe(Engine::ClassBuilder<CalendarGeneralEventView>&) {}

CalendarGeneralInfoList& CalendarGeneralEventView::PictureList() const {
    return dynamic_cast<CalendarGeneralInfoList&>(InfoList());
}

bool CalendarGeneralEventView::Init() {
    if (!CalendarEventView::Init())
        return false;
    if (CalendarProvider* provider = Provider())
        bigGallery_.Make(*this, provider->ImageProvider(), Interface::ScaleMode::ASPECT_FIT,
                         [this] { HideBigGallery(); });
    PictureList().FullscreenButton().OnButtonClick.Set([this](Interface::Button&) {
        Audio::PlayClick();
        PictureList().ShowFullscreenImage(bigGallery_);
    });
    return true;
}

void CalendarGeneralEventView::UpdateData() {
    CalendarEventView::UpdateData();
    CalendarProvider* provider = Provider();
    if (!provider || !Event())
        return;
    PictureList().SetImage(*provider, Event()->MediaID());
    PictureList().SetDate(provider->Formatter().FormatDate(*Event()));
}

void CalendarGeneralEventView::HideBigGallery() {
    PictureList().HideBigGallery(bigGallery_);
}

}  // namespace Corvane::Kelvara2
