#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <string_view>

#include "engine/culture/DateTime.h"

namespace Engine {

/// A zone of the world with its history, "Europe/Berlin". Any thread.
class TimeZone {
public:
    static TimeZone Utc();
    /// Where the device is.
    static TimeZone Device();
    /// None when there is no such zone.
    static std::optional<TimeZone> Find(std::string_view name);

    const std::string& Name() const { return name_; }

    /// What has to be added to UTC; without summer time.
    std::chrono::milliseconds BaseOffset() const;
    /// The same at a moment, with summer time. A date without a kind is the time of this zone: an
    /// hour that comes twice or never counts as standard time.
    std::chrono::milliseconds OffsetAt(const DateTime& time) const;
    /// Milliseconds since 1970.
    std::chrono::milliseconds OffsetAt(std::chrono::milliseconds unixTime) const;

private:
    explicit TimeZone(std::string name) : name_(std::move(name)) {}

    std::string name_;
};

}  // namespace Engine
