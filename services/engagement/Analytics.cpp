/*
 * Passes what the program reports to the listening components one after another, and lets filters
 * drop or replace an event on its way to each of them. The static calls go through ForEach, which
 * finds the hub and runs each component inside Guard, so one that throws loses only its own
 * delivery. Event calls then raise OnLogEvent once per call, not per component; errors and screens
 * don't. After the hub is destroyed the static calls do nothing.
 */
#include "services/engagement/Analytics.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/runtime/Settings.h"

ENGINE_REGISTER(Corvane::Metrics::Analytics, "Corvane.Metrics.Analytics")

namespace Corvane::Metrics {

void Analytics::Describe(Engine::ClassBuilder<Analytics>&) {}

void Analytics::OnCreate() {
    if (const std::string key = Engine::Settings::Text("EventAnalyticsKey"); !key.empty())
        AddAnalytics(std::make_shared<EventAnalyticsComponent>(key));
    if (Engine::Settings::Text("AnalyticsLog") == "1")
        AddAnalytics(std::make_shared<DebugAnalyticsComponent>());
}

void Analytics::AddAnalytics(std::shared_ptr<IAnalyticsComponent> component) {
    // Compares pointers: the same object added twice gets each event once, while two objects of
    // one type both count.
    if (std::ranges::count(components_, component) == 0)
        components_.push_back(std::move(component));
}

void Analytics::AddFilter(std::shared_ptr<IAnalyticsFilter> filter) {
    filters_.push_back(std::move(filter));
}

namespace {

/// A component or filter that fails keeps nothing from the others.
void Guard(const std::function<void()>& call) {
    try {
        call();
    } catch (...) {
        Engine::Log::CurrentException("Analytics");
    }
}

}  // namespace

void Analytics::ForEach(const std::function<void(Analytics&, IAnalyticsComponent&)>& call) {
    if (IsDestroyed())
        return;
    Analytics& hub = *Instance();
    // Walks a copy, so a component that adds another during its call doesn't upset the loop. The
    // new one hears from the next report on.
    for (const auto& component : std::vector(hub.components_))
        Guard([&] { call(hub, *component); });
}

void Analytics::RaiseLogged() {
    if (!IsDestroyed())
        Instance()->OnLogEvent.Raise();
}

void Analytics::Filter(IAnalyticsComponent& component, const AnalyticsEvent& event) {
    const AnalyticsComponentType type = component.ComponentType();
    bool isSkipped = false;
    std::optional<IAnalyticsFilter::Tuned> tuned;
    // Once one filter says skip, the rest aren't asked. A filter that throws leaves isSkipped as
    // it was, so its failure doesn't hold the event back.
    for (const auto& filter : filters_)
        Guard([&] { isSkipped = isSkipped || filter->ShouldSkipEvent(type, event); });
    if (isSkipped)
        return;
    // Filters are asked in the order they were added, with the original event, until one answers.
    // One that throws leaves tuned empty, and the next gets its turn.
    for (const auto& filter : filters_)
        if (!tuned)
            Guard([&] { tuned = filter->TuneParameters(type, event); });
    if (tuned)
        component.LogEvent(tuned->category, std::move(tuned->parameters));
    else
        component.LogEvent(event);
}

// An event with a value goes past the filters, even when that value is 0: the optional is tested,
// not the number.
void Analytics::LogEvent(const AnalyticsEvent& event) {
    ForEach([&](Analytics& hub, IAnalyticsComponent& component) {
        // Numbers are sent as they are.
        if (event.value)
            component.LogEvent(event);
        else
            hub.Filter(component, event);
    });
    RaiseLogged();
}

// A category with ready parameters doesn't pass the filters either.
void Analytics::LogEvent(const std::string& category, const Parameters& parameters) {
    ForEach([&](Analytics&, auto& component) { component.LogEvent(category, parameters); });
    RaiseLogged();
}

void Analytics::LogEventBegin(const std::string& category, const Parameters& parameters) {
    ForEach([&](Analytics&, auto& component) { component.LogEventBegin(category, parameters); });
    RaiseLogged();
}

void Analytics::LogEventEnd(const std::string& category, const Parameters& parameters) {
    ForEach([&](Analytics&, auto& component) { component.LogEventEnd(category, parameters); });
    RaiseLogged();
}

void Analytics::LogError(const std::string& message, bool isFatal) {
    ForEach([&](Analytics&, auto& component) { component.LogError(message, isFatal); });
}

void Analytics::LogScreen(const std::string& name) {
    ForEach([&](Analytics&, auto& component) { component.LogScreen(name); });
}

void Analytics::OnPause(bool paused) {
    ForEach([&](Analytics&, auto& component) { component.OnApplicationPause(paused); });
}

void Analytics::OnQuit() {
    ForEach([](Analytics&, auto& component) { component.OnApplicationQuit(); });
}

}  // namespace Corvane::Metrics
