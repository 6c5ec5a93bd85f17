/*
 * Drives the analytics front end against a recording device and compares the SDK calls, log lines
 * and event counts that come out. An event passes the filters on its way to the service and the
 * added components; the small types below skip taps, rename pictures or throw. Filters and
 * components are added before the events that they should see.
 */
#include "services/engagement/Analytics.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/CrashReportHelper.h"
#include "tests/support/RecordingBridge.h"

using namespace Corvane::Metrics;
using Type = AnalyticsComponentType;

namespace {

struct Analyses : testing::Test {
    // The destructor's body runs before the members are destroyed, so `runtime` is still there
    // when the key is cleared.
    ~Analyses() override { Engine::Settings::Set("EventAnalyticsKey", ""); }

    Engine::Runtime runtime;
    // Declared after `runtime` and so destroyed before it.
    Engine::RecordingBridge device;
};

/// Keeps taps from the service, and names pictures anew for everybody.
struct Filter : IAnalyticsFilter {
    bool ShouldSkipEvent(Type type, const AnalyticsEvent& event) override {
        return type == Type::EventAnalytics && event.category == "Tap";
    }
    std::optional<Tuned> TuneParameters(Type, const AnalyticsEvent& event) override {
        if (event.category != "Picture")
            return std::nullopt;
        return Tuned{"Seen", {{"id", event.label}}};
    }
};

struct Broken : DebugAnalyticsComponent {
    void LogEvent(const AnalyticsEvent&) override { throw std::runtime_error("broken"); }
};

struct BrokenFilter : IAnalyticsFilter {
    bool ShouldSkipEvent(Type, const AnalyticsEvent&) override {
        throw std::runtime_error("no answer");
    }
    std::optional<Tuned> TuneParameters(Type, const AnalyticsEvent&) override {
        throw std::runtime_error("no parameters");
    }
};

struct Pauses : DebugAnalyticsComponent {
    void OnApplicationPause(bool pause) override { heard += pause ? "paused " : "back "; }
    std::string heard;
};

}  // namespace

TEST_F(Analyses, ComponentsHearWhenTheProgramIsPaused) {
    const auto component = std::make_shared<Pauses>();
    Analytics::Instance()->AddAnalytics(component);
    runtime.Step();
    runtime.SetPaused(true);
    // No step runs between the two changes, yet the component has to hear both, in order.
    runtime.SetPaused(false);
    runtime.Step();
    EXPECT_EQ(component->heard, "paused back ");
}

TEST_F(Analyses, NobodyIsCountedWithoutAKey) {
    Analytics::LogScreen("SpaceView");
    Analytics::LogEvent({"Tab", "Click", "Planets", {}, false});
    EXPECT_EQ(device.TakeCalls(), std::vector<std::string>{});
}

TEST_F(Analyses, TheServiceHearsWhatFiltersLeave) {
    Engine::Settings::Set("EventAnalyticsKey", "KEY");
    const Engine::Log::Capture log;
    // It is added first and throws for both questions; `Filter` must still be asked after it, or
    // the tap would reach the SDK and the picture would keep its name.
    Analytics::Instance()->AddFilter(std::make_shared<BrokenFilter>());
    Analytics::Instance()->AddFilter(std::make_shared<Filter>());
    Analytics::Instance()->AddAnalytics(std::make_shared<Broken>());
    Analytics::Instance()->AddAnalytics(std::make_shared<DebugAnalyticsComponent>());
    // Drops what the setup recorded, as the comparison below wants the calls of the events alone.
    device.TakeCalls();
    int events = 0;
    const auto counted = Analytics::Instance()->OnLogEvent.Add([&] { ++events; });
    Analytics::LogEvent({"Tab", "Click", "", {}, false});
    // A screen makes no SDK call of its own and isn't counted; it becomes the `Screen` parameter
    // of the events that follow, which is why the first event has none.
    Analytics::LogScreen("SearchView");
    Analytics::LogEvent({"Tab", "Click", "Planets", {}, false});
    Analytics::LogEvent({"Tap", "Click", "Mars", {}, false});
    Analytics::LogEvent({"Picture", "Open", "17", {}, false});
    Analytics::LogEvent({"Ad", "Show", "", 3, false});
    EXPECT_EQ(
        device.TakeCalls(),
        (std::vector<std::string>{
            R"(AnalyticsSdk.Event(Tab - Click, {}))",
            R"(AnalyticsSdk.Event(Tab - Click, {"Label": "Planets", "Screen": "SearchView"}))",
            R"(AnalyticsSdk.Event(Seen, {"Screen": "SearchView", "id": "17"}))",
            R"(AnalyticsSdk.Event(Ad - Show, {"Screen": "SearchView"}))"}));
    // The tap is counted too, although the filter keeps it from the SDK: five events, four calls.
    EXPECT_EQ(events, 5);
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "broken"));
    EXPECT_TRUE(log.Has(Engine::LogLevel::Info,
                        "Analytics.event: category: Tap action: Click label: Mars"));
}

TEST_F(Analyses, CrashReportsGetTheirLinesOnceTheServiceIsThere) {
    Corvane::Dispatcher::Instance()->Ensure();
    Corvane::CrashReportHelper::LogException("an exception alone");
    runtime.Step();
    // Had the exception been sent before the service answered, it would be taken away here and be
    // missing below; so the test shows that it waits and stays ahead of "later".
    device.TakeCalls();
    device.cloudBackend.status.AnswerFromAnotherThread("available");
    Corvane::CrashReportHelper::Log("later");
    runtime.Step();
    EXPECT_EQ(device.TakeCalls(),
              (std::vector<std::string>{R"(CrashReports.Exception(an exception alone))",
                                        R"(CrashReports.Log(later))"}));
}
