/*
 * Turns text with one fixed-width line per ellipse into EllipticalOrbit values, kept in the order
 * of the text. ReadEllipseTable cuts the lines and passes them, with "name:number" as their place,
 * to ReadEllipse, which picks its columns by position through ReadNumber. A short line, an
 * unreadable number or a text without an ellipse ends the reading with a FormatError, so the
 * caller gets no partial list.
 */
#include "astronomy/motion/EllipseTable.h"

#include <fmt/format.h>

#include <charconv>

#include "astronomy/frames/AstroConstants.h"
#include "engine/core/Errors.h"

namespace Corvane::Astronomy {

using Planets::Theories::EllipticalOrbit;

namespace {

struct Column {
    // `from` counts from zero, while the message about a bad number counts from 1: 51 is reported
    // as column 52.
    size_t from, width;
    const char* name;
};

// Value columns are 22 characters wide and begin every 24 characters from column 51 on.
constexpr Column Epoch{0, 17, "epoch"};
constexpr Column Eccentricity{51, 22, "eccentricity"};
constexpr Column Inclination{99, 22, "inclination"};
constexpr Column Node{123, 22, "ascending node"};
constexpr Column Periapsis{147, 22, "argument of periapsis"};
constexpr Column MeanAnomaly{219, 22, "mean anomaly"};
constexpr Column SemiMajorAxis{267, 22, "semi-major axis"};
constexpr Column Period{315, 22, "period"};

double ReadNumber(std::string_view line, const Column& column, std::string_view place) {
    // Also when the last number is only cut short: its rest would still read as a number.
    if (line.size() < column.from + column.width)
        throw Engine::FormatError(fmt::format("{}: {}: expected {} characters, got {}", place,
                                              column.name, column.from + column.width,
                                              line.size()));
    std::string_view text = line.substr(column.from, column.width);
    // from_chars takes neither leading blanks nor a plus sign.
    while (text.starts_with(' ') || text.starts_with('+'))
        text.remove_prefix(1);
    while (text.ends_with(' '))
        text.remove_suffix(1);
    double value = 0;
    const auto [stop, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Comparing `stop` rejects a number with other characters behind it. A blank column fails as
    // well, because from_chars finds nothing to convert.
    if (error != std::errc() || stop != text.data() + text.size())
        throw Engine::FormatError(fmt::format("{}: {}: expected a number in column {}, got \"{}\"",
                                              place, column.name, column.from + 1, text));
    return value;
}

EllipticalOrbit ReadEllipse(std::string_view line, std::string_view place) {
    const auto number = [&](const Column& column) { return ReadNumber(line, column, place); };
    const double e = number(Eccentricity);
    // The pericentre distance in km: e = 0.5 and an axis of 2 au give 1 au.
    return {(1 - e) * number(SemiMajorAxis) * AstroConstants::KmPerAu,
            e,
            number(Inclination),
            number(Node),
            number(Periapsis),
            number(MeanAnomaly),
            number(Period),
            number(Epoch)};
}

}  // namespace

std::vector<EllipticalOrbit> ReadEllipseTable(std::string_view text, std::string_view name) {
    std::vector<EllipticalOrbit> ellipses;
    for (int number = 1; !text.empty(); ++number) {
        const size_t end = text.find_first_of("\r\n");
        const std::string_view line = text.substr(0, end);
        if (!line.empty())
            ellipses.push_back(ReadEllipse(line, fmt::format("{}:{}", name, number)));
        // A CR LF pair is cut as one break; cut singly it would add an empty line and shift the
        // line numbers in messages, since empty lines are skipped but counted.
        text.remove_prefix(end == std::string_view::npos
                               ? text.size()
                               : end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
    }
    if (ellipses.empty())
        throw Engine::FormatError(fmt::format("{}: no ellipse", name));
    return ellipses;
}

}  // namespace Corvane::Astronomy
