#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/culture/DateTime.h"

namespace Engine {

/// How people of a language and country write numbers and dates and order words. A value, for any
/// thread. Texts for people go through it; files and servers get the invariant one.
class Culture {
public:
    /// English words, a point as decimal mark, the same everywhere.
    static Culture Invariant();
    /// Language and country of the device.
    static Culture Device();
    /// "de", "de-DE", "de_DE". Throws an ArgumentError when the language is unknown.
    static Culture Named(std::string_view name);

    /// What all code uses that isn't told a culture: the device's, until it is set.
    static Culture Current();
    static void SetCurrent(Culture culture);

    /// "de-DE"; empty for the invariant one.
    const std::string& Name() const { return name_; }

    /// Patterns: "F0" to "F9" and "0", "00", "0.0", "0.##" and so on: "0" is a digit that is always
    /// written, "#" one that is left out where it is a zero at the end. Halves are rounded away
    /// from zero on the shortest decimal text: 0.25 with "0.0" is 0.3. Without a pattern the text
    /// is the shortest that reads back to the same float or double.
    std::string FormatNumber(double value, std::string_view pattern = "") const;
    std::string FormatNumber(float value, std::string_view pattern = "") const;
    std::string FormatNumber(int64_t value, std::string_view pattern = "") const;
    std::string FormatNumber(std::integral auto value, std::string_view pattern = "") const {
        return FormatNumber(static_cast<int64_t>(value), pattern);
    }

    /// With marks between thousands, as sentences have it: "384,400". At most three decimals.
    std::string FormatGrouped(double value) const;

    /// Which form of a word stands behind a number: "one", "few", "many" or "other". Russian has "1
    /// год", "2 года", "5 лет" and, where there is a fraction, "1,5 года".
    std::string CountingForm(double value) const;

    /// "d", "t" and "D" are this culture's short date, short time and long date. Otherwise d, M, y,
    /// H, h, m, s stand for figures, MMM, MMMM, ddd, dddd for names and "tt" for AM or PM; the
    /// rest, and what stands in quotation marks, is written as it is.
    std::string FormatDate(const DateTime& time, std::string_view pattern) const;

    /// Whether people write 15:06 and not 3:06 PM.
    bool Has24HourClock() const;

    /// Below, at or above 0, as a dictionary orders the words.
    int Compare(std::string_view a, std::string_view b) const;
    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;

    bool operator==(const Culture&) const = default;

private:
    explicit Culture(std::string name) : name_(std::move(name)) {}

    std::string name_;
};

}  // namespace Engine
