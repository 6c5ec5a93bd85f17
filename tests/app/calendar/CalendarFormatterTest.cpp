/*
 * Checks how the formatter writes an event's date for a user far east of Greenwich. In Auckland
 * noon UTC already belongs to the next day, so a date converted by mistake would show. The event's
 * type decides whether the date is converted.
 */
#include "app/calendar/CalendarFormatter.h"

#include <gtest/gtest.h>

#include "app/calendar/CalendarEvent.h"
#include "engine/core/Json.h"
#include "engine/runtime/Runtime.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {
namespace {

// Auckland is 13 hours ahead of UTC in February. Noon therefore becomes 1:00 AM on the 20th for
// the full moon, and 18:00 UTC, a quarter of a day later, becomes 7:00 AM. The birthday and the
// last contact keep the 19th and show no hour.
TEST(CalendarFormatter, WhatIsKnownByItsDayHasNoHourAndTheSameDateEverywhere) {
    constexpr const char* Birthday = "A9B3084B-40D8-6B57-BD6F-976D431E26CC";
    constexpr const char* Discovery = "7BC96B9F-7A7B-39CA-965A-2223DDAFE81D";
    constexpr const char* LastContact = "57CB9FF3-2584-32D4-BF9C-192D8582C3B6";
    constexpr const char* FullMoon = "0E0630E6-BCA3-ED56-BE88-517FC647A4A4";
    constexpr double Noon = 2461091;  // 19 February 2026, UTC
    const struct {
        const char* type;
        double start;
        const char* date;
    } cases[] = {{Birthday, Noon, "Feb 19, 2026"},
                 {LastContact, Noon, "Feb 19, 2026"},
                 {Discovery, Noon + 0.25, "Feb 20, 2026 7:00 AM"},
                 {FullMoon, Noon, "Feb 20, 2026 1:00 AM"}};
    Engine::Options options;
    options.timeZone = "Pacific/Auckland";
    options.locale = "en_US";
    Engine::Runtime runtime(options);
    Localization::Install();
    CalendarFormatter formatter;
    for (const auto& [type, start, date] : cases) {
        const CalendarEvent event({{"_id", "e"}, {"data", {{"type", type}, {"startDate", start}}}});
        EXPECT_EQ(formatter.FormatDate(event), date);
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
