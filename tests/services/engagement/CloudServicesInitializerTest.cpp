/*
 * Answers the question for the online services' status through the recording device and checks
 * that waiting actions run and that a failure is logged.
 */
#include "services/engagement/CloudServicesInitializer.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "tests/support/RecordingBridge.h"

using Corvane::Initializer::CloudServicesInitializer;

namespace {

struct CloudServices : testing::Test {
    Engine::Runtime runtime;
    Engine::RecordingBridge device;
};

}  // namespace

TEST_F(CloudServices, ActionsForOnlineServicesRunOnceHoweverLateTheyCome) {
    auto* services = CloudServicesInitializer::Instance();
    int early = 0, late = 0;
    services->WhenDependenciesResolved([&] { ++early; });
    EXPECT_FALSE(services->IsDependenciesResolved());
    device.cloudBackend.status.AnswerFromAnotherThread("available");
    // Registered after the answer, this action finds the services resolved; no runtime step
    // follows, so both actions must have run by the time the counts are read.
    services->WhenDependenciesResolved([&] { ++late; });
    EXPECT_EQ(early, 1);
    EXPECT_EQ(late, 1);
}

TEST_F(CloudServices, FailedOnlineServicesAreAnErrorWithTheirStatus) {
    const Engine::Log::Capture log;
    CloudServicesInitializer::Instance();
    device.cloudBackend.status.Answer("out of date");
    EXPECT_TRUE(log.Contains(Engine::LogLevel::Error, "out of date"));
}
