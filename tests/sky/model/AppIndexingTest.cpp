#include "sky/model/AppIndexing.h"

#include <gtest/gtest.h>

#include "tests/support/RecordingBridge.h"

TEST(AppIndexing, ReportsActionsByName) {
    Engine::RecordingBridge device;
    AppIndexing::EndAction(AppIndexing::Action::VIEW_ACTION, "Eclipse", "https://example.org/1");
    const auto calls = device.TakeCalls();
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_NE(calls[0].find("VIEW_ACTION"), std::string::npos) << calls[0];
    EXPECT_NE(calls[0].find("https://example.org/1"), std::string::npos) << calls[0];
}
