#include "engine/core/Event.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Event, CallsHandlersInOrderOfSubscription) {
    Event<int> event;
    std::vector<int> calls;
    const auto first = event.Add([&](int n) { calls.push_back(n); });
    const auto second = event.Add([&](int n) { calls.push_back(n * 10); });
    event.Raise(1);
    event.Raise(2);
    EXPECT_EQ(calls, (std::vector{1, 10, 2, 20}));
}

TEST(Event, ChangesDuringARaise) {
    Event<> event;
    std::string calls;
    Subscription late, victim;
    const auto first = event.Add([&] {
        calls += "a";
        victim.Reset();
        if (calls == "a")
            late = event.Add([&] { calls += "c"; });
    });
    victim = event.Add([&] { calls += "b"; });
    event.Raise();
    EXPECT_EQ(calls, "a") << "removed handlers are skipped, new ones wait";
    event.Raise();
    EXPECT_EQ(calls, "aac");
}

TEST(Event, ClearDuringARaiseSilencesTheRest) {
    Event<> event;
    int calls = 0;
    const auto first = event.Add([&] { event.Clear(); });
    const auto second = event.Add([&] { ++calls; });
    event.Raise();
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(event.HasHandlers());
}

TEST(Event, AHandlerThatThrowsDoesNotStopTheOthers) {
    Log::Capture capture;
    Event<> event;
    bool reached = false;
    const auto first = event.Add([] { throw std::runtime_error("broken"); });
    const auto second = event.Add([&] { reached = true; });
    event.Raise();
    EXPECT_TRUE(reached);
    EXPECT_TRUE(capture.Has(LogLevel::Error, "Event handler: broken"));
}

TEST(Event, SubscriptionMayOutliveItsEvent) {
    Subscription subscription;
    {
        Event<> event;
        subscription = event.Add([] {});
    }
    subscription.Reset();
}

TEST(MultiFunction, AnswersTheLastHandlersResult) {
    MultiFunction<int(int)> function;
    EXPECT_EQ(function.Raise(1), 0);
    const auto first = function.Add([](int n) { return n + 1; });
    const auto second = function.Add([](int n) { return n + 2; });
    EXPECT_EQ(function.Raise(1), 3);
    function.Set([](int) { return 7; });
    EXPECT_EQ(function.Raise(1), 7);
}
