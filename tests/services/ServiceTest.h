#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/ContentServer.h"
#include "tests/support/RecordingBridge.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/texts/Localization.h"

/// A running layer with the project's content, folders of its own and the maker's server.
class ServiceTest : public testing::Test {
protected:
    ServiceTest() { Restart(); }

    /// Another run of the program with the same files.
    void Restart(const std::string& locale = "en_US", std::optional<Engine::DateTime> now = {}) {
        device_.reset();
        runtime_.reset();
        Engine::Application::SetFolders({.content = {},
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Engine::Options options;
        options.locale = locale;
        options.now = now;
        runtime_ = std::make_unique<Engine::Runtime>(options);
        device_ = std::make_unique<Engine::RecordingBridge>();
        device_->packages.installed = {"com.corvane.kelvara2"};
        Engine::Settings::Set("ServerURL", server_.Url(trouble_));
        Paths::InitEngineApplicationPaths();
        Corvane::Localization::Install();
        Corvane::Dispatcher::Instance()->Ensure();
    }
    /// From the next start on, such as "/~status=500".
    void SetTrouble(const std::string& trouble) { trouble_ = trouble; }
    /// How often the server was asked under paths that begin like this.
    int Requests(const std::string& path) {
        return int(std::ranges::count_if(server_.Server().Requests(), [&](const auto& request) {
            return request.path.starts_with(path);
        }));
    }

    std::string trouble_;
    ContentServer server_;
    TemporaryFolder folder_;
    std::unique_ptr<Engine::Runtime> runtime_;
    std::unique_ptr<Engine::RecordingBridge> device_;
};
