#pragma once

#include <array>
#include <string_view>

#include "engine/culture/DateTime.h"

namespace Corvane::Astronomy {

/// A calendar date of any year: Julian before 15 October 1582, Gregorian from then on. Year 0 is
/// 1 BC. The conversions between time scales take and give Julian dates.
struct AstroDate {
    int year = 0;
    int month = 1;
    int day = 1;
    int hour = 0;
    int minute = 0;
    double seconds = 0;  // 60 and more within an inserted leap second
    int wday = 0;        // 0 is Sunday; only set from a Julian date
    int utc_offset = 0;
    std::string_view tzname = "UTC";

    AstroDate(int year, int month, int day) : AstroDate(year, month, day, 0, 0, 0) {}
    AstroDate(int year, int month, int day, int hour, int minute, double seconds)
        : year(year), month(month), day(day), hour(hour), minute(minute), seconds(seconds) {}
    explicit AstroDate(const Engine::DateTime& time);
    /// Throws an ArgumentError for a date that is no number or millions of years away.
    AstroDate(double jd, float zoneHours);

    /// The Julian date.
    explicit operator double() const;
    /// Taken as the device's local time and converted to UTC. Fractions of seconds are dropped.
    explicit operator Engine::DateTime() const;

    struct LeapSecondRecord {
        int seconds;  // TAI − UTC
        double t;     // Julian date from which it holds
    };
    static const std::array<LeapSecondRecord, 25> LeapSeconds;

    static constexpr double dTA = 32.184;  // TT − TAI in seconds
    // The term between TDB and TT
    static constexpr double K = 0.001657, EB = 0.01671, M0 = 6.239996, M1 = 1.99096871e-7;

    static constexpr double secsToDays(double s) { return s / 86400; }
    static constexpr double daysToSecs(double d) { return d * 86400; }

    static double UTCtoTAI(const Engine::DateTime& time);
    static double JDtoTAI(double jd);
    static AstroDate TAItoUTC(double tai);
    static constexpr double TAItoTT(double tai) { return tai + secsToDays(dTA); }
    static constexpr double TTtoTAI(double tt) { return tt - secsToDays(dTA); }
    static double TTtoTDB(double tt) { return tt + secsToDays(TDBcorrection(tt)); }
    static double TDBtoTT(double tdb) { return tdb - secsToDays(TDBcorrection(tdb)); }
    /// Seconds.
    static double TDBcorrection(double tdb);
    static double UTCtoTDB(const Engine::DateTime& time) {
        return TTtoTDB(TAItoTT(UTCtoTAI(time)));
    }
    static AstroDate TDBtoUTC(double tdb) { return TAItoUTC(TTtoTAI(TDBtoTT(tdb))); }
    static double JDtoTBD(double jd) { return TTtoTDB(TAItoTT(JDtoTAI(jd))); }

    /// The device's offset from UTC now, in days.
    static double JDShiftFromUTCToLocal();
    /// Whole seconds since 1970.
    static int64_t JD2Timestamp(double jd);
};

}  // namespace Corvane::Astronomy
