/*
 * Splits the packed names in the two impression events into separate parameters. A finish with
 * action "c1:a7" and label "search:ok" becomes Campaign c1, Ad a7, UnitId search and Action ok.
 * Other events, and all events for Google, give none, as does a text without a colon, which is
 * also logged.
 */
#include "services/engagement/adverts/AnalyticsFilter.h"

#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

namespace Corvane::Service::AdCore {

namespace {

/// "a:b:c" → "a", "b:c"
std::pair<std::string, std::string> Cut(const std::string& text) {
    // Only the first colon cuts, so the first name can't contain one, but the second can.
    const size_t colon = text.find(':');
    if (colon == std::string::npos)
        throw std::invalid_argument("expected two names with a colon, got \"" + text + "\"");
    return {text.substr(0, colon), text.substr(colon + 1)};
}

}  // namespace

std::optional<AnalyticsFilter::Tuned> AnalyticsFilter::TuneParameters(
    Metrics::AnalyticsComponentType type, const Metrics::AnalyticsEvent& event) {
    const bool isStart = event.category == "AdCoreStartImpression";
    const bool isFinish = event.category == "AdCoreFinishImpression";
    if (type == Metrics::AnalyticsComponentType::Google || !(isStart || isFinish))
        return std::nullopt;
    try {
        const auto [campaign, ad] = Cut(event.action);
        Metrics::Parameters parameters{{"Campaign", campaign}, {"Ad", ad}};
        // A start has no action yet, so its label is the unit alone and isn't cut.
        if (isStart)
            parameters["UnitId"] = event.label;
        else
            std::tie(parameters["UnitId"], parameters["Action"]) = Cut(event.label);
        return Tuned{event.category, std::move(parameters)};
    } catch (const std::exception& exception) {
        Engine::Log::Error(std::string("Error in AnalyticsFilter: ") + exception.what());
        return std::nullopt;
    }
}

}  // namespace Corvane::Service::AdCore
