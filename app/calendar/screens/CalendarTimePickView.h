/*
 * Declares the page around a time picker, which other code reaches by reference.
 */
#pragma once

#include "app/calendar/screens/CalendarTitlePage.h"
#include "app/core/time/TimePickView.h"

namespace Corvane::Kelvara2 {

/// Sets the scene's clock to any date.
class CalendarTimePickView : public CalendarTitlePage {
    ENGINE_CLASS(CalendarTimePickView)

public:
    // Dereferenced without a check, so the field must be filled before the first call.
    TimePickView& TimePicker() const { return *timeViewPick_; }

    bool Init() override;
    void WillBePresented(CalendarSubview* previousView) override;
    void WillBeDismissed(CalendarSubview* nextView) override;

private:
    Engine::Ref<TimePickView> timeViewPick_;
};

}  // namespace Corvane::Kelvara2
