#pragma once

#include <string>

#include "engine/core/Json.h"

namespace Corvane {

/// What a notification that somebody opened has to say.
struct NotificationEventArgs {
    static NotificationEventArgs FromText(std::string json);
    static NotificationEventArgs FromValues(::Json values);

    ::Json dict;       // an object, or null when the text is none
    std::string Json;  // the same as a text
};

}  // namespace Corvane
