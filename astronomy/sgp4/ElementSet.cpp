/*
 * Cuts the two lines of an element set into fixed columns and turns them into numbers. Both lines
 * are checked for length and line digit before a field is read, so the later cuts stay inside the
 * text. A field that can't be read throws with its satellite, line and column, and as the set is
 * built in a local, the caller never gets half of one.
 */
#include "astronomy/sgp4/ElementSet.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace Corvane::Astronomy {

namespace {

constexpr double FirstDayOf1950 = 2433282.5;  // Julian date of 1 January 1950, 0h
constexpr int FirstYearOfLastCentury = 57;    // Two-digit years from here on are 19xx.

/// One line of the set. Columns count from 1, as in every description of the format.
class Columns {
public:
    // Keeps views of the name and the text, so it must not outlive them. `length` has to reach the
    // last column read from the line, since neither `substr` nor `line1[7]` is checked again.
    Columns(std::string_view satellite, int line, std::string_view text, size_t length)
        : satellite_(satellite), line_(line), text_(text) {
        if (text.size() < length)
            Fail(1, fmt::format("expected at least {} characters, got {}", length, text.size()));
        if (text[0] != '0' + line)
            Fail(1, fmt::format("expected the digit {}, got \"{}\"", line, text[0]));
    }

    std::string_view Text(size_t from, size_t to) const {
        std::string_view text = text_.substr(from - 1, to - from + 1);
        while (!text.empty() && text.front() == ' ')
            text.remove_prefix(1);
        while (!text.empty() && text.back() == ' ')
            text.remove_suffix(1);
        return text;
    }

    // Leading blanks go and later ones turn to zeros: "  1 3.5" reads as 103.5. A field of nothing
    // but blanks is left without digits and fails. `lead` supplies a decimal point that the format
    // leaves out.
    double Number(size_t from, size_t to, std::string_view lead = "") const {
        std::string digits(text_.substr(from - 1, to - from + 1));
        for (size_t i = digits.find_first_not_of(' '); i < digits.size(); ++i)
            if (digits[i] == ' ')  // Some lists leave zeros out.
                digits[i] = '0';
        digits.erase(0, digits.find_first_not_of(' '));
        return Parse(std::string(lead) + digits, from);
    }

    /// "-11606-4" is -0.11606e-4.
    double ShortExponent(size_t from, size_t to) const {
        std::string_view text = Text(from, to);
        if (text.empty())
            return 0;
        const bool negative = text.front() == '-';
        if (text.front() == '-' || text.front() == '+')
            text.remove_prefix(1);
        // The number's own sign is off by now, so the last sign is the exponent's: "11606-4"
        // splits into ".11606" and "-4". A plus is skipped because from_chars takes a minus but no
        // plus.
        const size_t sign = text.find_last_of("+-");
        if (sign == std::string_view::npos)
            Fail(from, fmt::format("expected an exponent, got \"{}\"", text));
        const double digits = Parse("." + std::string(text.substr(0, sign)), from);
        const std::string_view exponent = text.substr(text[sign] == '+' ? sign + 1 : sign);
        return (negative ? -digits : digits) * std::pow(10, Parse(std::string(exponent), from));
    }

    [[noreturn]] void Fail(size_t column, const std::string& reason) const {
        throw ElementSetError(
            fmt::format("{}: line {}, column {}: {}", satellite_, line_, column, reason));
    }

private:
    double Parse(const std::string& digits, size_t column) const {
        double value = 0;
        const char* end = digits.data() + digits.size();
        const auto [stop, error] = std::from_chars(digits.data(), end, value);
        // from_chars stops at the first character that doesn't fit; without the look at `stop`,
        // "12A" would pass as 12.
        if (error != std::errc() || stop != end)
            Fail(column, fmt::format("expected a number, got \"{}\"", digits));
        return value;
    }

    std::string_view satellite_;
    int line_;
    std::string_view text_;
};

double EpochFrom(int twoDigitYear, double dayOfYear) {
    const int year = twoDigitYear + (twoDigitYear < FirstYearOfLastCentury ? 2000 : 1900);
    const int leapDays = (year - 1949) / 4;  // Right from 1950 to 2099.
    // Day 1.0 is 1 January, 0h, hence the minus one. Year 80, day 32.5: 30 · 365 days, 31 / 4 = 7
    // leap days and 31.5 days give 2444271.0, noon on 1 February 1980.
    return FirstDayOf1950 + (year - 1950) * 365.0 + leapDays + dayOfYear - 1;
}

}  // namespace

ElementSet ElementSet::Parse(std::string_view name, std::string_view line1,
                             std::string_view line2) {
    const Columns first(name, 1, line1, 61);
    const Columns second(name, 2, line2, 63);
    ElementSet set;
    set.name = name;
    set.catalogNumber = static_cast<int>(first.Number(3, 7));
    set.classification = line1[7];
    set.designator = first.Text(10, 17);
    set.epochJD = EpochFrom(static_cast<int>(first.Number(19, 20)), first.Number(21, 32));
    set.bstar = first.ShortExponent(54, 61);

    // Catches lines of two different satellites that were put together.
    if (second.Number(3, 7) != set.catalogNumber)
        second.Fail(3, fmt::format("expected the number {} of line 1, got {}", set.catalogNumber,
                                   second.Text(3, 7)));
    set.inclination = second.Number(9, 16);
    set.node = second.Number(18, 25);
    set.eccentricity = second.Number(27, 33, ".");
    set.perigee = second.Number(35, 42);
    set.meanAnomaly = second.Number(44, 51);
    set.meanMotion = second.Number(53, 63);
    return set;
}

}  // namespace Corvane::Astronomy
