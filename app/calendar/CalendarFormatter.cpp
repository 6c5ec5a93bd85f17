/*
 * Turns events and categories into the texts and icon regions that the calendar shows. Names and
 * descriptions come straight from the objects; dates depend on the region's culture, the device's
 * clock format and whether the event is a day or a moment. Both GetIcon methods end in Icon, which
 * keeps one sheet loaded and scales the cell to its pixels.
 */
#include "app/calendar/CalendarFormatter.h"

#include <fmt/format.h>

#include "app/calendar/CalendarCategory.h"
#include "app/calendar/CalendarEvent.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/assets/Resources.h"
#include "foundation/device/Device.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

CalendarFormatter::CalendarFormatter() : is12HourFormat_(Device::Is12HourFormat()) {}

std::string CalendarFormatter::FormatDate(const CalendarEvent& event) {
    const Engine::Culture& culture = Localization::RegionCultureInfo();
    // A whole day is stored as noon UTC, which at UTC+13 is already 01:00 on the next day;
    // formatting it in UTC keeps a birthday on its date.
    if (event.IsWholeDay())  // the same day in every time zone
        return culture.FormatDate(TimeUtils::JDToUTC(event.Start()), "MMM d, yyyy");
    return culture.FormatDate(TimeUtils::LocalDate(event.Start()),
                              is12HourFormat_ ? "MMM d, yyyy h:mm tt" : "MMM d, yyyy H:mm");
}

std::string CalendarFormatter::FormatName(const CalendarEvent& event) {
    return event.Name();
}

std::string CalendarFormatter::FormatDescription(const CalendarEvent& event) {
    return event.Description();
}

MaterialSubregion CalendarFormatter::GetIcon(const CalendarEvent& event, float pixelScale) {
    return Icon(event.IconRect(), pixelScale);
}

std::string CalendarFormatter::FormatName(const CalendarCategory& category) {
    return category.Name();
}

std::string CalendarFormatter::FormatDescription(const CalendarCategory& category) {
    return category.Description();
}

MaterialSubregion CalendarFormatter::GetIcon(const CalendarCategory& category, float pixelScale) {
    return Icon(category.IconRect(), pixelScale);
}

MaterialSubregion CalendarFormatter::Icon(const Engine::Rect& cell, float pixelScale) {
    // Loads at the first call and again when the scale changes. The scale is noted after loading,
    // so a load that throws is tried again next time. At scale 1.5 the sheet ends in "@1.5" and a
    // cell of 40 points becomes 60 pixels.
    if (!iconMaterial_ || iconScale_ != pixelScale) {
        iconMaterial_ = Engine::Resources::Load<Engine::Material>(
            fmt::format("Materials/Interface/Calendar/CalendarIcons@{}", pixelScale));
        iconScale_ = pixelScale;
    }
    return {iconMaterial_, cell.x * pixelScale, cell.y * pixelScale, cell.width * pixelScale,
            cell.height * pixelScale};
}

}  // namespace Corvane::Kelvara2
