#pragma once

#include <string>
#include <string_view>

#include "app/calendar/EventType.h"
#include "engine/core/JsonForward.h"
#include "engine/math/Rect.h"

namespace Corvane::Kelvara2 {

/// A kind of event: what it is called, what it is, and its place on the sheet of icons.
class CalendarEventType {
public:
    /// Stands before the GUID in the id of each type.
    static constexpr std::string_view Prefix = "eventType_2_";

    /// Throws a FormatError when the document has no id.
    explicit CalendarEventType(const Json& document);

    const std::string& ID() const { return typeID_; }
    std::string Name() const;
    std::string Description() const;
    const std::string& MediaID() const { return mediaID_; }
    EventType Kind() const { return enumedType_; }
    /// Points of the sheet at pixel scale 1, from its upper left corner; empty: no icon.
    Engine::Rect IconRect() const;

    /// The kind that a type's whole id stands for; null when there is none.
    static const EventType* TypeByID(std::string_view id);

private:
    std::string typeID_, name_, description_, mediaID_;
    EventType enumedType_ = EventType::Custom;
};

}  // namespace Corvane::Kelvara2
