/*
 * Declares the calendar's formatter, which keeps two things between calls: the clock format and
 * the last icon sheet. GetIcon may replace that sheet, so alternating between pixel scales loads
 * it again each time.
 */
#pragma once

#include "app/calendar/ICalendarFormatter.h"

namespace Corvane::Kelvara2 {

class CalendarFormatter : public ICalendarFormatter {
public:
    CalendarFormatter();

    std::string FormatName(const CalendarEvent& event) override;
    std::string FormatDate(const CalendarEvent& event) override;
    MaterialSubregion GetIcon(const CalendarEvent& event, float pixelScale) override;
    std::string FormatDescription(const CalendarEvent& event) override;

    std::string FormatName(const CalendarCategory& category) override;
    MaterialSubregion GetIcon(const CalendarCategory& category, float pixelScale) override;
    std::string FormatDescription(const CalendarCategory& category) override;

private:
    MaterialSubregion Icon(const Engine::Rect& cell, float pixelScale);

    // Asked once, in the constructor; a formatter keeps this form for as long as it lives.
    bool is12HourFormat_;
    Engine::Ref<Engine::Material> iconMaterial_;  // the sheet of icons
    float iconScale_ = 0;                         // that it was loaded for
};

}  // namespace Corvane::Kelvara2
