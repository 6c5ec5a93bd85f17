#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <thread>

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "foundation/Dispatcher.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/TemporaryFolder.h"

/// A running layer with a server to talk to.
class NetTest : public testing::Test {
protected:
    NetTest() {
        Engine::Application::SetFolders({.content = {},
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Corvane::Dispatcher::Instance()->Ensure();
    }

    /// Frames go on until it holds, for ten seconds at most.
    bool StepUntil(const std::function<bool()>& condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            runtime_.Step();
        }
        return condition();
    }

    HttpTestServer server_;
    TemporaryFolder folder_;
    Engine::Runtime runtime_;
};
