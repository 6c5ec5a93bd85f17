#pragma once

#include "services/engagement/Analytics.h"

namespace Corvane::Service::AdCore {

/// Takes apart what the centre of adverts reports, so that statistics can tell campaigns, adverts
/// and places from each other.
class AnalyticsFilter : public Metrics::IAnalyticsFilter {
public:
    bool ShouldSkipEvent(Metrics::AnalyticsComponentType, const Metrics::AnalyticsEvent&) override {
        return false;
    }
    std::optional<Tuned> TuneParameters(Metrics::AnalyticsComponentType type,
                                        const Metrics::AnalyticsEvent& event) override;
};

}  // namespace Corvane::Service::AdCore
