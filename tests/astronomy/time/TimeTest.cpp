/*
 * Checks two ways of holding time against known Julian days: AstroDate, which counts in the Julian
 * calendar before the 1582 reform and has a year 0, and the civil DateTime, which TimeUtils
 * converts to and from Julian days. Later tests build on those conversions: they make a moment
 * with Utc and UTCtoJD, pass it to the StartOf functions with a time zone, and compare the results
 * as Julian days. Tolerances are in days, so 1e-8 is about a millisecond.
 */
#include <gmock/gmock.h>

#include "astronomy/frames/AstroConstants.h"
#include "astronomy/time/AstroDate.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/core/Log.h"

using namespace Corvane;
using Astronomy::AstroDate;
using Engine::DateTime;

namespace {

// Seconds are rounded, not cut, so 59.95 prints as 60 while the minute stays as it was.
std::string Text(const AstroDate& d) {
    return fmt::format("{}-{}-{} {}:{}:{:.0f}", d.year, d.month, d.day, d.hour, d.minute,
                       d.seconds);
}

DateTime Utc(int year, int month, int day, int hour = 0, int minute = 0, int second = 0) {
    return DateTime(year, month, day, hour, minute, second, 0, Engine::DateTimeKind::Utc);
}

AstronomyTimeZoneInfo Zone(const char* name) {
    return AstronomyTimeZoneInfo::FindSystemTimeZoneById(name);
}

}  // namespace

// Each date must give its day number, and that number must give the date back. 4 and 15 October
// 1582 are neighbours, 2299159.5 and 2299160.5. Days begin at noon, so midnight ends in .5: 7:12
// is 0.3 of a day, hence the .8 in the year 837.
TEST(AstroDate, CountsDaysThroughBothCalendars) {
    // J. Meeus, Astronomical Algorithms, chapter 7.
    const std::pair<AstroDate, double> cases[] = {
        {{2000, 1, 1, 12, 0, 0}, 2451545.0}, {{1987, 6, 19, 12, 0, 0}, 2446966.0},
        {{1900, 1, 1}, 2415020.5},           {{1600, 12, 31}, 2305812.5},
        {{1582, 10, 15}, 2299160.5},         {{1582, 10, 4}, 2299159.5},
        {{837, 4, 10, 7, 12, 0}, 2026871.8}, {{-123, 12, 31}, 1676496.5},
        {{-122, 1, 1}, 1676497.5},           {{-1000, 7, 12, 12, 0, 0}, 1356001.0},
        {{-1000, 2, 29}, 1355866.5}};
    for (const auto& [date, jd] : cases) {
        EXPECT_DOUBLE_EQ(static_cast<double>(date), jd) << Text(date);
        // A tenth of a second later, so that rounding doesn't show the second before.
        EXPECT_EQ(Text(AstroDate(jd + 1e-6, 0)), Text(date));
    }
    EXPECT_EQ(AstroDate(2451545, 0).wday, 6);
    // The second argument is an offset in hours: noon plus 3 reads 15.
    EXPECT_EQ(AstroDate(2451545, 3).hour, 15);
    EXPECT_THROW(AstroDate(NAN, 0), std::exception);
    EXPECT_DOUBLE_EQ(Astronomy::AstroConstants::YearToJD(2000), 2451544.5);
}

TEST(AstroDate, CarriesLeapSeconds) {
    // 2454832.5 is the midnight that begins 2009, just after a leap second, so the difference
    // steps from 33 to 34 there. A double near this size moves in steps of about 0.00004 s, which
    // is why the comparison allows 1e-4 s.
    const std::pair<double, int> cases[] = {// UTC and TAI − UTC
                                            {2441000, 10},
                                            {2454831.5, 33},
                                            {2454832.5, 34},
                                            {2461000, 34}};
    for (const auto& [jd, seconds] : cases) {
        EXPECT_NEAR((AstroDate::JDtoTAI(jd) - jd) * 86400, seconds, 1e-4) << jd;
        EXPECT_NEAR(static_cast<double>(AstroDate::TAItoUTC(AstroDate::JDtoTAI(jd))), jd, 1e-9);
    }
    // Before the step TAI is 33 s ahead, after it 34 s. The TAI seconds from 33 to 34 after
    // 2454832.5 are therefore the inserted one, and 33.5 falls in its middle: 23:59:60.5, still in
    // 2008.
    const AstroDate inserted = AstroDate::TAItoUTC(2454832.5 + 33.5 / 86400);
    EXPECT_EQ(inserted.year, 2008);
    EXPECT_EQ(inserted.minute, 59);
    EXPECT_NEAR(inserted.seconds, 60.5, 1e-3);
    // A civil date has no such second.
    EXPECT_NO_THROW(static_cast<DateTime>(inserted));
}

TEST(TimeUtils, ConvertsCivilDatesBothWays) {
    // Civil dates before the reform are read as Julian ones: 1 January of year 1 is 1721423.5, two
    // days less than the Gregorian rule carried backwards would give.
    const std::pair<DateTime, double> cases[] = {{Utc(2000, 1, 1, 12), 2451545.0},
                                                 {Utc(2024, 4, 8, 18, 20), 2460409.263888889},
                                                 {Utc(1582, 10, 15), 2299160.5},
                                                 {Utc(1582, 10, 4, 18), 2299160.25},
                                                 {Utc(1, 1, 1), 1721423.5}};
    for (const auto& [time, jd] : cases) {
        EXPECT_NEAR(TimeUtils::UTCtoJD(time), jd, 1e-9) << time.Iso8601();
        EXPECT_EQ(TimeUtils::JDToUTC(jd).Iso8601(), time.Iso8601());
    }
    // To the nearest second.
    EXPECT_EQ(TimeUtils::JDToUTC(2451545 + 9.6 / 86400).Second(), 10);
    EXPECT_EQ(TimeUtils::JDToUTC(2451545 + 9.4 / 86400).Second(), 9);
    // 29 February 1500 only was in the Julian calendar.
    EXPECT_EQ(TimeUtils::JDToUTC(static_cast<double>(AstroDate(1500, 2, 29))).Iso8601(),
              "1500-03-01T00:00:00Z");
    // Before year 1 the magnitude of the year is all that a civil date can tell.
    EXPECT_EQ(TimeUtils::JDToUTC(static_cast<double>(AstroDate(-500, 3, 1, 12, 0, 0))).Year(), 500);
}

TEST(TimeUtils, RefusesTheDaysThatTheReformLeftOut) {
    Engine::Log::Capture log;
    // Zero stands for a refused date. It can't be mistaken for a converted one, as day 0 lies
    // thousands of years before year 1.
    EXPECT_EQ(TimeUtils::UTCtoJD(Utc(1582, 10, 10)), 0);
    EXPECT_TRUE(
        log.Has(Engine::LogLevel::Error,
                "The dates 5 through 14 October, 1582, do not exist in the Gregorian system!"));
}

TEST(TimeUtils, KnowsLocalTimeOfTheDate) {
    const double winter = TimeUtils::UTCtoJD(Utc(2026, 1, 15, 22, 40));
    const double summer = TimeUtils::UTCtoJD(Utc(2026, 7, 15, 22, 40));
    struct Case {
        const char* zone;
        // Quarters and halves of an hour are exact in binary, so these can be compared for
        // equality.
        float winter, summer;  // hours ahead of UTC
    };
    const Case cases[] = {{"Europe/Berlin", 1, 2},
                          {"Asia/Kolkata", 5.5f, 5.5f},
                          {"America/New_York", -5, -4},
                          {"Asia/Kathmandu", 5.75f, 5.75f},
                          {"America/St_Johns", -3.5f, -2.5f}};
    for (const Case& c : cases) {
        EXPECT_EQ(TimeUtils::LocalZoneHour(winter, Zone(c.zone)), c.winter) << c.zone;
        EXPECT_EQ(TimeUtils::LocalZoneHour(summer, Zone(c.zone)), c.summer) << c.zone;
        const DateTime midnight =
            TimeUtils::LocalDate(TimeUtils::StartOfDay(summer, Zone(c.zone)), Zone(c.zone));
        EXPECT_EQ(midnight.Hour() * 60 + midnight.Minute(), 0) << c.zone;
    }
    // 22:40 UTC is the next day in Berlin.
    EXPECT_NEAR(TimeUtils::StartOfDay(summer, Zone("Europe/Berlin")),
                TimeUtils::UTCtoJD(Utc(2026, 7, 15, 22)), 1e-8);
    // This overload takes the offset as a fraction of a day. The Julian day number changes at
    // noon, so 0.4 and 0.6 lie on either side of that change and must still give the same
    // midnight. With 5.5 hours and 0.1, 2451544.3708 goes back to 2451544.2708.
    for (const double hours : {-8.0, 0.0, 5.5})
        for (const double ofDay : {0.1, 0.4, 0.6, 0.9})
            EXPECT_NEAR(TimeUtils::StartOfDay(2451544.5 + ofDay - hours / 24, hours / 24),
                        2451544.5 - hours / 24, 1e-8);
    // 22:40 UTC is 4:10 in Kolkata, whose hour began at 22:30 UTC; cutting the UTC time to whole
    // hours would give 22:00.
    EXPECT_NEAR(TimeUtils::StartOfHour(summer, Zone("Asia/Kolkata")),
                TimeUtils::UTCtoJD(Utc(2026, 7, 15, 22, 30)), 1e-8);
}

TEST(TimeUtils, StartsDaysOnWhichClocksChange) {
    struct Case {
        const char* zone;
        DateTime within, start;
    };
    // The offset must be the one in force at midnight, not at the given moment. On 29 March Berlin
    // is 2 hours ahead at noon but was 1 ahead at midnight, so the day starts at 23:00 UTC; the
    // noon offset would give 22:00. In Havana midnight is skipped in March, and the day starts as
    // the clock jumps; in November it comes twice, and the first counts.
    const Case cases[] = {
        {"Europe/Berlin", Utc(2026, 3, 29, 0, 30), Utc(2026, 3, 28, 23)},
        {"Europe/Berlin", Utc(2026, 3, 29, 12), Utc(2026, 3, 28, 23)},
        {"Europe/Berlin", Utc(2026, 3, 30, 12), Utc(2026, 3, 29, 22)},
        {"Europe/Berlin", Utc(2026, 10, 25, 12), Utc(2026, 10, 24, 22)},
        {"America/New_York", Utc(2026, 11, 1, 20), Utc(2026, 11, 1, 4)},
        // From 0:00 to 1:00, and back from 1:00 to 0:00
        {"America/Havana", Utc(2026, 3, 8, 12), Utc(2026, 3, 8, 5)},
        {"America/Havana", Utc(2026, 11, 1, 12), Utc(2026, 11, 1, 4)},
    };
    for (const Case& c : cases)
        EXPECT_NEAR(TimeUtils::StartOfDay(TimeUtils::UTCtoJD(c.within), Zone(c.zone)),
                    TimeUtils::UTCtoJD(c.start), 1e-8)
            << c.zone << " " << c.within.Rfc1123();
}

TEST(TimeUtils, StartsMonthsAndYearsAtTheLocalDatesMidnight) {
    const AstronomyTimeZoneInfo device = AstronomyTimeZoneInfo::Local();
    // The middle of a month is in July whatever zone the device has.
    const double jd = TimeUtils::UTCtoJD(Utc(2026, 7, 15, 12));
    EXPECT_NEAR(TimeUtils::StartOfMonth(jd, device), TimeUtils::UTCtoJD(Utc(2026, 7, 1)), 1e-8);
    EXPECT_NEAR(TimeUtils::StartOfYear(jd, device), TimeUtils::UTCtoJD(Utc(2026, 1, 1)), 1e-8);
    // The first civil day has none before it.
    const double first = TimeUtils::UTCtoJD(Utc(1, 1, 1, 2));
    // 2:00 UTC is still the evening before in New York, a date that DateTime can't hold. Only the
    // absence of an exception is checked, not the value.
    EXPECT_NO_THROW(TimeUtils::StartOfYear(first, Zone("America/New_York")));
    EXPECT_NO_THROW(TimeUtils::StartOfDay(first, Zone("America/New_York")));
}

TEST(TimeUtils, AddsMonthsAndYears) {
    const double january = static_cast<double>(AstroDate(2026, 1, 15, 6, 0, 0));
    struct Case {
        int years, months;
        AstroDate expected;
    };
    // Months carry into years both ways: January plus 14 is March of the next year, and one year
    // less 13 months is the December before. The jump to year 0 crosses the reform, yet keeps day
    // and hour. The 15th exists in every month, so no case depends on how a 31st is treated.
    const Case cases[] = {{0, -1, {2025, 12, 15, 6, 0, 0}},
                          {0, 14, {2027, 3, 15, 6, 0, 0}},
                          {-2026, 0, {0, 1, 15, 6, 0, 0}},
                          {1, -13, {2025, 12, 15, 6, 0, 0}}};
    for (const Case& c : cases)
        EXPECT_NEAR(TimeUtils::AddRoundInterval(january, c.years, c.months),
                    static_cast<double>(c.expected), 1e-8)
            << c.years << " years, " << c.months << " months";
}
