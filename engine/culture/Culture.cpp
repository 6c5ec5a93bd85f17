/*
 * Formats numbers and dates, orders words and changes their case by the rules of a language,
 * mostly with ICU. A Culture holds just a name; the costly ICU objects behind it sit in a cache
 * per thread, which DataOf fills at the first use of a name. Numbers go through Decimal and need
 * only the culture's decimal mark, while dates go through a format that is built once per pattern
 * and kept. The current culture is shared by all threads behind a mutex and falls back on the
 * device's while none is set.
 */
#include "engine/culture/Culture.h"

#include <unicode/coll.h>
#include <unicode/dcfmtsym.h>
#include <unicode/gregocal.h>
#include <unicode/numberformatter.h>
#include <unicode/plurrule.h>
#include <unicode/smpdtfmt.h>

#include <cmath>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>

#include "engine/core/Errors.h"
#include "engine/culture/Decimal.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine {

namespace {

/// What is asked of a culture again and again. Each thread has its own: they aren't to be shared.
struct Data {
    icu::Locale locale;
    std::string decimalMark = ".";
    std::unique_ptr<icu::Collator> collator;
    // Keyed by the pattern as the caller wrote it. The transparent comparison finds a string_view
    // without making a string of it.
    std::map<std::string, std::unique_ptr<icu::SimpleDateFormat>, std::less<>> dateFormats;
};

void Check(UErrorCode error, std::string_view what) {
    // ICU's warnings, such as one for falling back on default data, aren't failures and pass.
    if (U_FAILURE(error))
        throw ArgumentError("Culture: " + std::string(what) + ": " + u_errorName(error));
}

std::string ToUtf8(const icu::UnicodeString& text) {
    std::string result;
    text.toUTF8String(result);
    return result;
}

/// Western digits and calendar everywhere: the dates of the program reach over thousands of years.
icu::Locale LocaleOf(const std::string& name) {
    icu::Locale locale = icu::Locale::createFromName(name.empty() ? "en" : name.c_str());
    // ICU calls do nothing once the code holds a failure, so several can share one variable and a
    // single check at the end.
    UErrorCode error = U_ZERO_ERROR;
    locale.setKeywordValue("calendar", "gregorian", error);
    locale.setKeywordValue("numbers", "latn", error);
    Check(error, name);
    return locale;
}

Data Load(const std::string& name) {
    Data data;
    data.locale = LocaleOf(name);
    UErrorCode error = U_ZERO_ERROR;
    // The invariant culture orders by the root rules, which belong to no language, though its
    // words are English.
    data.collator.reset(
        icu::Collator::createInstance(name.empty() ? icu::Locale::getRoot() : data.locale, error));
    const icu::DecimalFormatSymbols symbols(data.locale, error);
    Check(error, name);
    data.decimalMark =
        ToUtf8(symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
    return data;
}

Data& DataOf(const std::string& name) {
    // Map nodes stay where they are when others are added, so a returned reference holds for the
    // life of the thread. It mustn't be handed to another one. When Load throws, nothing is
    // stored, and the next call tries again.
    thread_local std::map<std::string, Data> cultures;
    auto found = cultures.find(name);
    if (found == cultures.end())
        found = cultures.emplace(name, Load(name)).first;
    return found->second;
}

/// The pattern of a standard form, in ICU's letters.
std::string StandardPattern(const icu::Locale& locale, bool isInvariant, char form) {
    // Fixed patterns, so that the invariant texts don't depend on the locale data of the device.
    if (isInvariant)
        return form == 'd' ? "MM/dd/yyyy" : form == 't' ? "HH:mm" : "EEEE, dd MMMM yyyy";
    std::unique_ptr<icu::DateFormat> format(
        form == 't' ? icu::DateFormat::createTimeInstance(icu::DateFormat::kShort, locale)
                    : icu::DateFormat::createDateInstance(
                          form == 'd' ? icu::DateFormat::kShort : icu::DateFormat::kFull, locale));
    const auto* simple = dynamic_cast<icu::SimpleDateFormat*>(format.get());
    if (!simple)
        throw ArgumentError(std::string("Culture: no dates for ") + locale.getName());
    icu::UnicodeString pattern;
    simple->toPattern(pattern);
    // Newer data put a narrow blank before AM and PM, which many fonts lack.
    pattern.findAndReplace(icu::UnicodeString(u'\u202F'), icu::UnicodeString(u' '));
    // Makes "dd.MM.yy" into "dd.MM.yyyy". The test keeps a year that already has four letters from
    // being doubled to eight.
    if (pattern.indexOf(u"yyyy") < 0)
        pattern.findAndReplace(u"yy", u"yyyy");  // The program shows every century.
    return ToUtf8(pattern);
}

/// Our letters in ICU's: "tt" is "a", weekdays are E. A month without a day stands alone, which
/// is another word in many languages.
std::string Translate(std::string_view pattern) {
    // Decides the form of month names for the whole pattern: "d MMMM" keeps its M, while "MMMM
    // yyyy" becomes "LLLL yyyy".
    const bool hasDay = pattern.find('d') != pattern.npos;
    std::string result;
    bool isQuoted = false;
    for (size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        // Works on runs of one letter, since the length decides the meaning: "dd" is a figure,
        // "ddd" a name. The search finds nothing at the last run, so the end is cut to the size.
        const size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
        const size_t count = end - i;
        i = end;
        // An even run of quotation marks is made of escaped ones and leaves the state as it was;
        // an odd run opens or closes a quotation. The marks themselves are copied, as ICU reads
        // them the same way.
        if (letter == '\'' && count % 2 == 1)
            isQuoted = !isQuoted;
        if (isQuoted)
            result.append(count, letter);
        else if (letter == 't')
            result += 'a';
        else if (letter == 'd' && count >= 3)
            result.append(count, 'E');
        else if (letter == 'M' && count >= 3 && !hasDay)
            result.append(count, 'L');
        else
            result.append(count, letter);
    }
    return result;
}

std::unique_ptr<icu::SimpleDateFormat> MakeDateFormat(const Data& data, bool isInvariant,
                                                      std::string_view pattern) {
    // A single letter is a standard form: "d" is the short date and not the day's figure.
    const bool isStandard = pattern == "d" || pattern == "t" || pattern == "D";
    const std::string translated =
        isStandard ? StandardPattern(data.locale, isInvariant, pattern[0]) : Translate(pattern);
    UErrorCode error = U_ZERO_ERROR;
    // A calendar on GMT adds no offset, so the hour is written as the DateTime has it.
    auto calendar =
        std::make_unique<icu::GregorianCalendar>(*icu::TimeZone::getGMT(), data.locale, error);
    calendar->setGregorianChange(-1e17, error);  // Before every date that can be written.
    auto format = std::make_unique<icu::SimpleDateFormat>(icu::UnicodeString::fromUTF8(translated),
                                                          data.locale, error);
    Check(error, pattern);
    // The format takes ownership of the calendar, hence the release. It replaces the default one,
    // which would use the device's zone.
    format->adoptCalendar(calendar.release());
    return format;
}

// Least digits before the mark, least behind it and most behind it: "00.0##" gives 2, 1 and 3.
struct NumberPattern {
    size_t integers = 0;
    size_t decimals = 0;
    int mostDecimals = 0;
};

NumberPattern ReadNumberPattern(std::string_view pattern) {
    // "F2" is short for "0.00" and gives 1, 2 and 2.
    if (pattern.size() == 2 && pattern[0] == 'F' && pattern[1] >= '0' && pattern[1] <= '9') {
        const int decimals = pattern[1] - '0';
        return {1, static_cast<size_t>(decimals), decimals};
    }
    NumberPattern result;
    bool isBehindMark = false;
    for (const char letter : pattern) {
        // Only the first point is the mark; a second one falls through to the error below. A "#"
        // before the mark is accepted but asks for no digit.
        if (letter == '.' && !isBehindMark)
            isBehindMark = true;
        else if (letter != '0' && letter != '#')
            throw FormatError("Culture: no number pattern: " + std::string(pattern));
        else if (!isBehindMark)
            result.integers += letter == '0';
        else if (++result.mostDecimals; letter == '0')
            result.decimals = result.mostDecimals;
    }
    return result;
}

template <class T>
std::string Format(T value, std::string_view pattern, const std::string& mark) {
    if constexpr (std::is_floating_point_v<T>) {
        // Values without digits have one spelling in every culture, whatever the pattern; a bad
        // pattern isn't noticed for them.
        if (std::isnan(value))
            return "NaN";
        if (std::isinf(value))
            return value < 0 ? "-Infinity" : "Infinity";
    }
    Decimal decimal(value);
    // Without a pattern, integers are written in full with at least one digit, and floating values
    // in their general form.
    if (pattern.empty())
        return std::is_integral_v<T> ? decimal.Plain(1, 0, mark) : decimal.General(mark);
    const NumberPattern parts = ReadNumberPattern(pattern);
    // Rounding to the most decimals comes first, then the text is filled up to the least: 1.5 with
    // "00.00" becomes "01.50".
    decimal.RoundTo(parts.mostDecimals);
    return decimal.Plain(parts.integers, parts.decimals, mark);
}

bool IsKnownLanguage(const std::string& language) {
    // Collected once, at the first call. Many locales share a language, as de_DE and de_AT do, and
    // the set keeps one of each.
    static const std::set<std::string> languages = [] {
        std::set<std::string> result;
        int32_t count = 0;
        const icu::Locale* locales = icu::Locale::getAvailableLocales(count);
        for (int32_t i = 0; i < count; ++i)
            result.insert(locales[i].getLanguage());
        return result;
    }();
    return languages.contains(language);
}

struct CurrentCulture {
    std::mutex mutex;
    std::optional<Culture> culture;
};

// The first call also registers the reset, once, after which Current answers with the device's
// culture again. The callback takes the lock itself, so it mustn't run while this thread holds it.
CurrentCulture& Shared() {
    static CurrentCulture current;
    static const bool reset = (Application::OnReset([] {
                                   const std::scoped_lock lock(current.mutex);
                                   current.culture.reset();
                               }),
                               true);
    (void)reset;
    return current;
}

}  // namespace

Culture Culture::Invariant() {
    return Culture("");
}

Culture Culture::Device() {
    const DeviceProfile& profile = DeviceProfile::Current();
    // A device may report a language ICU has no data for; it gets American English here, where
    // Named alone would throw.
    if (!IsKnownLanguage(profile.language))
        return Named("en-US");
    return Named(profile.country.empty() ? profile.language
                                         : profile.language + "-" + profile.country);
}

Culture Culture::Named(std::string_view name) {
    const icu::Locale locale = icu::Locale::createFromName(std::string(name).c_str());
    if (!IsKnownLanguage(locale.getLanguage()))
        throw ArgumentError("Culture: unknown language: " + std::string(name));
    // Put together anew from the parts, so "de_DE" and "de-DE" end up with one name. Equality and
    // the cache both go by that name. A script stands before the country, as in "zh-Hant-TW";
    // other parts of the locale are dropped.
    std::string result = locale.getLanguage();
    for (const char* part : {locale.getScript(), locale.getCountry()}) {
        if (*part)
            result += std::string("-") + part;
    }
    return Culture(result);
}

// Returns a copy made under the lock, so a SetCurrent on another thread can't change it in the
// caller's hands. The lock is gone before Device is asked.
Culture Culture::Current() {
    {
        const std::scoped_lock lock(Shared().mutex);
        if (Shared().culture)
            return *Shared().culture;
    }
    return Device();
}

void Culture::SetCurrent(Culture culture) {
    const std::scoped_lock lock(Shared().mutex);
    Shared().culture = std::move(culture);
}

std::string Culture::FormatNumber(double value, std::string_view pattern) const {
    return Format(value, pattern, DataOf(name_).decimalMark);
}

std::string Culture::FormatNumber(float value, std::string_view pattern) const {
    return Format(value, pattern, DataOf(name_).decimalMark);
}

std::string Culture::FormatNumber(int64_t value, std::string_view pattern) const {
    return Format(value, pattern, DataOf(name_).decimalMark);
}

std::string Culture::FormatGrouped(double value) const {
    using namespace icu::number;
    UErrorCode error = U_ZERO_ERROR;
    // ICU does the rounding and the marks here, not Decimal: 1234.5678 is "1,234.568" in English,
    // and zeros at the end are left out.
    const FormattedNumber number = NumberFormatter::withLocale(DataOf(name_).locale)
                                       .precision(Precision::maxFraction(3))
                                       .formatDouble(value, error);
    const icu::UnicodeString text = number.toString(error);
    Check(error, name_);
    return ToUtf8(text);
}

std::string Culture::CountingForm(double value) const {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::PluralRules> rules(
        icu::PluralRules::forLocale(DataOf(name_).locale, error));
    // Every language has the form "other", so a failure to load the rules yields a usable answer
    // instead of an exception.
    return U_SUCCESS(error) ? ToUtf8(rules->select(value)) : "other";
}

// A pattern is translated once per thread and culture, then found again. If it is invalid, the
// exception comes before anything is stored.
std::string Culture::FormatDate(const DateTime& time, std::string_view pattern) const {
    Data& data = DataOf(name_);
    auto found = data.dateFormats.find(pattern);
    if (found == data.dateFormats.end())
        found =
            data.dateFormats.emplace(pattern, MakeDateFormat(data, name_.empty(), pattern)).first;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    icu::UnicodeString text;
    // ICU counts time in milliseconds since 1970 as a double; earlier dates are negative.
    found->second->format(Milliseconds(time - DateTime(1970, 1, 1)).count(), text);
    return ToUtf8(text);
}

bool Culture::Has24HourClock() const {
    // Asks the short time format itself: three in the afternoon contains "15" where people count
    // to 24, and otherwise reads like "3:00 PM".
    const std::string afternoon = FormatDate(DateTime(2000, 1, 1, 15, 0, 0), "t");
    return afternoon.find("15") != afternoon.npos;
}

int Culture::Compare(std::string_view a, std::string_view b) const {
    UErrorCode error = U_ZERO_ERROR;
    // Compares the UTF-8 directly, without converting both texts to UTF-16 first.
    const int result = DataOf(name_).collator->compareUTF8(
        icu::StringPiece(a.data(), static_cast<int32_t>(a.size())),
        icu::StringPiece(b.data(), static_cast<int32_t>(b.size())), error);
    Check(error, name_);
    return result;
}

std::string Culture::ToUpper(std::string_view text) const {
    // The locale matters: Turkish makes "İ" of "i". The result may be longer than the text, as "ß"
    // becomes "SS".
    return ToUtf8(icu::UnicodeString::fromUTF8(text).toUpper(DataOf(name_).locale));
}

std::string Culture::ToLower(std::string_view text) const {
    return ToUtf8(icu::UnicodeString::fromUTF8(text).toLower(DataOf(name_).locale));
}

}  // namespace Engine
