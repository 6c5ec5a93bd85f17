/*
 * Answers how far a zone is from UTC by asking ICU. A TimeZone holds only a name; Data turns it
 * into ICU's zone object, from a cache that each thread has for itself. Names get into a TimeZone
 * through Find, which checks them, or as the fixed "UTC", and so the other methods use the result
 * of Data without a test for null.
 */
#include "engine/culture/TimeZone.h"

#include <unicode/basictz.h>
#include <unicode/timezone.h>

#include <memory>
#include <unordered_map>

#include "engine/core/Errors.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine {

namespace {

using std::chrono::milliseconds;

/// Made once per thread and kept, since that takes far longer than to ask it. Null: no such zone.
const icu::TimeZone* Data(const std::string& name) {
    thread_local std::unordered_map<std::string, std::unique_ptr<icu::TimeZone>> zones;
    // A failed name stays in the map as null, so it is looked up in ICU only once per thread.
    const auto [place, isNew] = zones.try_emplace(name);
    if (isNew) {
        std::unique_ptr<icu::TimeZone> zone(
            icu::TimeZone::createTimeZone(icu::UnicodeString::fromUTF8(name)));
        if (*zone != icu::TimeZone::getUnknown())
            place->second = std::move(zone);
    }
    return place->second.get();
}

milliseconds Offset(const std::string& name, double unixMilliseconds, bool isLocal) {
    int32_t base = 0;
    int32_t summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    Data(name)->getOffset(unixMilliseconds, isLocal, base, summer, error);
    if (U_FAILURE(error))
        throw ArgumentError("TimeZone: " + name + ": " + u_errorName(error));
    // Both parts are in milliseconds: Berlin in July has 3,600,000 of each, two hours together.
    return milliseconds(base + summer);
}

const DateTime& UnixEpoch() {
    static const DateTime epoch(1970, 1, 1);
    return epoch;
}

}  // namespace

TimeZone TimeZone::Utc() {
    return TimeZone("UTC");
}

TimeZone TimeZone::Device() {
    return Find(DeviceProfile::Current().timeZone).value_or(Utc());
}

std::optional<TimeZone> TimeZone::Find(std::string_view name) {
    std::string text(name);
    if (!Data(text))
        return std::nullopt;
    return TimeZone(std::move(text));
}

milliseconds TimeZone::BaseOffset() const {
    return milliseconds(Data(name_)->getRawOffset());
}

milliseconds TimeZone::OffsetAt(const DateTime& time) const {
    const bool isLocal = time.GetKind() == DateTimeKind::Unspecified;
    // ToUtc would read a time without a kind as the device's local time, so such a time goes to
    // ICU unchanged, marked as local to this zone. The epoch's own kind doesn't matter, as
    // subtraction only compares ticks.
    const auto since = (isLocal ? time : time.ToUtc()) - UnixEpoch();
    return Offset(name_, std::chrono::duration<double, std::milli>(since).count(), isLocal);
}

milliseconds TimeZone::OffsetAt(milliseconds unixTime) const {
    return Offset(name_, static_cast<double>(unixTime.count()), false);
}

}  // namespace Engine
