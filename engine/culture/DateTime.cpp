/*
 * Keeps a moment as a count of ticks since 1 January of year 1, with a kind that says whether it
 * is UTC, local or unspecified. Calendar parts are worked out from the count on each call. Sums go
 * through FromTicks, which refuses a result outside the years 1 to 9999, and the constructor
 * checks its parts on its own. Parse tries ISO 8601 and then RFC 1123 with a small Reader that
 * takes pieces off the text. Conversions between UTC and local ask the device's time zone for its
 * offset.
 */
#include "engine/culture/DateTime.h"

#include <fmt/format.h>

#include <array>
#include <charconv>
#include <cmath>

#include "engine/core/Errors.h"
#include "engine/culture/TimeZone.h"

namespace Engine {

namespace {

// A tick is 100 nanoseconds.
constexpr int64_t TicksPerMillisecond = 10'000;
constexpr int64_t TicksPerSecond = 1'000 * TicksPerMillisecond;
constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
constexpr int64_t TicksPerDay = 24 * TicksPerHour;

using std::chrono::sys_days;
using std::chrono::year_month_day;

constexpr sys_days FirstDay = std::chrono::year(1) / 1 / 1;
// Ticks from year 1 to 1970. FirstDay lies 719,162 days before the Unix epoch, so its count is
// negative and is turned round.
constexpr int64_t UnixEpoch = -FirstDay.time_since_epoch().count() * TicksPerDay;
// The first tick of year 10000, itself no longer allowed. At about 3.2e18 it fits well into 64
// bits.
constexpr int64_t EndOfTime =
    (sys_days(std::chrono::year(10000) / 1 / 1) - FirstDay).count() * TicksPerDay;

// Sunday comes first to match DayOfWeek, where it is 0.
constexpr std::array DayNames{"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
constexpr std::array MonthNames{"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

year_month_day Calendar(int64_t ticks) {
    // Ticks are never negative, so the division rounds down to the day.
    return FirstDay + std::chrono::days(ticks / TicksPerDay);
}

int Part(int64_t ticks, int64_t unit, int count) {
    // Counts whole units and drops the full rounds of the next larger one: at 15:06 on the second
    // day, 39 hours % 24 is 15.
    return static_cast<int>(ticks / unit % count);
}

std::chrono::milliseconds DeviceOffset(const DateTime& time) {
    return TimeZone::Device().OffsetAt(time);
}

/// Takes pieces off the front of a text.
class Reader {
public:
    explicit Reader(std::string_view text) : text_(text) {}

    bool AtEnd() const { return text_.empty(); }
    // On a mismatch the text stays as it was, so callers can try one alternative after another.
    bool Skip(std::string_view expected) {
        if (!text_.starts_with(expected))
            return false;
        text_.remove_prefix(expected.size());
        return true;
    }
    /// Exactly `digits` digits.
    bool Number(int& value, size_t digits) {
        // The digits are checked first because from_chars would stop early at a letter and accept
        // a minus sign.
        const std::string_view piece = text_.substr(0, digits);
        if (piece.size() != digits || piece.find_first_not_of("0123456789") != piece.npos)
            return false;
        std::from_chars(piece.data(), piece.data() + digits, value);
        text_.remove_prefix(digits);
        return true;
    }
    /// Any number of digits behind a decimal mark, as ticks.
    bool Fraction(int64_t& ticks) {
        const size_t length = std::min(text_.find_first_not_of("0123456789"), text_.size());
        int64_t unit = TicksPerSecond;
        // Each digit is worth a tenth of the one before: "25" is 2 * 1,000,000 + 5 * 100,000 =
        // 2,500,000 ticks. From the eighth digit on the unit is 0, so finer digits are cut off.
        for (const char digit : text_.substr(0, length))
            ticks += (digit - '0') * (unit /= 10);
        text_.remove_prefix(length);
        return length > 0;
    }
    /// A name out of a list, as its number.
    template <size_t N>
    bool Name(const std::array<const char*, N>& names, int& value) {
        for (size_t i = 0; i < N; ++i) {
            if (Skip(names[i])) {
                value = static_cast<int>(i);
                return true;
            }
        }
        return false;
    }

private:
    std::string_view text_;
};

// The defaults stand for what a text leaves out: a date alone means midnight. The fraction is in
// ticks, and an empty offset means that no zone was named.
struct Fields {
    int year = 1;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    int second = 0;
    int64_t fraction = 0;
    std::optional<int> offsetMinutes;
};

bool ReadOffset(Reader& reader, Fields& fields) {
    if (reader.Skip("Z")) {
        fields.offsetMinutes = 0;
        return true;
    }
    const int sign = reader.Skip("-") ? -1 : reader.Skip("+") ? 1 : 0;
    // No offset is no error. Whatever else stands here is left for the caller, who insists on the
    // end of the text.
    if (sign == 0)
        return true;
    int hours = 0;
    int minutes = 0;
    if (!reader.Number(hours, 2))
        return false;
    // Accepts "+02", "+0200" and "+02:00". Minutes may be missing only where the text ends right
    // after the hours, so "+02:" is refused.
    if ((reader.Skip(":") || !reader.AtEnd()) && !reader.Number(minutes, 2))
        return false;
    fields.offsetMinutes = sign * (60 * hours + minutes);
    return true;
}

// The reader is a copy, so the RFC 1123 attempt starts at the front again. Seconds, fraction and
// offset may be missing.
bool ReadIso8601(Reader reader, Fields& fields) {
    if (!reader.Number(fields.year, 4) || !reader.Skip("-") || !reader.Number(fields.month, 2) ||
        !reader.Skip("-") || !reader.Number(fields.day, 2))
        return false;
    if (reader.AtEnd())
        return true;
    if (!(reader.Skip("T") || reader.Skip(" ")) || !reader.Number(fields.hour, 2) ||
        !reader.Skip(":") || !reader.Number(fields.minute, 2))
        return false;
    if (reader.Skip(":") && !reader.Number(fields.second, 2))
        return false;
    if (reader.Skip(".") && !reader.Fraction(fields.fraction))
        return false;
    return ReadOffset(reader, fields) && reader.AtEnd();
}

bool ReadRfc1123(Reader reader, Fields& fields) {
    int weekday = 0;
    // The ISO attempt may have filled some fields before it gave up. The weekday is read but not
    // compared with the date.
    fields = {};
    if (!reader.Name(DayNames, weekday) || !reader.Skip(", ") || !reader.Number(fields.day, 2) ||
        !reader.Skip(" ") || !reader.Name(MonthNames, fields.month) || !reader.Skip(" ") ||
        !reader.Number(fields.year, 4) || !reader.Skip(" ") || !reader.Number(fields.hour, 2) ||
        !reader.Skip(":") || !reader.Number(fields.minute, 2) || !reader.Skip(":") ||
        !reader.Number(fields.second, 2) || !reader.Skip(" GMT"))
        return false;
    // Name counts from 0, months from 1.
    ++fields.month;
    fields.offsetMinutes = 0;
    return reader.AtEnd();
}

}  // namespace

DateTime::DateTime(int year, int month, int day, Kind kind)
    : DateTime(year, month, day, 0, 0, 0, 0, kind) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond,
                   Kind kind)
    : kind_(kind) {
    // The order matters: DaysInMonth is asked only once year and month are known to be in range. A
    // leap second, 60, is refused below.
    const bool dayExists = year >= 1 && year <= 9999 && month >= 1 && month <= 12 && day >= 1 &&
                           day <= DaysInMonth(year, month);
    const bool timeExists = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 &&
                            second < 60 && millisecond >= 0 && millisecond < 1000;
    if (!dayExists || !timeExists)
        throw ArgumentError(fmt::format("DateTime: there is no {:04}-{:02}-{:02} {:02}:{:02}:{:02}",
                                        year, month, day, hour, minute, second));
    const sys_days date = std::chrono::year(year) / month / day;
    ticks_ = (date - FirstDay).count() * TicksPerDay + hour * TicksPerHour +
             minute * TicksPerMinute + second * TicksPerSecond + millisecond * TicksPerMillisecond;
}

// Takes over the kind without converting anything. A count of -1 is a handy way to make it refuse,
// as the addition does.
DateTime DateTime::FromTicks(int64_t ticks, Kind kind) {
    if (ticks < 0 || ticks >= EndOfTime)
        throw ArgumentError("DateTime: a date outside the years 1 to 9999");
    DateTime time;
    time.ticks_ = ticks;
    time.kind_ = kind;
    return time;
}

DateTime DateTime::FromUnix(double seconds) {
    // Going through AddDays brings its refusal of NaN and of huge values along.
    return FromTicks(UnixEpoch, Kind::Utc).AddDays(seconds / 86400);
}

DateTime DateTime::From(std::chrono::system_clock::time_point time) {
    return FromTicks(UnixEpoch, Kind::Utc) +
           std::chrono::duration_cast<Duration>(time.time_since_epoch());
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Fields f;
    if (!ReadIso8601(Reader(text), f) && !ReadRfc1123(Reader(text), f))
        return std::nullopt;
    try {
        const Kind kind = f.offsetMinutes ? Kind::Utc : Kind::Unspecified;
        // The parts are the clock time at the stated offset, so the offset is subtracted:
        // 15:00+02:00 becomes 13:00 UTC. The fraction is added apart because the constructor takes
        // no more than milliseconds. A date such as 30 February, or an offset that leads out of
        // the range, throws and yields no value.
        return DateTime(f.year, f.month, f.day, f.hour, f.minute, f.second, 0, kind) +
               Duration(f.fraction) - std::chrono::minutes(f.offsetMinutes.value_or(0));
    } catch (const ArgumentError&) {
        return std::nullopt;
    }
}

bool DateTime::IsLeapYear(int year) {
    return std::chrono::year(year).is_leap();
}

int DateTime::DaysInMonth(int year, int month) {
    const auto last = std::chrono::year(year) / month / std::chrono::last;
    return static_cast<int>(static_cast<unsigned>(last.day()));
}

int DateTime::Year() const {
    return static_cast<int>(Calendar(ticks_).year());
}

int DateTime::Month() const {
    return static_cast<int>(static_cast<unsigned>(Calendar(ticks_).month()));
}

int DateTime::Day() const {
    return static_cast<int>(static_cast<unsigned>(Calendar(ticks_).day()));
}

int DateTime::Hour() const {
    return Part(ticks_, TicksPerHour, 24);
}

int DateTime::Minute() const {
    return Part(ticks_, TicksPerMinute, 60);
}

int DateTime::Second() const {
    return Part(ticks_, TicksPerSecond, 60);
}

int DateTime::Millisecond() const {
    return Part(ticks_, TicksPerMillisecond, 1000);
}

int DateTime::DayOfWeek() const {
    return static_cast<int>((ticks_ / TicksPerDay + 1) % 7);  // 1 January of year 1 was a Monday.
}

int DateTime::DayOfYear() const {
    const sys_days newYear = Calendar(ticks_).year() / 1 / 1;
    // Days since year 1 less those up to this year's 1 January, plus one: 1 February is day 32.
    return static_cast<int>(ticks_ / TicksPerDay - (newYear - FirstDay).count()) + 1;
}

DateTime DateTime::Date() const {
    return FromTicks(ticks_ - ticks_ % TicksPerDay, kind_);
}

// Changes the label alone; the clock time stays. ToUtc and ToLocal are the ones that shift it.
DateTime DateTime::WithKind(Kind kind) const {
    return FromTicks(ticks_, kind);
}

double DateTime::UnixSeconds() const {
    // Subtracted as integers first: a double can't hold counts of this size to the tick, but the
    // smaller difference loses less.
    return static_cast<double>(ToUtc().ticks_ - UnixEpoch) / TicksPerSecond;
}

// An unspecified time is taken as the device's local time here, while ToLocal takes it as UTC.
// Near either end of the range the shift can throw.
DateTime DateTime::ToUtc() const {
    if (kind_ == Kind::Utc)
        return *this;
    return (*this - DeviceOffset(WithKind(Kind::Unspecified))).WithKind(Kind::Utc);
}

DateTime DateTime::ToLocal() const {
    if (kind_ == Kind::Local)
        return *this;
    return (*this + DeviceOffset(WithKind(Kind::Utc))).WithKind(Kind::Local);
}

// Names are English in every culture, as the standard demands. Nothing is converted, so the "GMT"
// holds for a time that is already UTC.
std::string DateTime::Rfc1123() const {
    return fmt::format("{}, {:02} {} {:04} {:02}:{:02}:{:02} GMT", DayNames[DayOfWeek()], Day(),
                       MonthNames[Month() - 1], Year(), Hour(), Minute(), Second());
}

// Parts of a second are left out. A local time gets no offset, so Parse reads it back as
// unspecified.
std::string DateTime::Iso8601() const {
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}", Year(), Month(), Day(), Hour(),
                       Minute(), Second(), kind_ == Kind::Utc ? "Z" : "");
}

DateTime DateTime::operator+(Duration duration) const {
    int64_t ticks;
    // A wrapped sum could land inside the range by chance; -1 makes FromTicks throw.
    if (__builtin_add_overflow(ticks_, duration.count(), &ticks))
        ticks = -1;
    return FromTicks(ticks, kind_);
}

DateTime DateTime::AddDays(double days) const {
    // Written this way round, it refuses NaN as well.
    if (!(std::abs(days) < static_cast<double>(EndOfTime / TicksPerDay)))
        throw ArgumentError(fmt::format("DateTime: can't add {} days", days));
    // The limit above, some 3.65 million days, keeps the product below the 64-bit maximum, so the
    // rounding to whole ticks is defined.
    return *this + Duration(std::llround(days * TicksPerDay));
}

DateTime DateTime::AddMonths(int months) const {
    // Months counted from zero in one number: 31 January 2023 plus 1 is 24277, which gives year
    // 2023 and remainder 1, February. In 64 bits no int can overflow it.
    const int64_t month = int64_t{12} * Year() + Month() - 1 + months;
    const int64_t year = month / 12;
    // Less than 12 means a year before 1.
    if (month < 12 || year > 9999)
        throw ArgumentError("DateTime: a date outside the years 1 to 9999");
    const int newYear = static_cast<int>(year);
    const int newMonth = static_cast<int>(month % 12) + 1;
    // A day the new month lacks becomes its last: the 31st turns into 28 February. Going back a
    // month then gives 28 January, not the 31st.
    const int day = std::min(Day(), DaysInMonth(newYear, newMonth));
    // The constructor starts at midnight, so the time of day is added back to the tick.
    return DateTime(newYear, newMonth, day, kind_) + Duration(ticks_ % TicksPerDay);
}

}  // namespace Engine
