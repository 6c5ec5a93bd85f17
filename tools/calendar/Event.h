#pragma once

#include <string>
#include <vector>

#include "app/calendar/EventType.h"

namespace Corvane::Calendar {

using Kelvara2::EventType;

/// One event of the calendar. Dates are Julian dates in UTC.
struct Event {
    EventType kind{};
    double start = 0;
    double end = 0;  // 0: it is a moment
    std::string selected;
    std::vector<std::string> objects;
    /// Keys in the string table "events". Without a text the kind's own is shown.
    std::string name, text;
    /// In the gallery; empty: that of its kind.
    std::string picture;
    /// Whose picture shows it when it has none of its own: a gallery tag.
    std::string portrait;
    /// What fills "%value1%" and so on.
    std::vector<double> values;
    /// What tells it from others of the same kind and day; a part of its id.
    std::string mark;
    /// The moment whose day is in the id: an eclipse has the day of its middle.
    double middle = 0;

    /// Lasts: notifications and links carry it.
    std::string Id() const;
};

using Events = std::vector<Event>;

/// A distance between worlds, in km, as texts name it: "%value1%" million km. Chinese, Japanese and
/// Korean count in hundreds of millions and take "%value2%".
std::vector<double> FarDistance(double km);

/// What the calendar tells of: 1900 to 2100, and the Moon's months only 2000 to 2050.
struct Span {
    double from, to;  // Julian dates
};
constexpr Span TwoCenturies{2415020.5, 2488434.5}, MoonYears{2451544.5, 2470172.5};

}  // namespace Corvane::Calendar
