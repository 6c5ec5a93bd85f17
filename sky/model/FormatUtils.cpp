/*
 * Turns numbers and dates into text for the reader. Most functions choose a unit and a pattern and
 * pass them to WithUnit, which joins the number in the reader's culture with the localized word.
 * Angles and hours are first split into whole parts. The functions that format a local time use
 * the current culture instead of the reader's.
 */
#include "sky/model/FormatUtils.h"

#include <fmt/format.h>

#include <cmath>

#include "astronomy/time/AstroDate.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/culture/Culture.h"
#include "foundation/device/LaterServices.h"
#include "sky/model/VisualState.h"

namespace Corvane::Sky::FormatUtils {

namespace {

std::string Word(const char* key) {
    return LaterServices::Current().Localize(key, "");
}

/// That of the person who reads, in whose language the units are, too. Files have another one.
Engine::Culture Reader() {
    // Without an active language the culture of the system's current setting steps in.
    const std::string language = LaterServices::Current().ActiveLanguage();
    return language.empty() ? Engine::Culture::Current() : Engine::Culture::Named(language);
}

std::string Number(double value, std::string_view pattern) {
    return Reader().FormatNumber(value, pattern);
}

std::string WithUnit(double value, std::string_view pattern, const char* unit) {
    return Number(value, pattern) + " " + Word(unit);
}

}  // namespace

// Whole minutes and seconds are cut off, not rounded: 59.99 never shows as 60.

std::string HourToString(double hours) {
    // 5.53125 hours leave 31.875 minutes, and 0.875 of a minute is 52.5 seconds, so it shows 5, 31
    // and 52.
    const double h = std::trunc(hours);
    const double minutes = std::abs(hours - h) * 60;
    const double m = std::trunc(minutes);
    const double s = std::trunc((minutes - m) * 60);
    return fmt::format("{}{} {:02}{} {:02}{}", static_cast<int>(h), Word("shour"),
                       static_cast<int>(m), Word("sminute"), static_cast<int>(s), Word("ssecond"));
}

std::string DegreeToString(double degrees, bool withPlus) {
    // The sign is kept apart from the figures, or −0.5° would lose it: its whole degrees are 0.
    const char* sign = degrees < 0 ? "-" : withPlus ? "+" : "";
    // Rounded before it is taken apart, or 41° would come out as 40° 59' 60.00".
    const auto hundredths = std::llround(std::abs(degrees) * 360000);
    // A degree has 360000 hundredths of an arcsecond and a minute 6000. 12.5° is 4500000 of them:
    // 12 degrees, 750 % 60 = 30 minutes and 0.00 seconds.
    return fmt::format("{}{}° {:02}' {}\"", sign, hundredths / 360000, hundredths / 6000 % 60,
                       Number(static_cast<double>(hundredths % 6000) / 100, "0.00"));
}

std::string FormatLonLat(double value, const std::string& positive, const std::string& negative,
                         int precision) {
    const bool isBeyond = std::abs(value) > 180;
    // Longitudes that run on to 360 are counted back from the other side: 270 becomes 90 with the
    // negative suffix.
    const double a = isBeyond ? 360 - std::abs(value) : std::abs(value);
    const std::string& suffix = value < 0 || isBeyond ? negative : positive;
    const int d = static_cast<int>(a);
    const double minutes = (a - d) * 60;
    const int m = static_cast<int>(minutes);
    if (precision == 1)
        return fmt::format("{}°{}", d, suffix);
    if (precision == 2)
        return fmt::format("{}° {:02}'{}", d, m, suffix);
    // Precision 3, and whatever else isn't 1 or 2, goes down to seconds.
    return fmt::format("{}° {:02}' {:02}\"{}", d, m, static_cast<int>((minutes - m) * 60), suffix);
}

std::string FormatKM(double km) {
    constexpr double Mile = 1.609344;
    const auto& miles = VisualState::Current().ShowMiles;
    // ShowMiles may be unset; it is tested before the call, and kilometres are the default.
    return miles && miles() ? WithUnit(km / Mile, "0.##", "mile") : WithUnit(km, "0.##", "kmeter");
}

std::string FormatDistanceAU(double au) {
    return WithUnit(au, "0.##", "AstronomicalUnitShort");
}

std::string FormatDistanceLY(double lightYears) {
    // Infinity and NaN both mean an unknown distance, and IsUnknown recognizes the dash.
    return std::isfinite(lightYears) ? WithUnit(lightYears, "0.###", "lightyear") : "-";
}

std::string FormatDistancePC(double parsecs) {
    // The unit changes at 1000 and at a million parsecs, so 778000 is shown as 778 of the middle
    // unit.
    if (parsecs < 1000)
        return WithUnit(parsecs, "0.##", "sparsec");
    if (parsecs < 1e6)
        return WithUnit(parsecs / 1000, "0.##", "skparsec");
    return WithUnit(parsecs / 1e6, "0.##", "smparsec");
}

std::string FormatSpeed(float kmPerSecond) {
    return Reader().FormatNumber(kmPerSecond) + " " + Word("kmeter") + "/" + Word("ssecond");
}

std::string FormatValue(double value) {
    return Number(value, "0.##");
}

std::string FormatYears(double years) {
    // The word has to agree with the figure as shown, so the value is rounded to the same two
    // decimals first: 1.001 is shown as 1 and takes the form for one. Forms other than "one" and
    // "many" share the last word.
    const std::string form = Reader().CountingForm(std::round(years * 100) / 100);
    return WithUnit(years, "0.##",
                    form == "one"    ? "julianyear"
                    : form == "many" ? "manyjulianyears"
                                     : "julianyears");
}

std::string FormatOrbitPeriod(double days) {
    constexpr double Year = 365.25;
    // Exactly 365.25 days already count as one year.
    return days < Year ? WithUnit(days, "0.##", "days") : FormatYears(days / Year);
}

std::string FormatPeriod(double days) {
    // There is no step for days: 10 days are shown as 240 hours. Below an hour it goes on in
    // minutes, so 0.02 days become 28.8.
    if (days > 365)
        return FormatYears(days / 365.25);
    if (days * 24 > 1)
        return WithUnit(days * 24, "0.##", "shour");
    return WithUnit(days * 1440, "0.###", "sminute");
}

bool IsUnknown(std::string_view value) {
    // Text with any other character is a known figure, so "-5" counts as known.
    return value.find_first_not_of('-') == value.npos;
}

std::string FormatDay(int day) {
    // Day 0 is 1 January. The current year matters after February: day 59 is 1 March in a common
    // year but 29 February in a leap year.
    const int year = Astronomy::AstroDate(TimeUtils::GetNowJD(), 0).year;
    const double newYear = static_cast<double>(Astronomy::AstroDate(year, 1, 1));
    const Engine::DateTime date = TimeUtils::JDToUTC(newYear + day);
    return Reader().FormatDate(date, "d MMMM");
}

std::string FormatTime(double JD, bool shortTime) {
    // Tested before the conversion, which would make a real date of 0.
    if (JD == 0)
        return "-";
    return Engine::Culture::Current().FormatDate(TimeUtils::LocalDate(JD), shortTime ? "t" : "D");
}

std::string FormatDateAndTime(double JD) {
    try {
        return Engine::Culture::Current().FormatDate(TimeUtils::LocalDate(JD),
                                                     "yyyy-MMM-dd hh:mm:ss");
    } catch (const std::exception&) {
        // A date that can't be converted or formatted yields this text, so callers needn't catch
        // anything.
        return "errorJD";
    }
}

}  // namespace Corvane::Sky::FormatUtils
