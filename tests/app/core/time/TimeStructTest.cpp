/*
 * Checks the local calendar time against Julian dates in both directions, and its written form.
 * The time zone comes from the options of the runtime, so each test keeps a runtime alive while it
 * converts.
 */
#include "app/core/time/TimeStruct.h"

#include <gtest/gtest.h>

#include "astronomy/time/TimeUtils.h"
#include "engine/runtime/Runtime.h"
#include "foundation/device/LaterServices.h"

using namespace Corvane::Kelvara2;

TEST(TimeStruct, ComesBackFromEveryYearInEveryZone) {
    for (const char* zone : {"UTC", "America/New_York", "Asia/Kolkata"}) {
        Engine::Options options;
        options.timeZone = zone;
        const Engine::Runtime runtime(options);
        for (int year = -998; year <= 6000; ++year) {
            // Spreads the dates over the year: year 0 gives 998 % 12 = 2, so March, and 998 % 28 =
            // 18, so the 19th, at 14:38. Days up to 28 exist in each month, and hours from 12 to
            // 23 stay clear of clock changes at night.
            const TimeStruct time(year, 1 + (year + 998) % 12, 1 + (year + 998) % 28,
                                  12 + (year + 998) % 12, (year + 998) % 60);
            ASSERT_EQ(TimeStruct(time.JD()), time) << zone << " " << time.ToString();
        }
    }
}

TEST(TimeStruct, ReadsLocalTimes) {
    Engine::Options options;
    options.timeZone = "Europe/Vienna";
    const Engine::Runtime runtime(options);
    // Vienna is an hour ahead of universal time in winter, so noon reads 13:00, and two in summer,
    // so 18:00 reads 20:00.
    const std::pair<double, TimeStruct> cases[] = {
        {2451545.0, {2000, 1, 1, 13, 0}},    // J2000 is a noon
        {2460483.25, {2024, 6, 21, 20, 0}},  // summer time
    };
    for (const auto& [jd, expected] : cases) {
        EXPECT_EQ(TimeStruct(jd).ToString(), expected.ToString());
        // 1e-8 days are a little less than a millisecond.
        EXPECT_NEAR(expected.JD(), jd, 1e-8);
    }
    // While the month's drum turns on, the day's is still to follow.
    EXPECT_EQ(TimeStruct(2023, 2, 31, 9, 0).JD(), TimeStruct(2023, 2, 28, 9, 0).JD());
}

TEST(TimeStruct, IsWrittenInBothStyles) {
    const Engine::Runtime runtime{Engine::Options()};
    struct Case {
        TimeStruct time;
        const char *civil, *amPm;
    };
    // Years up to 100 carry an era, 101 does not. There is a year 0, so a year below 1 is written
    // as 1 - year: 0 is 1BC and -998 is 999BC. In the twelve-hour style both 0 and 12 are written
    // as 12.
    const Case cases[] = {
        {{2024, 4, 8, 0, 30}, "2024.04.08 00:30", "2024.04.08 12:30AM"},
        {{101, 12, 31, 12, 0}, "101.12.31 12:00", "101.12.31 12:00PM"},
        {{100, 1, 1, 13, 45}, "100AD 01.01 13:45", "100AD 01.01 01:45PM"},
        {{0, 1, 1, 23, 5}, "1BC 01.01 23:05", "1BC 01.01 11:05PM"},
        {{-998, 1, 1, 11, 59}, "999BC 01.01 11:59", "999BC 01.01 11:59AM"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.time.Format(false), c.civil);
        EXPECT_EQ(c.time.Format(true), c.amPm);
    }
    // The text replaces the whole suffix, its leading space included. It is set after the loop,
    // whose cases expect the default.
    Corvane::LaterServices::Current().Localize = [](auto&&...) { return " v. Chr."; };
    EXPECT_EQ(TimeStruct(-43, 3, 15, 12, 0).Format(false), "44 v. Chr. 03.15 12:00");
}
