#pragma once

#include <optional>

#include "services/online/IServiceStates.h"

namespace Corvane::Service {

/// Enough for questions that are the same in all languages.
template <class Interface>
class ServiceStates : public Interface {
public:
    /// The setting "GraphQLURL", or else "/graphql" of the server of everything.
    std::string ServerUrl() const override;
    std::string ViewerId() const override;
    std::string ChannelId() const override;
};

using BaseServiceStates = ServiceStates<IBaseServiceStates>;

/// What news and adverts tell about this device. Main thread.
class StatesProvider : public ServiceStates<IStatesProvider> {
public:
    /// Where adverts may appear; may be empty.
    std::function<std::vector<std::string>()> GetAdUnitIds;

    std::string Language() const override;
    int TimeZoneOffset() const override;
    std::vector<std::string> InstalledApps() const override;
    std::vector<std::string> AdUnitIds() const override;
    Engine::Subscription StatesUpdated(std::function<void()> handler) override;
    void Update() override;

private:
    Engine::Event<> statesUpdated_;
    // Found at the first question.
    mutable std::optional<int> timeZoneOffset_;
    mutable std::optional<std::vector<std::string>> installedApps_;
};

}  // namespace Corvane::Service
