#pragma once

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Kelvara2 {

class CalendarProvider;
class CalendarView;

/// A page of a `CalendarView`. It hears when it comes and goes; the other page is null when the
/// whole panel opens or closes.
class CalendarSubview : public Interface::Control {
    ENGINE_CLASS(CalendarSubview)

public:
    Engine::Ref<CalendarView> _calendarView;

    /// Null before the panel has one.
    CalendarProvider* Provider() const;

    /// True only the first time. May run before the page was ever awake.
    virtual bool Init();
    /// Shows the present data of the calendar.
    virtual void UpdateData() {}
    virtual void WillBePresented(CalendarSubview* /*previousView*/) {}
    virtual void DidPresented(CalendarSubview* /*previousView*/) {}
    virtual void WillBeDismissed(CalendarSubview* /*nextView*/) {}
    virtual void DidDismissed(CalendarSubview* /*nextView*/) {}
    /// The key that leads back; false: the panel does it.
    virtual bool OnBackButtonPressed() { return false; }

    void OnStart() override;

private:
    bool isInit_ = false;
};

}  // namespace Corvane::Kelvara2
