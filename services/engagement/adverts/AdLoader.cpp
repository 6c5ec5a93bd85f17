/*
 * Talks to the advert server through GraphQL: it fetches the units of a channel and reports the
 * start and the end of an impression. The three requests go through `Post`, which deals with a
 * missing server, failures and a loader that is gone by the time of the answer. Fetched units
 * leave through `AdUnitsUpdated`.
 */
#include "services/engagement/adverts/AdLoader.h"

#include <fmt/ranges.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "services/engagement/adverts/AdParser.h"
#include "services/engagement/adverts/QueryDetails.h"
#include "services/online/IServiceStates.h"
#include "services/online/graphql/QueryPool.h"
#include "services/online/graphql/QueryRequest.h"

namespace Corvane::Service::AdCore {

using Core::GraphQL::QueryRequest;

namespace {

void PrintAllAdUnits(const AdUnits& units) {
    for (const auto& [id, unit] : units)
        if (unit.Ad)
            Engine::Log::Info("AdCore.AdUnit: " + id + "\n" + unit.Ad->ToString());
}

}  // namespace

// The channel and the unit ids are read once, here, through `states_`, because the parameter has
// been moved from. A change of the states then starts a new fetch.
AdLoader::AdLoader(std::shared_ptr<IStatesProvider> states)
    : states_(std::move(states)),
      channelId_(states_->ChannelId()),
      adUnitIds_(states_->AdUnitIds()),
      self_(std::make_shared<AdLoader*>(this)),
      statesUpdated_(states_->StatesUpdated([this] { FillAdUnits(); })) {}

// Built for each fetch, so the language, time zone and installed apps are those of that moment.
// Two apps "a" and "b" give the tags "a,b".
AdLoader::Headers AdLoader::Header() const {
    return {{"Accept-Language", states_->Language()},
            {"X-TZ-Offset", std::to_string(states_->TimeZoneOffset())},
            {"X-Tags", fmt::format("{}", fmt::join(states_->InstalledApps(), ","))}};
}

// `complete` runs only for the status Complete; other answers are logged under `problem`. The
// completion keeps that pointer and not a copy of its text, so callers must pass a literal or
// something that lives as long.
void AdLoader::Post(const char* name, const char* text, const Json& variables, const char* problem,
                    std::function<void(AdLoader&, const Json&)> complete, Headers headers) {
    const auto completion = [=, self = std::weak_ptr(self_)](
                                const std::string&, QueryRequest::Status status, const Json& data) {
        // The answer may come after the loader's end; the lock then fails and the answer is
        // dropped.
        const auto loader = self.lock();
        if (!loader)
            return;
        if (status == QueryRequest::Status::Complete)
            complete(**loader, data);
        else
            Engine::Log::Error(fmt::format("AdLoader.{}: {}", problem, NameOf(status)));
    };
    // Most people have no server: that is no mistake.
    if (!states_->ServerUrl().empty())
        Core::GraphQL::QueryPool::Post(QueryRequest(name, text, completion, std::move(headers)),
                                       variables, *states_);
}

void AdLoader::FillAdUnits() {
    // Listeners get the optional as it was parsed, empty or not; the substitute serves the log
    // alone. After a failed request this doesn't run, so they keep the units they have.
    const auto take = [](AdLoader& loader, const Json& channel) {
        const std::optional<AdUnits> units = AdParser::ParseAdUnits(channel);
        PrintAllAdUnits(units.value_or(AdUnits()));
        loader.AdUnitsUpdated.Raise(units);
    };
    Post("channel", QueryDetails::ChannelDetails,
         {{"channelId", channelId_}, {"adUnitIds", adUnitIds_}}, "FillAdUnits", take, Header());
}

// Once the server has taken note of the start, the units are fetched again, so the next advert may
// be another one.
void AdLoader::StartAdImpression(const BaseAd& ad) {
    Post("startAdImpression", QueryDetails::StartAdImpressionDetails, {{"adId", ad.Id}},
         "StartAdImpression", [](AdLoader& loader, const Json&) { loader.FillAdUnits(); });
}

// Needs nothing from the answer, as the fetch already follows the start; a failure is still logged
// by `Post`.
void AdLoader::FinishAdImpression(const BaseAd& ad, const std::string& actionId) {
    Post("finishAdImpression", QueryDetails::FinishAdImpressionDetails,
         {{"adId", ad.Id}, {"actionId", actionId}}, "FinishAdImpression",
         [](AdLoader&, const Json&) {});
}

}  // namespace Corvane::Service::AdCore
