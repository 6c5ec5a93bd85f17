/*
 * Asks for a zone's offset in one of two places: the engine's own zone object, when UTC or the
 * device's zone was chosen, or else the device's system, by the name given. A named zone is not
 * looked up until an offset is wanted.
 */
#include "astronomy/time/AstronomyTimeZoneInfo.h"

#include "astronomy/time/TimeUtils.h"
#include "engine/bridge/Bridge.h"

namespace Corvane {

using Engine::TimeZone;
using std::chrono::milliseconds;

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::Utc() {
    AstronomyTimeZoneInfo zone;
    zone.timeZoneInfo_ = TimeZone::Utc();
    return zone;
}

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::Local() {
    AstronomyTimeZoneInfo zone;
    zone.timeZoneInfo_ = TimeZone::Device();
    return zone;
}

AstronomyTimeZoneInfo AstronomyTimeZoneInfo::FindSystemTimeZoneById(const std::string& id) {
    AstronomyTimeZoneInfo zone;
    zone.id_ = id;
    return zone;
}

milliseconds AstronomyTimeZoneInfo::GetUtcOffset(const Engine::DateTime& time) const {
    if (timeZoneInfo_)
        return timeZoneInfo_->OffsetAt(time);
    // Milliseconds since 1970, always a multiple of 1000 because the timestamp is floored to whole
    // seconds.
    const auto moment = static_cast<int64_t>(1000 * TimeUtils::ConvertToUnixTimestamp(time));
    return milliseconds(Engine::Bridge::Current().SystemInfo().ZoneOffset(id_, moment));
}

milliseconds AstronomyTimeZoneInfo::BaseUtcOffset() const {
    return timeZoneInfo_ ? timeZoneInfo_->BaseOffset()
                         : milliseconds(Engine::Bridge::Current().SystemInfo().ZoneRawOffset(id_));
}

}  // namespace Corvane
