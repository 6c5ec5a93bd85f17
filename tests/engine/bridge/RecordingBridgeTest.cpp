#include "tests/support/RecordingBridge.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace Engine {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(RecordingBridge, WritesDownCallsAndAnswersWhenTold) {
    RecordingBridge device;
    device.permissions.granted = {"a"};
    Android::Permissions& permissions = Bridge::Current().Permissions();
    EXPECT_TRUE(permissions.Has({"a"}));
    EXPECT_FALSE(permissions.Has({"a", "b"}));

    std::atomic<int> answers = 0;
    const auto count = [&](int code, int result) { answers += 100 * code + result; };
    permissions.Request({"a", "b"}, 10, count);
    EXPECT_EQ(answers, 0);
    device.permissions.results.AnswerFromAnotherThread(Android::Permissions::Denied);
    EXPECT_EQ(answers, 1002);
    device.permissions.results.Answer(Android::Permissions::Granted);  // Nobody waits any more.
    device.permissions.results.atOnce = Android::Permissions::Cancelled;
    permissions.Request({"c"}, 1, count);
    EXPECT_EQ(answers, 1103);

    Bridge::Current().Activity().MoveTaskToBack(true);
    Bridge::Current().WebViews().Make("7")->SetMargins(1, 2, 3, 4);
    Bridge::Current().AnalyticsSdk().Event("start", {{"key", "value"}});
    EXPECT_THAT(device.TakeCalls(),
                ElementsAre("Permissions.Request([a, b], 10)", "Permissions.Request([c], 1)",
                            "Activity.MoveTaskToBack(true)", "WebViews.Make(7)",
                            "WebView.SetMargins(7, 1, 2, 3, 4)", "WebView.Destroy(7)",
                            R"(AnalyticsSdk.Event(start, {"key": "value"}))"));
    EXPECT_THAT(device.TakeCalls(), IsEmpty());
}

TEST(RecordingBridge, TakesCallsAndAnswersFromManyThreads) {
    RecordingBridge device;
    std::atomic<int> answers = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        threads.emplace_back([&] {
            for (int j = 0; j < 100; ++j) {
                device.permissions.Request({"a"}, 1, [&](int, int) { ++answers; });
                device.permissions.results.Answer(0);
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
    device.permissions.results.Answer(0);
    EXPECT_EQ(answers, 800);
    EXPECT_EQ(device.TakeCalls().size(), 800u);
}

TEST(RecordingBridge, LeavesTheDesktopBehind) {
    { const RecordingBridge device; }
    EXPECT_FALSE(Bridge::Current().Sharing().OpenRate("app"));
}

}  // namespace Engine
