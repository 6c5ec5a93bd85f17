#include "astronomy/time/AstronomyTimeZoneInfo.h"

namespace Corvane {

using Engine::TimeZone;

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::Utc() {
    return AstronomyTimeZoneInfo(TimeZone::Utc());
}

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::Local() {
    return AstronomyTimeZoneInfo(TimeZone::Device());
}

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::FindSystemTimeZoneById(const std::string& id) {
    return AstronomyTimeZoneInfo(TimeZone::Find(id).value_or(TimeZone::Utc()));
}

std::chrono::milliseconds AstronomyTimeZoneInfo::GetUtcOffset(const Engine::DateTime& time) const {
    return zone_.OffsetAt(time);
}

std::chrono::milliseconds AstronomyTimeZoneInfo::BaseUtcOffset() const {
    return zone_.BaseOffset();
}

}  // namespace Corvane
