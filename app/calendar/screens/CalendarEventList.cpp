/*
 * Lists events with name, date and icon. Setting events returns the list to its start, so
 * ScrollToShownDate has to be called after SetEvents. Rows take their content from the formatter,
 * which must be set by then.
 */
#include "app/calendar/screens/CalendarEventList.h"

#include <algorithm>

#include "app/calendar/screens/CalendarEventItemView.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarEventList, "Corvane.Kelvara2.CalendarEventList")
void CalendarEventList::Describe(Engine::ClassBuilder<CalendarEventList>&) {}

void CalendarEventList::SetEvents(CalendarEvents events) {
    events_ = std::move(events);
    ShowFromStart();
}

std::shared_ptr<CalendarEvent> CalendarEventList::EventAt(int index) const {
    // A null list and an index outside it both give null, so callers can pass on a tapped row
    // unchecked.
    const bool exists = events_ && index >= 0 && index < static_cast<int>(events_->size());
    return exists ? (*events_)[index] : nullptr;
}

void CalendarEventList::ScrollToShownDate() {
    // Named with its class so that an override of ItemCount, which may count other rows, doesn't
    // change the limit.
    const int last = CalendarEventList::ItemCount(0) - 1;
    // With five events, an index of 5 is lowered to 4, the last row.
    ScrollToItem(0, std::min(CalendarProvider::FindKelvaraNowIndex(events_), last), false);
    SimpleResetContent();  // Its size may only be known at the next layout.
}

int CalendarEventList::ItemCount(int /*section*/) {
    return events_ ? static_cast<int>(events_->size()) : 0;
}

Interface::Control* CalendarEventList::CreateItem(int /*section*/, int index) {
    auto& row = dynamic_cast<CalendarEventItemView&>(TakeRow(index));
    row.SetIconHidden(AreIconsHidden);
    if (const auto event = EventAt(index); event && formatter_) {
        row.GetNode()->SetName(event->EventID());
        row.SetText(formatter_->FormatName(*event));
        row.SetComment(formatter_->FormatDate(*event));
        row.SetIcon(formatter_->GetIcon(*event, PixelScale()));
    }
    Interface::UIUtils::ApplyStyles(row.GetNode());
    return &row;
}

}  // namespace Corvane::Kelvara2
