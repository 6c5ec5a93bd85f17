/*
 * Translates the hub's calls for two listeners: one hands them to the analytics SDK behind the
 * bridge, the other writes them as text lines through NativeLog. In the first, structured events
 * and errors are turned into a category with string parameters and end in one overload, which adds
 * the current screen. Timed events go straight to the SDK with the caller's parameters alone.
 */
#include "services/engagement/AnalyticsComponent.h"

#include <fmt/format.h>

#include "engine/bridge/Bridge.h"
#include "foundation/device/NativeLog.h"
#include "foundation/device/Versions.h"

namespace Corvane::Metrics {

namespace {

auto& Sdk() {
    return Engine::Bridge::Current().AnalyticsSdk();
}

// Parameters are strings, so a flag needs a spelling; both components use this one.
const char* Told(bool value) {
    return value ? "True" : "False";
}

}  // namespace

// --- The service ---

EventAnalyticsComponent::EventAnalyticsComponent(const std::string& key) {
    // The version is set before Start, so the SDK has it when it begins. Major 3, minor 1 and
    // build 42 give "3.1.42".
    const VersionNumber version = Versions::Version();
    Sdk().SetVersion(fmt::format("{}.{}.{}", version.Major(), version.Minor(), version.Build()));
    Sdk().Start(key);
}

// "Tab", "Click", "Planets" with value 7 becomes the category "Tab - Click" with Label = Planets
// and Value = 7. The value goes along only beside a label; with an empty label the parameters
// start out empty.
void EventAnalyticsComponent::LogEvent(const AnalyticsEvent& event) {
    Parameters parameters;
    if (!event.label.empty()) {
        parameters["Label"] = event.label;
        if (event.value)
            parameters["Value"] = std::to_string(*event.value);
    }
    LogEvent(event.category + " - " + event.action, std::move(parameters));
}

// The map is this method's own copy, so adding the screen doesn't change the caller's. A "Screen"
// entry that came with it is overwritten; before the first LogScreen nothing is added.
void EventAnalyticsComponent::LogEvent(const std::string& category, Parameters parameters) {
    if (!currentScreen_.empty())
        parameters["Screen"] = currentScreen_;
    Sdk().Event(category, parameters);
}

void EventAnalyticsComponent::LogEventBegin(const std::string& category,
                                            const Parameters& parameters) {
    Sdk().BeginTimed(category, parameters);
}

void EventAnalyticsComponent::LogEventEnd(const std::string& category,
                                          const Parameters& parameters) {
    Sdk().EndTimed(category, parameters);
}

void EventAnalyticsComponent::LogError(const std::string& message, bool isFatal) {
    // Takes the overload with parameters, so an error carries the screen too.
    LogEvent("Error", {{"Message", message}, {"IsFatal", Told(isFatal)}});
}

// --- The log ---

void DebugAnalyticsComponent::LogEvent(const AnalyticsEvent& event) {
    std::string line =
        fmt::format("Analytics.event: category: {} action: {}", event.category, event.action);
    if (!event.label.empty()) {
        line += " label: " + event.label;
        if (event.value)
            line += fmt::format(" value: {}", *event.value);
    }
    NativeLog::Log(line);
}

void DebugAnalyticsComponent::LogEvent(const std::string& category, Parameters parameters) {
    std::string line = fmt::format("Analytics.event: category: {} params: \n", category);
    // The map is sorted, so the pairs stand in order of their names, whatever order they were
    // added in: "[Label : Planets] [Value : 7] ".
    for (const auto& [name, value] : parameters)
        line += fmt::format("[{} : {}] ", name, value);
    NativeLog::Log(line);
}

void DebugAnalyticsComponent::LogEventBegin(const std::string& category,
                                            const Parameters& parameters) {
    LogEvent(category, parameters);
}

void DebugAnalyticsComponent::LogEventEnd(const std::string& category,
                                          const Parameters& parameters) {
    LogEvent(category, parameters);
}

void DebugAnalyticsComponent::LogError(const std::string& message, bool isFatal) {
    NativeLog::Log(fmt::format("Analytics.error: {} isFatal: {}", message, Told(isFatal)));
}

void DebugAnalyticsComponent::LogScreen(const std::string& name) {
    NativeLog::Log("Analytics.screen: " + name);
}

}  // namespace Corvane::Metrics
