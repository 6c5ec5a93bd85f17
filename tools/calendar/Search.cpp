#include "tools/calendar/Search.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace Corvane::Calendar {

double Root(const Quantity& quantity, double from, double to) {
    constexpr double Precision = 1e-6;  // days
    double atFrom = quantity(from), atTo = quantity(to);
    if (!(atFrom * atTo <= 0))
        throw std::invalid_argument(
            fmt::format("no root between {:.5f} and {:.5f}: {} and {}", from, to, atFrom, atTo));
    // The secant, with the Illinois rule: an end that stays counts half the next time.
    for (int side = 0; std::abs(to - from) > Precision && atFrom != atTo;) {
        const double jd = (from * atTo - to * atFrom) / (atTo - atFrom);
        const double value = quantity(jd);
        if (value == 0 || std::min(std::abs(jd - from), std::abs(jd - to)) < Precision / 10)
            return jd;
        if (value * atTo > 0) {
            to = jd;
            atTo = value;
            atFrom /= side == 1 ? 2 : 1;
            side = 1;
        } else {
            from = jd;
            atFrom = value;
            atTo /= side == 2 ? 2 : 1;
            side = 2;
        }
    }
    return (from + to) / 2;
}

double Lowest(const Quantity& quantity, double from, double to) {
    constexpr double Step = 0.01;  // days
    const auto slope = [&](double jd) { return quantity(jd + Step) - quantity(jd - Step); };
    // Slow planets hardly move for days: the lowest point may lie a little outside.
    const double width = to - from;
    for (int i = 0; i < 4 && slope(from) > 0; ++i)
        from -= width / 2;
    for (int i = 0; i < 4 && slope(to) < 0; ++i)
        to += width / 2;
    return Root(slope, from, to);
}

}  // namespace Corvane::Calendar
