/*
 * Lays out three rows: a spacer through which the picture shows, a header with title and date, and
 * the text. The header's position while scrolling becomes a progress from 0 to 1, which fades the
 * backgrounds and turns the arrow. Changes of the picture's or the header's height take the list
 * back to its start.
 */
#include "app/calendar/info/InfoCalendarInfoList.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/scene/Node.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Kelvara2 {

using Interface::Control;

ENGINE_REGISTER(Corvane::Kelvara2::InfoCalendarInfoList, "Corvane.Kelvara2.InfoCalendarInfoList")
void InfoCalendarInfoList::Describe(Engine::ClassBuilder<InfoCalendarInfoList>& c) {
    c.Field("_fakeControl", &InfoCalendarInfoList::fakeControl_)
        .Field("_fakeControlBackgrounds", &InfoCalendarInfoList::fakeControlBackgrounds_)
        .Field("_titleControl", &InfoCalendarInfoList::titleControl_)
        .Field("_dateControl", &InfoCalendarInfoList::dateControl_)
        .Field("_arrowControl", &InfoCalendarInfoList::arrowControl_)
        .Field("_backButton", &InfoCalendarInfoList::backButton_)
        .Field("textContainer", &InfoCalendarInfoList::textContainer_);
}

void InfoCalendarInfoList::SetTitleAndDate(const std::string& title, const std::string& date) {
    titleControl_->SetText(title);
    dateControl_->SetText(date);
    ShowFromStart();
}

void InfoCalendarInfoList::SetPictureHeight(float height) {
    // The event view calls this at each layout; without the comparison the list could never stay
    // scrolled.
    if (std::exchange(pictureHeight_, height) != height)
        ShowFromStart();
}

// --- Rows ---

Control* InfoCalendarInfoList::CreateItem(int /*section*/, int index) {
    // The order must match the heights in GetItemSpace.
    Control* const rows[] = {fakeControl_.Get(), viewButtonItem_.Get(), textControlItem_.Get()};
    return rows[index];
}

float InfoCalendarInfoList::GetItemSpace(int /*section*/, int index) {
    const float header = viewButtonItem_->DesignSize.y;
    // In a view of 600 with a header of 100, a picture of 240 gets all its height, but one of 700
    // gets 500, so the header stays in sight.
    if (index == 0)
        return std::ceil(std::clamp(Size(true).y - header, 0.0f, pictureHeight_));
    return std::ceil(index == 1 ? header : HeightWithBorders(*textControl_));
}

// --- Scrolling ---

float InfoCalendarInfoList::fakeOffset() const {
    const float height = Size(true).y, header = viewButtonItem_->DesignSize.y;
    const float lowest = std::min(height - header, pictureHeight_);
    if (lowest <= 0)
        return 1;
    // The header travels from lowest up to highest, which is mid-view or, with short text, where
    // the text's end meets the bottom. Height 600, header 100, picture 400 and text 150 give 400
    // and 350; a header at 375 then yields 0.5.
    float highest = std::max(height / 2, height - header - HeightWithBorders(*textControl_));
    // A low picture would leave no travel: at 240, mid-view is 300, so 120 is taken. This keeps
    // the divisor above zero.
    if (highest >= lowest)
        highest = lowest / 2;
    return 1 - (std::clamp(viewButtonItem_->BorderMax.y, highest, lowest) - highest) /
                   (lowest - highest);
}

void InfoCalendarInfoList::OnLayout() {
    // Goes first because the row heights use the header's height.
    LayoutHeader();
    CalendarInfoList::OnLayout();
    const float progress = fakeOffset(), turn = 2 * progress - 1;
    fakeControlBackgrounds_->alpha = progress;
    // The fourth power is 1 at both ends and 0 halfway, so the arrow is invisible at the moment it
    // flips.
    arrowControl_->alpha =
        SafeZones::GetInterfaceSafeZoneInsets().bottom > 0 ? 0 : std::pow(turn, 4.0f);
    arrowControl_->GetNode()->SetLocalScale({1, turn < 0 ? -1.0f : 1.0f, 1});
}

/// The title takes what the buttons leave, and the date stands below it.
void InfoCalendarInfoList::LayoutHeader() {
    constexpr float Least = 64, Gap = 10, Bottom = 8;  // points
    const float buttons = IsViewButtonHidden() ? 0 : viewButton_->DesignSize.x + Gap;
    textContainer_->BorderMax.x = viewButton_->BorderMax.x + buttons;
    const float width = Size(true).x - textContainer_->BorderMin.x - textContainer_->BorderMax.x;
    titleControl_->SetExpectedWidth(width);
    dateControl_->BorderMax.y = titleControl_->DesignSize.y + Gap;
    // Title 24 and date 16 make 58, so 64 is used; a title of 48 makes 82.
    const float height =
        std::max(Least, titleControl_->DesignSize.y + dateControl_->DesignSize.y + Gap + Bottom);
    // Going on at an unchanged height would reset the scrolling at every layout.
    if (viewButtonItem_->DesignSize.y == height)
        return;
    viewButtonItem_->DesignSize.y = height;
    ShowFromStart();
}

}  // namespace Corvane::Kelvara2
