/*
 * Converts between Julian dates, calendar fields and the UTC, TAI and TDB time scales. A
 * constructor splits a Julian date into fields and the conversion to double puts them together
 * again, both changing from the Julian to the Gregorian calendar at 15 October 1582. UTC and TAI
 * differ by the leap seconds looked up in one table, which both directions search from its newest
 * record backwards.
 */
#include "astronomy/time/AstroDate.h"

#include <fmt/format.h>

#include <cmath>

#include "astronomy/time/TimeUtils.h"
#include "engine/core/Errors.h"
#include "engine/runtime/Clock.h"

namespace Corvane::Astronomy {
namespace {

/// TAI − UTC from the Julian date on.
int LeapSecondsAt(double jd) {
    const auto& records = AstroDate::LeapSeconds;
    // Stops before index 0, as size_t can't go below zero; dates before the second record, even
    // those before 1972, get the first one's 10 seconds.
    for (size_t i = records.size() - 1; i > 0; --i)
        if (jd >= records[i].t)
            return records[i].seconds;
    return records[0].seconds;
}

}  // namespace

// TAI − UTC and the Julian date of the midnight from which it holds. Records must ascend by date,
// or the backward searches stop at the wrong one.
const std::array<AstroDate::LeapSecondRecord, 25> AstroDate::LeapSeconds = {{
    {10, 2441317.5},  // 1972
    {11, 2441499.5}, {12, 2441683.5}, {13, 2442048.5}, {14, 2442413.5}, {15, 2442778.5},
    {16, 2443144.5}, {17, 2443509.5}, {18, 2443874.5}, {19, 2444239.5}, {20, 2444786.5},
    {21, 2445151.5}, {22, 2445516.5}, {23, 2446247.5}, {24, 2447161.5}, {25, 2447892.5},
    {26, 2448257.5}, {27, 2448804.5}, {28, 2449169.5}, {29, 2449534.5}, {30, 2450083.5},
    {31, 2450630.5}, {32, 2451179.5}, {33, 2453736.5}, {34, 2454832.5},  // 2009
}};

AstroDate::AstroDate(const Engine::DateTime& time)
    : AstroDate(time.Year(), time.Month(), time.Day(), time.Hour(), time.Minute(),
                time.Second() + time.Millisecond() / 1000.0) {}

AstroDate::AstroDate(double jd, float zoneHours) {
    // Written this way round, it refuses NaN as well.
    if (!(std::abs(jd) < 1e9))
        throw Engine::ArgumentError(fmt::format("AstroDate: {} is no usable Julian date", jd));
    const double z = zoneHours, zd = z / 24;
    // The day number of the zone's civil date. For 2451545.0 in zone 0, a = 2451545, b = 2453082,
    // c = 6715, e = 429 and f = 14, which gives noon on 1 January 2000.
    const auto a = static_cast<int64_t>(std::floor(jd + zd + 0.5));
    // 0 is Sunday; the second remainder keeps negative day numbers within 0 to 6.
    wday = static_cast<int>(((a + 1) % 7 + 7) % 7);
    double b = static_cast<double>(a) + 1524;
    if (a >= 2299161) {
        const double alpha = std::floor((a - 1867216.25) / 36524.25);
        b = a + alpha - std::floor(alpha / 4) + 1525;
    }
    const double c = std::floor((b - 122.1) / 365.25);
    const double e = b - std::floor(365.25 * c);
    const int f = static_cast<int>(std::floor(e / 30.6001));
    month = f - 1 - 12 * (f / 14);
    year = static_cast<int>(c) - 4715 - (month + 7) / 10;
    const double g = (jd + 0.5 - a) + (e - std::floor(30.6001 * f));
    day = static_cast<int>(zd + g);
    const double h = (g - day) * 24 + z;
    hour = static_cast<int>(h);
    const double m = (h - hour) * 60;
    minute = static_cast<int>(m);
    seconds = (m - minute) * 60;
}

AstroDate::operator double() const {
    const bool early = month <= 2;
    // January and February count as months 13 and 14 of the year before, which puts the leap day
    // at the year's end.
    const int y = early ? year - 1 : year, m = early ? month + 12 : month;
    const bool gregorian =
        year > 1582 || (year == 1582 && (month > 10 || (month == 10 && day >= 15)));
    // For y = 1582 the Gregorian value is 3 − 15 = −12 against −2: the ten days skipped in
    // October.
    const int B = gregorian ? y / 400 - y / 100 : -2;
    return std::floor(365.25 * y) + std::floor(30.6001 * (m + 1)) + B + 1720996.5 + day +
           hour / 24.0 + minute / 1440.0 + seconds / 86400;
}

AstroDate::operator Engine::DateTime() const {
    // The fields are taken as local time, so a date in UTC must be shifted before this conversion,
    // as JD2Timestamp does.
    return Engine::DateTime(year, month, day, hour, minute, TimeUtils::CivilSecond(seconds), 0,
                            Engine::DateTimeKind::Local)
        .ToUtc();
}

double AstroDate::UTCtoTAI(const Engine::DateTime& time) {
    const double midnight(AstroDate(time.Year(), time.Month(), time.Day()));
    // Looked up for midnight, so one offset holds for the whole day.
    const int leap = LeapSecondsAt(midnight);
    const float milliseconds = static_cast<float>(time.Millisecond()) / 1000;
    return midnight + secsToDays(3600 * time.Hour() + 60 * time.Minute() + time.Second() +
                                 milliseconds + leap);
}

double AstroDate::JDtoTAI(double jd) {
    return jd + secsToDays(LeapSecondsAt(jd));
}

AstroDate AstroDate::TAItoUTC(double tai) {
    int leap = LeapSeconds[0].seconds, inserted = 0;
    for (size_t i = LeapSeconds.size() - 1; i > 0; --i) {
        const LeapSecondRecord &record = LeapSeconds[i], &previous = LeapSeconds[i - 1];
        // Past the new offset the record applies in full; past the old one only, the time lies
        // inside the inserted second.
        const bool after = tai - secsToDays(record.seconds) >= record.t;
        if (after || tai - secsToDays(previous.seconds) >= record.t) {
            leap = record.seconds;
            inserted = after ? 0 : record.seconds - previous.seconds;
            break;
        }
    }
    AstroDate date(tai - secsToDays(leap), 0);
    // Shows that second as 60: 33.5 s of TAI after 2454832.5 become 23:59:59.5, then 23:59:60.5 on
    // 31 December 2008. The constructor alone can't produce this.
    date.seconds += inserted;
    return date;
}

double AstroDate::TDBcorrection(double tdb) {
    const double g = M0 + M1 * daysToSecs(tdb - 2451545);
    return K * std::sin(g + EB * std::sin(g));
}

double AstroDate::JDShiftFromUTCToLocal() {
    const Engine::DateTime now = Engine::Clock::UtcNow();
    // The local clock reading is treated as if it were UTC, so the difference is the present zone
    // offset in days, positive east of Greenwich.
    return UTCtoTDB(now.ToLocal()) - UTCtoTDB(now);
}

int64_t AstroDate::JD2Timestamp(double jd) {
    const AstroDate local = TDBtoUTC(jd + JDShiftFromUTCToLocal());
    return static_cast<int64_t>(static_cast<Engine::DateTime>(local).UnixSeconds());
}

}  // namespace Corvane::Astronomy
