#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "services/engagement/adverts/Adverts.h"

namespace Corvane::Service {
class IStatesProvider;
}

namespace Corvane::Service::AdCore {

/// Asks the server for adverts, and tells it which ones were seen. Without a server it does
/// nothing. Main thread.
class AdLoader {
public:
    explicit AdLoader(std::shared_ptr<IStatesProvider> states);
    AdLoader(const AdLoader&) = delete;

    /// An answer came. None: it had no adverts at all.
    Engine::Event<const std::optional<AdUnits>&> AdUnitsUpdated;

    void FillAdUnits();
    /// The server may have another advert for the place then: all are asked for anew.
    void StartAdImpression(const BaseAd& ad);
    void FinishAdImpression(const BaseAd& ad, const std::string& actionId);

private:
    using Headers = std::map<std::string, std::string>;

    Headers Header() const;
    /// `complete` gets the part of the answer that is named like the query.
    void Post(const char* name, const char* text, const Json& variables, const char* problem,
              std::function<void(AdLoader&, const Json&)> complete, Headers headers = {});

    std::shared_ptr<IStatesProvider> states_;
    std::string channelId_;
    std::vector<std::string> adUnitIds_;
    std::shared_ptr<AdLoader*> self_;  // Answers come late: they hold it weakly.
    Engine::Subscription statesUpdated_;
};

}  // namespace Corvane::Service::AdCore
