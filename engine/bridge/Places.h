#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"

namespace Engine::Android {

/// Knows where the device is, when somebody wants to know it. Not available here.
class Places {
public:
    struct Place {
        double latitude = 0;   // degrees, north positive
        double longitude = 0;  // degrees, east positive
        double altitude = 0;   // metres; 0 when unknown
    };
    using Checked = std::function<void(bool available)>;

    virtual ~Places() = default;

    /// Whether there is a service for places. The answer comes at once or later, on any thread.
    virtual void CheckAvailable(Checked checked) { checked(false); }
    /// Looks for the place until `Stop`.
    virtual void Start() {}
    virtual void Stop() {}

    /// All from any thread.
    Event<Place> Found;
    /// The person keeps the place from the program.
    Event<> Denied;
    Event<std::string> Failed;
};

}  // namespace Engine::Android
