#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine::Android {

/// Facts that the device's system knows.
class SystemInfo {
public:
    virtual ~SystemInfo() = default;

    /// The level of the system's interfaces; none when it can't be read.
    virtual std::optional<int> SdkInt();
    virtual bool Is24HourFormat();
    virtual std::string Language();
    virtual std::string Country();

    /// Milliseconds to add to UTC. A zone that nobody knows is UTC.
    virtual int ZoneOffset(std::string_view zone, int64_t unixMilliseconds);
    virtual int ZoneRawOffset(std::string_view zone);
    virtual std::string DefaultZone();
};

}  // namespace Engine::Android
