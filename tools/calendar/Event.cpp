#include "tools/calendar/Event.h"

#include "astronomy/time/DateText.h"
#include "tools/calendar/EventKinds.h"

namespace Corvane::Calendar {

std::string Event::Id() const {
    const std::string day = Astronomy::DateText(middle != 0 ? middle : start).substr(0, 10);
    return "event_2_" + std::string(KindOf(kind).name) + "_" + day + mark;
}

}  // namespace Corvane::Calendar
