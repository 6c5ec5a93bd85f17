#pragma once

#include <string>

#include "app/calendar/MaterialSubregion.h"

namespace Corvane::Kelvara2 {

class CalendarCategory;
class CalendarEvent;

/// Turns the calendar's records into what screens show.
class ICalendarFormatter {
public:
    virtual ~ICalendarFormatter() = default;

    virtual std::string FormatName(const CalendarEvent& event) = 0;
    /// The start, in the device's time zone; of an event of a whole day only the date.
    virtual std::string FormatDate(const CalendarEvent& event) = 0;
    virtual MaterialSubregion GetIcon(const CalendarEvent& event, float pixelScale) = 0;
    virtual std::string FormatDescription(const CalendarEvent& event) = 0;

    virtual std::string FormatName(const CalendarCategory& category) = 0;
    virtual MaterialSubregion GetIcon(const CalendarCategory& category, float pixelScale) = 0;
    virtual std::string FormatDescription(const CalendarCategory& category) = 0;
};

}  // namespace Corvane::Kelvara2
