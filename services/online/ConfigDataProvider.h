#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"

namespace Corvane::Service {

class IBaseServiceStates;

/// The parts of the program's configuration.
struct ConfigQueryDetails {
    static constexpr const char* RequestTag = "app";
    static constexpr const char* ConfigTag = "config";    // options, see `RemoteConfig`
    static constexpr const char* RateTag = "rateConfig";  // when to ask for a rating
    static constexpr const char* ConfigDetails = "query app { app { id %tags% } }";
};

class IConfigDataProvider {
public:
    virtual ~IConfigDataProvider() = default;
    /// Null as long as nothing came. Valid until the next answer.
    virtual const Json* Data(const std::string& tag) const = 0;
    virtual Engine::Subscription DataFetchCompleted(
        std::function<void(const std::string& tag)> handler) = 0;
};

/// Asks the server once for the parts with these tags. Main thread.
class ConfigDataProvider : public IConfigDataProvider {
public:
    ConfigDataProvider(const IBaseServiceStates& states, std::vector<std::string> tags);
    ~ConfigDataProvider() override;

    const Json* Data(const std::string& tag) const override;
    Engine::Subscription DataFetchCompleted(
        std::function<void(const std::string& tag)> handler) override;

private:
    void RequestData(const IBaseServiceStates& states);
    void Take(const Json& app);

    std::vector<std::string> tags_;
    std::unique_ptr<Json> response_;
    Engine::Event<std::string> dataFetchCompleted_;
    std::shared_ptr<ConfigDataProvider*> self_;  // what a late answer looks for
};

}  // namespace Corvane::Service
