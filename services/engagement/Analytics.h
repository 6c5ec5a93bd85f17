#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/threads/Singleton.h"
#include "services/engagement/AnalyticsComponent.h"

namespace Corvane::Metrics {

/// May keep events from a component, or send something else in their place. Main thread.
class IAnalyticsFilter {
public:
    struct Tuned {
        std::string category;
        Parameters parameters;
    };

    virtual ~IAnalyticsFilter() = default;
    virtual bool ShouldSkipEvent(AnalyticsComponentType type, const AnalyticsEvent& event) = 0;
    /// None: the event stays as it is.
    virtual std::optional<Tuned> TuneParameters(AnalyticsComponentType type,
                                                const AnalyticsEvent& event) = 0;
};

/// Where the program tells what people do in it. Out of the box nobody listens: the service needs
/// the setting "EventAnalyticsKey", and lines in the log "AnalyticsLog" = 1. Main thread.
class Analytics : public Singleton<Analytics> {
    ENGINE_CLASS(Analytics)
public:
    static void LogEvent(const AnalyticsEvent& event);
    static void LogEvent(const std::string& category, const Parameters& parameters);
    static void LogEventBegin(const std::string& category, const Parameters& parameters);
    static void LogEventEnd(const std::string& category, const Parameters& parameters);
    static void LogError(const std::string& message, bool isFatal);
    /// The screen that is in front now.
    static void LogScreen(const std::string& name);

    void AddAnalytics(std::shared_ptr<IAnalyticsComponent> component);
    /// The first one that changes an event decides.
    void AddFilter(std::shared_ptr<IAnalyticsFilter> filter);

    /// After each event.
    Engine::Event<> OnLogEvent;

    void OnCreate() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    static void ForEach(const std::function<void(Analytics&, IAnalyticsComponent&)>& call);
    static void RaiseLogged();
    void Filter(IAnalyticsComponent& component, const AnalyticsEvent& event);

    std::vector<std::shared_ptr<IAnalyticsComponent>> components_;
    std::vector<std::shared_ptr<IAnalyticsFilter>> filters_;
};

}  // namespace Corvane::Metrics
