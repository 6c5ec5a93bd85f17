#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/calendar/EventType.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// What the scene asks an astronomical event that it is to show.
class IShownEvent {
public:
    virtual ~IShownEvent() = default;

    /// The object at which people look; null when the event names none.
    virtual Sky::SkyObject* SelectedObject() = 0;
    /// Julian dates.
    virtual std::optional<double> StartDate() = 0;
    virtual std::optional<double> FinishJD() = 0;
    /// Each a kind's number, a hyphen and a number within the kind: "2-3".
    virtual std::vector<std::string> ObjectIDs() = 0;
    virtual bool IsOfType(EventType kind) = 0;
};

}  // namespace Corvane::Kelvara2
