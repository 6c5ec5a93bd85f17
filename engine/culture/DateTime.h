#pragma once

#include <chrono>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

enum class DateTimeKind { Unspecified, Utc, Local };

/// A civil date and time: years 1 to 9999 of the Gregorian calendar, carried back before its
/// introduction. Local means the zone of the device.
class DateTime {
public:
    /// 100 nanoseconds.
    using Duration = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
    using Kind = DateTimeKind;

    /// Midnight of 1 January of year 1.
    constexpr DateTime() = default;
    /// Throws an ArgumentError when there is no such day or time.
    DateTime(int year, int month, int day, Kind kind = Kind::Unspecified);
    DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond = 0,
             Kind kind = Kind::Unspecified);

    /// 100-nanosecond steps since 1 January of year 1.
    static DateTime FromTicks(int64_t ticks, Kind kind = Kind::Unspecified);
    /// Seconds since 1970, of kind UTC.
    static DateTime FromUnix(double seconds);
    static DateTime From(std::chrono::system_clock::time_point time);
    /// "2026-03-01", "2026-03-01T12:00:00.5Z", "2026-03-01 12:00+02:00" and the form of `Rfc1123`.
    /// With Z or an offset the answer is of kind UTC. None for anything else.
    static std::optional<DateTime> Parse(std::string_view text);

    static bool IsLeapYear(int year);
    static int DaysInMonth(int year, int month);

    int Year() const;
    int Month() const;
    int Day() const;
    int Hour() const;
    int Minute() const;
    int Second() const;
    int Millisecond() const;
    /// 0 is Sunday.
    int DayOfWeek() const;
    /// 1 is 1 January.
    int DayOfYear() const;
    /// Midnight of this day.
    DateTime Date() const;

    int64_t Ticks() const { return ticks_; }
    Kind GetKind() const { return kind_; }
    /// The same figures, understood otherwise.
    DateTime WithKind(Kind kind) const;
    double UnixSeconds() const;

    /// Without a kind, `ToUtc` takes it as local and `ToLocal` as UTC.
    DateTime ToUtc() const;
    DateTime ToLocal() const;

    /// "Sun, 01 Mar 2026 12:00:00 GMT". Only means something for UTC.
    std::string Rfc1123() const;
    /// "2026-03-01T12:00:00", with "Z" behind it for UTC.
    std::string Iso8601() const;

    /// They throw an ArgumentError when the result leaves the years 1 to 9999.
    DateTime operator+(Duration duration) const;
    DateTime operator-(Duration duration) const { return *this + -duration; }
    DateTime AddDays(double days) const;
    /// The last day of the month when it has no such day.
    DateTime AddMonths(int months) const;

    /// These compare the figures, whatever the kinds are.
    Duration operator-(const DateTime& other) const { return Duration(ticks_ - other.ticks_); }
    bool operator==(const DateTime& other) const { return ticks_ == other.ticks_; }
    auto operator<=>(const DateTime& other) const { return ticks_ <=> other.ticks_; }

private:
    int64_t ticks_ = 0;
    Kind kind_ = Kind::Unspecified;
};

}  // namespace Engine
