/*
 * Lays out an event's row so that name and date share one left edge, with or without the icon.
 */
#include "app/calendar/screens/CalendarEventItemView.h"

#include <cmath>

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarEventItemView, "Corvane.Kelvara2.CalendarEventItemView")
void CalendarEventItemView::Describe(Engine::ClassBuilder<CalendarEventItemView>& c) {
    c.Field("_commentControl", &CalendarEventItemView::commentControl_)
        .Field("_separator", &CalendarEventItemView::separator_);
}

void CalendarEventItemView::SetIconHidden(bool hidden) {
    iconControl_->SetActive(!hidden);
    // With an icon at 10.6 that is 32.4 wide, the texts begin at 10 + 32 + 12 = 54; with the icon
    // hidden, at 10.
    float border = std::trunc(iconControl_->BorderMin.x);
    if (!hidden)
        border += std::trunc(iconControl_->DesignSize.x) + BORDER_BEFORE_TEXT;
    textControl_->BorderMin.x = commentControl_->BorderMin.x = border;
}

}  // namespace Corvane::Kelvara2
