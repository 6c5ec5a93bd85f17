#pragma once

#include <deque>

#include "app/calendar/ICalendarFormatter.h"
#include "app/calendar/screens/CalendarItemView.h"
#include "engine/assets/Template.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Kelvara2 {

/// Which record a row stands for.
struct CalendarListItemClickedEventArgs {
    int Index = 0;
};

/// What the lists of events and of categories have in common: rows that are used again, and an end
/// that keeps clear of the screen's edge.
class CalendarList : public Interface::ListControl {
    ENGINE_CLASS(CalendarList)

public:
    using ClickEvent = Engine::Event<CalendarList&, const CalendarListItemClickedEventArgs&>;

    static constexpr float ITEM_HEIGHT = 48;  // points

    ClickEvent ItemClicked;

    /// A new one shows the list from its start.
    void SetFormatter(ICalendarFormatter& formatter);

    bool WillItemDestroy(Interface::Control* row, int section, int index) override;
    float GetItemSpace(int /*section*/, int /*index*/) override { return ITEM_HEIGHT; }
    void OnItemClick(int section, int index) override;

    void OnCreate() override;

protected:
    void ShowFromStart();
    /// Out of the store or a new one. A tap on it raises `ItemClicked`.
    CalendarItemView& TakeRow(int index);
    /// With the sound of a click, if anybody listens.
    void Raise(const ClickEvent& event, int index);

    ICalendarFormatter* formatter_ = nullptr;

private:
    Engine::Ref<Engine::Template> itemTemplate_;
    std::deque<Engine::Ref<CalendarItemView>> itemCache_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Kelvara2
