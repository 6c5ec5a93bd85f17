#pragma once

#include <array>
#include <string_view>

#include "app/calendar/EventType.h"

namespace Corvane::Calendar {

/// A kind of event that the calendar knows.
struct EventKind {
    Kelvara2::EventType type;
    std::string_view name;  // begins its keys in the table of texts
    std::string_view guid;  // names it in the calendar's files
};

extern const std::array<EventKind, 28> EventKinds;

const EventKind& KindOf(Kelvara2::EventType type);

/// Spacecraft with a category and an icon of their own.
inline constexpr std::string_view ObjectsWithCategory[] = {"6-25544", "6-20580", "10-201107001",
                                                           "10-199706101", "10-200600101"};

}  // namespace Corvane::Calendar
