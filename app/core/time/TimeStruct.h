#pragma once

#include <cstdint>
#include <string>

namespace Engine {
class DateTime;
}

namespace Corvane::Kelvara2 {

/// A moment of the scene's clock as people set and read it: a date and time in the device's zone.
/// Julian calendar up to 1582; year 0 is 1 BC.
struct TimeStruct {
    int32_t Year = 0;
    int32_t Month = 1;
    int32_t Day = 1;
    int32_t Hour = 0;
    int32_t Minute = 0;

    TimeStruct() = default;
    TimeStruct(int32_t year, int32_t month, int32_t day, int32_t hour, int32_t minute)
        : Year(year), Month(month), Day(day), Hour(hour), Minute(minute) {}
    explicit TimeStruct(const Engine::DateTime& time);
    explicit TimeStruct(double jd);

    double JD() const;

    /// "2024.04.08 06:17PM"
    std::string Format(bool amPm) const;
    /// "2024.04.08 18:17" in the other order and without zeros, for logs.
    std::string ToString() const;

    /// Up to the year 100; a blank then stands between year and month.
    static bool HasEra(int year) { return year <= 100; }
    static std::string FormatYear(int year);
    std::string GetYearString() const { return FormatYear(Year); }
    std::string GetMonthString() const { return TwoDigit(Month); }
    std::string GetDayString() const { return TwoDigit(Day); }
    std::string GetHourString(bool useAmPm) const;
    std::string GetMinuteString() const { return TwoDigit(Minute); }
    /// Empty with a clock of 24 hours.
    std::string GetAmPmSuffix(bool useAmPm) const;
    static std::string TwoDigit(int value);

    bool operator==(const TimeStruct&) const = default;
};

}  // namespace Corvane::Kelvara2
