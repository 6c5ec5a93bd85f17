/*
 * Builds an event's lasting id from its kind, day and mark, and rounds distances for the texts.
 */
#include "tools/calendar/Event.h"

#include <cmath>

#include "astronomy/time/DateText.h"
#include "tools/calendar/EventKinds.h"

namespace Corvane::Calendar {

std::string Event::Id() const {
    const std::string day = Astronomy::DateText(middle != 0 ? middle : start).substr(0, 10);
    return "event_2_" + std::string(KindOf(kind).name) + "_" + day + mark;
}

std::vector<double> FarDistance(double km) {
    const double decimals = km < 1e9 ? 10 : 1;
    // 57,900,000 km gives 57.9 and 0.58; 1,433,000,000 km gives 1433 and 14.33.
    return {std::round(km / 1e6 * decimals) / decimals, std::round(km / 1e6) / 100};
}

}  // namespace Corvane::Calendar
