#include "app/calendar/screens/CalendarList.h"

#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::CalendarList, "Corvane.Kelvara2.CalendarList")
void CalendarList::Describe(Engine::ClassBuilder<CalendarList>& c) {
    c.Field("_itemTemplate", &CalendarList::itemTemplate_);
}

void CalendarList::OnCreate() {
    ListControl::OnCreate();
    const auto followSafeZone = [this] {
        maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
    };
    orientation_ = Orientation::Instance()->OrientationChanged.Add([this, followSafeZone] {
        followSafeZone();
        ResetContent();  // Icons are cut from the sheet that fits the pixel scale.
    });
    followSafeZone();
}

void CalendarList::SetFormatter(ICalendarFormatter& formatter) {
    if (formatter_ == &formatter)
        return;
    formatter_ = &formatter;
    ShowFromStart();
}

void CalendarList::ShowFromStart() {
    ResetContent();
    ScrollToPos(0, false, false);
}

// --- Rows ---

CalendarItemView& CalendarList::TakeRow(int index) {
    CalendarItemView* row = nullptr;
    if (itemCache_.empty()) {
        row = Engine::Instantiate(itemTemplate_, GetNode())->Get<CalendarItemView>();
    } else {
        row = itemCache_.front().Get();
        itemCache_.pop_front();
    }
    row->OnButtonClick.Set([this, index](Interface::Button&) { Raise(ItemClicked, index); });
    return *row;
}

bool CalendarList::WillItemDestroy(Interface::Control* row, int /*section*/, int /*index*/) {
    auto* item = dynamic_cast<CalendarItemView*>(row);
    if (item)
        itemCache_.emplace_back(item);
    return !item;
}

void CalendarList::OnItemClick(int /*section*/, int index) {
    Raise(ItemClicked, index);
}

void CalendarList::Raise(const ClickEvent& event, int index) {
    if (!event.HasHandlers())
        return;
    Audio::PlayClick();
    event.Raise(*this, {index});
}

}  // namespace Corvane::Kelvara2
