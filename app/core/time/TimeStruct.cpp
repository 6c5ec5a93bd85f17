/*
 * Converts between Julian dates and the fields of a local date and time, and writes those fields
 * as text. Both directions split at the same year: later ones go through `Engine::DateTime`,
 * earlier ones through `AstroDate`. Seconds are dropped on reading, so a moment is kept to the
 * minute.
 */
#include "app/core/time/TimeStruct.h"

#include <fmt/format.h>

#include <algorithm>

#include "astronomy/time/AstroDate.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/culture/DateTime.h"
#include "foundation/device/LaterServices.h"

namespace Corvane::Kelvara2 {

using Astronomy::AstroDate;

namespace {

constexpr int LastAstronomicalYear = 1582;

}  // namespace

TimeStruct::TimeStruct(const Engine::DateTime& time)
    : TimeStruct(time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute()) {}

TimeStruct::TimeStruct(double jd) {
    // The zone comes in hours and a Julian date counts days: zone 3 adds 3 / 24 = 0.125.
    const float zone = TimeUtils::LocalZoneHour(jd);
    const Engine::DateTime civil = TimeUtils::JDToUTC(jd + zone / 24);
    if (civil.Year() > LastAstronomicalYear) {
        *this = TimeStruct(civil);
        return;
    }
    // Read as dynamical time, which shifts it by less than a minute; `JD` takes the shift back.
    const AstroDate date = AstroDate::TDBtoUTC(static_cast<double>(AstroDate(jd, zone)));
    *this = TimeStruct(date.year, date.month, date.day, date.hour, date.minute);
}

double TimeStruct::JD() const {
    const auto toUtc = [](double jd) { return jd + TimeUtils::LocalZoneHour(jd) / -24.0f; };
    // With the day cut to the month's length, 31 February 2024 counts as the 29th; `DateTime` gets
    // no day that doesn't exist.
    if (Year > LastAstronomicalYear) {
        // Drums that still turn may show 31 February.
        const int day = std::min(Day, Engine::DateTime::DaysInMonth(Year, Month));
        return toUtc(TimeUtils::UTCtoJD(
            Engine::DateTime(Year, Month, day, Hour, Minute, 0, 0, Engine::DateTimeKind::Utc)));
    }
    // A second more than the full minute, so that rounding can't lead into the one before.
    const double jd = toUtc(static_cast<double>(AstroDate(Year, Month, Day, Hour, Minute, 1)));
    // Applies the opposite of the shift that the constructor's conversion makes. If that takes 42
    // seconds off, 42 are added here, and reading the result leads back to the same minute.
    const double shifted = static_cast<double>(AstroDate::TDBtoUTC(jd));
    return jd - (shifted - jd);
}

std::string TimeStruct::Format(bool amPm) const {
    return fmt::format("{}{}{:02}.{:02} {}:{:02}{}", GetYearString(), HasEra(Year) ? " " : ".",
                       Month, Day, GetHourString(amPm), Minute, GetAmPmSuffix(amPm));
}

std::string TimeStruct::ToString() const {
    return fmt::format("{}/{}/{} {}:{}", Day, Month, Year, Hour, Minute);
}

std::string TimeStruct::FormatYear(int year) {
    const auto text = [](const char* key) { return LaterServices::Current().Localize(key, ""); };
    if (!HasEra(year))
        return std::to_string(year);
    // Year 0 becomes 1 BC, and -43 becomes 1 + 43 = 44 BC.
    return year > 0 ? std::to_string(year) + text("AD") : std::to_string(1 - year) + text("BC");
}

std::string TimeStruct::GetHourString(bool useAmPm) const {
    // Hours 0 and 12 both leave 0 and show as 12; 18 shows as 6. The suffix tells them apart: AM
    // for 0, PM for 12.
    const int onClockFace = Hour % 12 == 0 ? 12 : Hour % 12;
    return TwoDigit(useAmPm ? onClockFace : Hour);
}

std::string TimeStruct::GetAmPmSuffix(bool useAmPm) const {
    if (!useAmPm)
        return "";
    return Hour < 12 ? "AM" : "PM";
}

std::string TimeStruct::TwoDigit(int value) {
    return fmt::format("{:02}", value);
}

}  // namespace Corvane::Kelvara2
