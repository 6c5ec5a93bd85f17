#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane::Service {

/// Who asks a server, and which.
class IBaseServiceStates {
public:
    virtual ~IBaseServiceStates() = default;
    /// Without a slash at the end; empty when there is no server.
    virtual std::string ServerUrl() const = 0;
    /// Tells installations apart, not people.
    virtual std::string ViewerId() const = 0;
    virtual std::string ChannelId() const = 0;
};

class IServiceStates : public IBaseServiceStates {
public:
    /// "en", "zh-TW"
    virtual std::string Language() const = 0;
    /// Minutes east of UTC.
    virtual int TimeZoneOffset() const = 0;
    /// The maker's programs on this device, by the names that adverts know.
    virtual std::vector<std::string> InstalledApps() const = 0;
};

class IStatesProvider : public IServiceStates {
public:
    virtual std::vector<std::string> AdUnitIds() const = 0;
    virtual Engine::Subscription StatesUpdated(std::function<void()> handler) = 0;
    /// Looks whether time zone or programs have changed since they were asked for.
    virtual void Update() = 0;
};

}  // namespace Corvane::Service
