/*
 * Converts between civil times and Julian dates and finds where local hours, days, months and
 * years begin. Civil times are split and shifted as DateTime values, then turned back into day
 * numbers. Local clock readings are also carried in values marked as UTC, so the kind doesn't tell
 * which of the two a value holds. Two functions at the end work on the TDB scale, and their dates
 * must not be mixed with the others.
 */
#include "astronomy/time/TimeUtils.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "astronomy/time/AstroDate.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Clock.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::TimeUtils {
namespace {

using Astronomy::AstroDate;
using Engine::DateTime;
using Engine::DateTimeKind;

/// A day that only the Julian calendar has.
bool IsMissingLeapDay(int year, int month, int day) {
    return month == 2 && day == 29 && year % 100 == 0 && year % 400 != 0;
}

// DateTime has no 29 February in years such as 1500, so that Julian day becomes 1 March.
DateTime MakeUtc(int year, int month, int day, int hour, int minute, int second) {
    if (IsMissingLeapDay(year, month, day)) {
        month = 3;
        day = 1;
    }
    return DateTime(year, month, day, hour, minute, second, 0, DateTimeKind::Utc);
}

/// Stops at the first moment of year 1, where civil dates begin.
DateTime Add(const DateTime& time, std::chrono::milliseconds offset) {
    const int64_t ticks = time.Ticks() + DateTime::Duration(offset).count();
    return DateTime::FromTicks(std::max<int64_t>(ticks, 0), DateTimeKind::Utc);
}

DateTime AddHours(const DateTime& time, float hours) {
    return Add(time, std::chrono::milliseconds(std::llround(hours * 3600e3)));
}

/// Midnight of a month's first day, read as UTC.
double LocalMidnight(int year, int month, const AstronomyTimeZoneInfo& zone) {
    const DateTime local(year, month, 1);
    // With the device's own zone the two shifts cancel: at +2 hours, 00:00 becomes 22:00 of the
    // day before and then 00:00 again.
    const DateTime utc = Add(local, -Engine::TimeZone::Device().OffsetAt(local));
    return UTCtoJD(AddHours(utc, LocalZoneHour(UTCtoJD(utc), zone)));
}

}  // namespace

double GetNowJD() {
    return UTCtoJD(Engine::Clock::UtcNow());
}

double UTCtoJD(const DateTime& time) {
    const int Y = time.Year(), M = time.Month(), D = time.Day();
    if (Y == 1582 && M == 10 && D >= 5 && D <= 14) {
        Engine::Log::Error(
            "The dates 5 through 14 October, 1582, do not exist in the Gregorian system!");
        return 0;
    }
    // January and February count as months 13 and 14 of the year before, which puts the leap day
    // at the end of the counted year. 1 January 2000 gives jy 1999 and jm 14.
    const int jy = M < 3 ? Y - 1 : Y, jm = M < 3 ? M + 13 : M + 1;
    double J = std::floor(365.25 * jy) + std::floor(30.6001 * jm) + D + 1720995;
    // 588829 is this same sum for 15 October 1582: (12 * 1582 + 10) * 31 + 15. From then on the
    // Gregorian century correction applies; for 2000 it is 2 - 19 + 4 = -13 days, which turns
    // 2451558 into 2451545.
    if ((12 * Y + M) * 31 + D >= 588829) {
        const double ja = std::floor(0.01 * jy);
        J += 2 - ja + std::floor(0.25 * ja);
    }
    // Julian days begin at noon, so hours before noon belong to the day number before: 0h gives
    // -0.5, which becomes 0.5 of the previous day.
    double o = time.Hour() / 24.0 - 0.5;
    if (o < 0) {
        o += 1;
        J -= 1;
    }
    return J + o + (time.Minute() + time.Second() / 60.0 + time.Millisecond() / 60000.0) / 1440;
}

DateTime JDToUTC(double jd) {
    // NaN fails this test as well, so the casts to int below get only numbers they can hold.
    if (!(std::abs(jd) < 1e9))
        return UtcTime(jd);  // which tells what is wrong
    const double a = std::floor(jd);
    double b = a;
    if (jd >= 2299160.5) {  // 15 October 1582
        const double alpha = std::floor((a - 1867216 - 0.25) / 36524.25);
        b = a + 1 + alpha - std::floor(0.25 * alpha);
    }
    // Moves the start of the day from noon to midnight: 2451545.75 gives 1.25, which is 06:00 on
    // the following date.
    double f = jd - a + 0.5;
    if (f >= 1) {
        f -= 1;
        b += 1;
    }
    const double c = b + 1524;
    const double d = std::floor((c - 2439870 - 122.1) / 365.25 + 6680);
    const double e = c - std::floor(365.25 * d);
    const double g = std::floor(e / 30.6001);
    int month = static_cast<int>(g) - 1;
    if (month >= 13)
        month -= 12;
    const int day = static_cast<int>(e - std::floor(30.6001 * g));
    // The counted year begins in March, so January and February, found as months 13 and 14, belong
    // to the next calendar year.
    const int year = static_cast<int>(d) - 4715 - (month > 2 ? 1 : 0);
    if (year < 1 || year > 9999)
        return UtcTime(jd);

    const double hours = 24 * f, hour = std::floor(hours);
    const double minutes = (hours - hour) * 60, minute = std::floor(minutes);
    const double seconds = (minutes - minute) * 60, second = std::floor(seconds);
    const DateTime time = MakeUtc(year, month, day, static_cast<int>(hour),
                                  static_cast<int>(minute), static_cast<int>(second));
    // Rounding up is an addition to the finished time, so that 23:59:59.6 carries into the next
    // day instead of giving a second 60.
    return seconds - second > 0.5 ? time + std::chrono::seconds(1) : time;
}

DateTime UtcTime(double jd) {
    const AstroDate d = AstroDate::TDBtoUTC(jd);
    // Year 0 becomes 4, a leap year as well, so that its 29 February still has a place.
    const int year = d.year > 0 ? d.year : d.year == 0 ? 4 : -d.year;
    return MakeUtc(year, d.month, d.day, d.hour, d.minute, CivilSecond(d.seconds));
}

int CivilSecond(double seconds) {
    return std::min(static_cast<int>(seconds), 59);
}

float LocalZoneHour(double jd, const AstronomyTimeZoneInfo& zone) {
    // Quotient and remainder both take the sign of the offset: -210 minutes give -3 and -0.5,
    // together -3.5 hours.
    const auto minutes =
        std::chrono::duration_cast<std::chrono::minutes>(zone.GetUtcOffset(JDToUTC(jd))).count();
    return static_cast<float>(minutes / 60) + static_cast<float>(minutes % 60) / 60;
}

DateTime LocalDate(double jd, const AstronomyTimeZoneInfo& zone) {
    return AddHours(JDToUTC(jd), LocalZoneHour(jd, zone));
}

double StartOfDay(double jd, const AstronomyTimeZoneInfo& zone) {
    const DateTime local = LocalDate(jd, zone);
    const double midnight =
        jd - (local.Hour() / 24.0 + local.Minute() / 1440.0 + local.Second() / 86400.0);
    // That is right with the zone's hour at `jd`; the clocks may have changed since.
    const auto withHourAt = [&](double moment) {
        // If `jd` has +2 hours but the day began at +1, midnight came one hour later than the
        // first estimate.
        return midnight + (LocalZoneHour(jd, zone) - LocalZoneHour(moment, zone)) / 24.0;
    };
    // Three hours back from midnight, to get the offset that held on the evening before.
    constexpr double Evening = 0.125;
    const double start = withHourAt(midnight - Evening);
    // The later one where clocks change at midnight itself: that hour is missing, or belongs to the
    // day before.
    return std::max(start, withHourAt(start));
}

double StartOfHour(double jd, const AstronomyTimeZoneInfo& zone) {
    const DateTime local = LocalDate(jd, zone);
    return jd - (local.Minute() / 1440.0 + local.Second() / 86400.0);
}

double StartOfMonth(double jd, const AstronomyTimeZoneInfo& zone) {
    const DateTime local = LocalDate(jd, zone);
    return LocalMidnight(local.Year(), local.Month(), zone);
}

double StartOfYear(double jd, const AstronomyTimeZoneInfo& zone) {
    return LocalMidnight(LocalDate(jd, zone).Year(), 1, zone);
}

double StartOfDay(double jd, double timeShift) {
    // The half day is there because Julian days turn at noon. For 2451545.0 and a shift of 0.25
    // the result is 2451544.25, 18:00 UTC, which is midnight in that zone.
    return std::floor(jd + timeShift + 0.5) - 0.5 - timeShift;
}

double StartOfToday() {
    return StartOfDay(GetNowJD());
}

int GetNowHour() {
    const double now = GetNowJD();
    // Elapsed time, not the clock's reading: at 15:30 on a day whose clocks went forward an hour
    // at night this gives 14.
    return static_cast<int>(24 * (now - StartOfDay(now)));
}

double AddRoundInterval(double jd, int years, int months) {
    AstroDate d(jd, 0);
    // Months are counted from 0 here, and the remainder has to lie in 0 to 11. February minus 3
    // months gives n = -2 and r = 10: one year back, November.
    const int n = d.month + months - 1;
    const int r = MathLib::MathEx::Remainder(n, 12);
    d.year += years + (n - r) / 12;
    d.month = r + 1;
    return static_cast<double>(d);
}

double ConvertToUnixTimestamp(const DateTime& time) {
    // Rounds down before 1970 too: -0.5 becomes -1.
    return std::floor(time.UnixSeconds());
}

DateTime ConvertFromUnixTimestamp(double seconds) {
    return DateTime::FromUnix(seconds);
}

std::string CurrentTimeZoneName() {
    return Engine::Bridge::Current().SystemInfo().DefaultZone();
}

double GetNowJD_Old() {
    return AstroDate::UTCtoTDB(Engine::Clock::UtcNow());
}

DateTime LocalDate_Old(double jd) {
    return AddHours(UtcTime(jd), LocalZoneHour(jd));
}

}  // namespace Corvane::TimeUtils
