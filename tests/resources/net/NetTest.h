#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

/// A running layer with a server to talk to.
class NetTest : public testing::Test {
protected:
    NetTest() { Restart(); }

    /// Ends the layer and starts it again, as when people do so with the program.
    void Restart() {
        runtime_.reset();
        runtime_.emplace();
        Engine::Application::SetFolders({.content = {},
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Corvane::Dispatcher::Instance()->Ensure();
    }

    HttpTestServer server_;
    TemporaryFolder folder_;
    std::optional<Engine::Runtime> runtime_;
};
