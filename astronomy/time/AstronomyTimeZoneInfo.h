#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "engine/culture/TimeZone.h"

namespace Corvane {

/// A time zone: UTC, the device's own, or one that the device's system knows by name.
class AstronomyTimeZoneInfo {
public:
    static AstronomyTimeZoneInfo Utc();
    static AstronomyTimeZoneInfo Local();
    /// An unknown name counts as UTC.
    static AstronomyTimeZoneInfo FindSystemTimeZoneById(const std::string& id);

    std::chrono::milliseconds GetUtcOffset(const Engine::DateTime& time) const;
    /// Without summer time.
    std::chrono::milliseconds BaseUtcOffset() const;

private:
    std::optional<Engine::TimeZone> timeZoneInfo_;
    std::string id_;  // for the device's system, when there is no zone data
};

}  // namespace Corvane
