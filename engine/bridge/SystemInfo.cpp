#include "engine/bridge/SystemInfo.h"

#include "engine/culture/Culture.h"
#include "engine/culture/TimeZone.h"
#include "engine/runtime/DeviceProfile.h"

namespace Engine::Android {

namespace {

TimeZone Find(std::string_view zone) {
    return TimeZone::Find(zone).value_or(TimeZone::Utc());
}

}  // namespace

std::optional<int> SystemInfo::SdkInt() {
    return 30;
}

bool SystemInfo::Is24HourFormat() {
    return DeviceProfile::Current().clock24.value_or(Culture::Device().Has24HourClock());
}

std::string SystemInfo::Language() {
    return DeviceProfile::Current().language;
}

std::string SystemInfo::Country() {
    return DeviceProfile::Current().country;
}

int SystemInfo::ZoneOffset(std::string_view zone, int64_t unixMilliseconds) {
    return static_cast<int>(
        Find(zone).OffsetAt(std::chrono::milliseconds(unixMilliseconds)).count());
}

int SystemInfo::ZoneRawOffset(std::string_view zone) {
    return static_cast<int>(Find(zone).BaseOffset().count());
}

std::string SystemInfo::DefaultZone() {
    return TimeZone::Device().Name();
}

}  // namespace Engine::Android
