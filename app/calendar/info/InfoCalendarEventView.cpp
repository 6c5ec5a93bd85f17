/*
 * Shows one event as a picture with a text list that scrolls over it. UpdateData fills in the
 * texts and starts the picture; each layout then derives the picture's height, hands it to the
 * list and takes back how far the text covers the picture. That same progress decides whether a
 * tap may open the big gallery.
 */
#include "app/calendar/info/InfoCalendarEventView.h"

#include <cmath>

namespace Corvane::Kelvara2 {

using Interface::Button;

ENGINE_REGISTER(Corvane::Kelvara2::InfoCalendarEventView, "Corvane.Kelvara2.InfoCalendarEventView")
void InfoCalendarEventView::Describe(Engine::ClassBuilder<InfoCalendarEventView>& c) {
    c.Field("_imageControl", &InfoCalendarEventView::imageControl_);
}

InfoCalendarInfoList& InfoCalendarEventView::Text() const {
    // The cast to a reference throws when the scene holds another kind of list.
    return dynamic_cast<InfoCalendarInfoList&>(InfoList());
}

bool InfoCalendarEventView::Init() {
    // OnLayout calls Init every time, so the set-up below runs only when the base reports true.
    if (!CalendarEventView::Init())
        return false;
    Text().BackButton().OnButtonClick.Set([this](Button&) { GoBack(); });
    Text().FullscreenButton().OnButtonClick.Set([this](Button&) { OpenBigGallery(); });
    if (CalendarProvider* provider = Provider())
        bigGallery_.Make(*this, provider->ImageProvider(),
                         Interface::ScaleMode::ASPECT_FILL_TO_FIT_CALINFO,
                         [this] { HideBigGallery(); });
    return true;
}

void InfoCalendarEventView::UpdateData() {
    CalendarEventView::UpdateData();
    CalendarProvider* provider = Provider();
    if (!provider || !Event())
        return;
    ICalendarFormatter& formatter = provider->Formatter();
    Text().SetTitleAndDate(formatter.FormatName(*Event()), formatter.FormatDate(*Event()));
    provider->ImageProvider()->targetThumbWidth = static_cast<int>(size.x);
    imageControl_->Initialize(provider->ImageProvider(),
                              CalendarProvider::ImageIdOf(Event()->MediaID()), false);
}

void InfoCalendarEventView::OnLayout() {
    CalendarEventView::OnLayout();
    Init();  // It is laid out as soon as it wakes.
    const Engine::Vector2 image = imageControl_->ImageSize();
    const bool hasPicture = !imageControl_->ImageId().empty() && image.x > 0;
    imageControl_->SetActive(hasPicture);
    // A width of 320 and an image of 800 by 600 give 240. hasPicture also keeps the division from
    // a width of zero.
    imageControl_->DesignSize.y = hasPicture ? std::trunc(Size(true).x * image.y / image.x) : 0;
    Text().SetPictureHeight(imageControl_->DesignSize.y);
    // Read after SetPictureHeight, since fakeOffset reckons with that height.
    imageControl_->modeProgress = Text().fakeOffset();
}

void InfoCalendarEventView::OpenBigGallery() {
    constexpr float Covered = 0.05f;
    if (imageControl_->modeProgress <= Covered && imageControl_->HasMedia())
        bigGallery_.Show(imageControl_->ImageId(), *imageControl_);
}

void InfoCalendarEventView::HideBigGallery() {
    bigGallery_.Hide(*imageControl_);
}

}  // namespace Corvane::Kelvara2
