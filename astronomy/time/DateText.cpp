/*
 * Turns typed dates into Julian dates and back into text. Reading first tries the whole text as
 * one number and only then as a calendar date in UTC; whichever succeeds must still pass the same
 * range check.
 */
#include "astronomy/time/DateText.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "astronomy/time/AstroDate.h"
#include "engine/core/Errors.h"

namespace Corvane::Astronomy {

namespace {

std::optional<double> ParseJulianDate(const std::string& text) {
    double jd;
    // The number must use up the text: "2024-04-08" stops after 2024 and goes on to the calendar
    // reader, while a bare "2024" counts as a Julian date and fails the range check.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), jd);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return jd;
}

/// None when the text isn't a date at all.
std::optional<double> ParseCalendarDate(std::string_view text) {
    if (text.ends_with('Z'))
        text.remove_suffix(1);
    // Year, month, day, hour, minute, second, and what may stand behind each.
    double numbers[6] = {};
    // The loop's ++at steps over the separator. The empty last entry matches nothing, so text
    // after the seconds is refused.
    constexpr std::string_view Separators[] = {"-", "-", "T ", ":", ":", ""};
    size_t count = 0;
    for (const char* at = text.data(); count < 6; ++at) {
        const auto [end, error] = std::from_chars(at, text.data() + text.size(), numbers[count],
                                                  std::chars_format::fixed);
        // Negated so that NaN fails too; the limit keeps the later casts to int in range.
        if (error != std::errc() || !(std::abs(numbers[count]) < 1e5))
            return std::nullopt;
        at = end;
        ++count;
        if (at == text.data() + text.size())
            break;
        if (Separators[count - 1].find(*at) == std::string_view::npos)
            return std::nullopt;
    }
    // Only the seconds may have a fraction. An hour without minutes (count 4) is refused below.
    const bool whole =
        std::all_of(numbers, numbers + 5, [](double n) { return n == std::trunc(n); });
    if (count < 3 || count == 4 || !whole)
        return std::nullopt;

    const auto number = [&](int i) { return static_cast<int>(numbers[i]); };
    const AstroDate date(number(0), number(1), number(2), number(3), number(4), numbers[5]);
    // A day that the calendar lacks comes back as another one.
    const AstroDate noon(date.year, date.month, date.day, 12, 0, 0);
    // The trip there and back uses noon, so it tests the day alone; the time fields need their own
    // limits.
    const AstroDate back(static_cast<double>(noon), 0);
    if (back.month != date.month || back.day != date.day || date.hour < 0 || date.hour > 23 ||
        date.minute < 0 || date.minute > 59 || date.seconds < 0 || date.seconds >= 60)
        throw Engine::FormatError("no such day or time: " + std::string(text));
    return static_cast<double>(date);
}

}  // namespace

double ParseDate(const std::string& text) {
    std::optional<double> jd = ParseJulianDate(text);
    if (!jd)
        jd = ParseCalendarDate(text);
    if (!jd)
        throw Engine::FormatError("unreadable date: " + text +
                                  " (expected a Julian date, or UTC like 2024-04-08T18:20)");
    // Written this way round, it refuses NaN as well.
    if (!(*jd >= FirstDate && *jd <= LastDate))
        throw Engine::FormatError(
            fmt::format("date out of range: {} (expected JD {} to {}, the years -998 "
                        "to 6000)",
                        text, FirstDate, LastDate));
    return *jd;
}

std::string DateText(double jd) {
    // Half a minute is added before the split, so cutting off the seconds rounds: 23:59:40 prints
    // as 00:00 of the next day.
    const AstroDate date(jd + 0.5 / 1440, 0);
    return fmt::format("{}-{:02}-{:02}T{:02}:{:02}", date.year, date.month, date.day, date.hour,
                       date.minute);
}

}  // namespace Corvane::Astronomy
