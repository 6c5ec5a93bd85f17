/*
 * Defines the event that callers fill in, the interface through which the hub talks to a listener,
 * and the two listeners that the hub can set up itself. An event reaches a listener either whole
 * or as a category with parameters; the second form is also how a filter's replacement arrives.
 * Each listener names its type, by which filters can treat services differently.
 */
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>

namespace Corvane::Metrics {

enum class AnalyticsComponentType : int32_t { Google = 0, EventAnalytics = 1, Debug = 2 };

using Parameters = std::map<std::string, std::string>;

/// What somebody did: "Tab", "Click", "Planets".
struct AnalyticsEvent {
    std::string category;
    std::string action;
    std::string label;  // may be empty
    // None and 0 differ: an event with any number here isn't shown to the filters.
    std::optional<int64_t> value;
    bool useScreenAsParameter = false;
};

/// Turns the hub's calls into those of one service. Main thread.
class IAnalyticsComponent {
public:
    virtual ~IAnalyticsComponent() = default;
    virtual AnalyticsComponentType ComponentType() const = 0;

    // The listener decides how category, action, label and value are put together. It may throw:
    // the hub logs that and goes on to the next listener.
    virtual void LogEvent(const AnalyticsEvent& event) = 0;
    // The map comes by value, so a listener can add entries of its own and the hub can move a
    // replacement in.
    virtual void LogEvent(const std::string& category, Parameters parameters) = 0;
    virtual void LogEventBegin(const std::string& category, const Parameters& parameters) = 0;
    virtual void LogEventEnd(const std::string& category, const Parameters& parameters) = 0;
    virtual void LogError(const std::string& message, bool isFatal) = 0;
    virtual void LogScreen(const std::string& name) = 0;
    // Pausing and quitting do nothing unless a listener overrides them.
    virtual void OnApplicationPause(bool /*pause*/) {}
    virtual void OnApplicationQuit() {}
};

/// Sends events to the service for statistics, each with the screen on which it happened.
class EventAnalyticsComponent : public IAnalyticsComponent {
public:
    // Starts the SDK with this key, so making the object already has an effect outside it.
    explicit EventAnalyticsComponent(const std::string& key);

    AnalyticsComponentType ComponentType() const override {
        return AnalyticsComponentType::EventAnalytics;
    }
    void LogEvent(const AnalyticsEvent& event) override;
    void LogEvent(const std::string& category, Parameters parameters) override;
    void LogEventBegin(const std::string& category, const Parameters& parameters) override;
    void LogEventEnd(const std::string& category, const Parameters& parameters) override;
    void LogError(const std::string& message, bool isFatal) override;
    /// Sends nothing by itself.
    void LogScreen(const std::string& name) override { currentScreen_ = name; }

private:
    // Empty until the first LogScreen, then kept until the next one; it is read when an event is
    // sent, so the screen must be reported before the events that happen on it.
    std::string currentScreen_;
};

/// Writes the same calls into the log.
class DebugAnalyticsComponent : public IAnalyticsComponent {
public:
    AnalyticsComponentType ComponentType() const override { return AnalyticsComponentType::Debug; }
    void LogEvent(const AnalyticsEvent& event) override;
    void LogEvent(const std::string& category, Parameters parameters) override;
    void LogEventBegin(const std::string& category, const Parameters& parameters) override;
    void LogEventEnd(const std::string& category, const Parameters& parameters) override;
    void LogError(const std::string& message, bool isFatal) override;
    void LogScreen(const std::string& name) override;
};

}  // namespace Corvane::Metrics
