#pragma once

#include <chrono>
#include <optional>
#include <string>

#include "engine/culture/TimeZone.h"

namespace Corvane {

/// A time zone, out of the platform's own data or asked for by name.
class AstronomyTimeZoneInfo {
public:
    static AstronomyTimeZoneInfo Utc();
    /// The device's zone.
    static AstronomyTimeZoneInfo Local();
    /// An unknown name gives UTC.
    static AstronomyTimeZoneInfo FindSystemTimeZoneById(const std::string& id);

    std::chrono::milliseconds GetUtcOffset(const Engine::DateTime& time) const;
    /// Without summer time.
    std::chrono::milliseconds BaseUtcOffset() const;

private:
    explicit AstronomyTimeZoneInfo(Engine::TimeZone zone) : zone_(std::move(zone)) {}

    Engine::TimeZone zone_;
};

}  // namespace Corvane
