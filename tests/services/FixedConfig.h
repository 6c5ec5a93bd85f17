/*
 * Hands out two JSON fields that a test fills directly; a null field counts as no data, and nobody
 * hears of a change until the test raises `completed` with a tag.
 */
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/core/Json.h"
#include "services/online/ConfigDataProvider.h"

/// The program's configuration as a test wants it.
class FixedConfig : public Corvane::Service::IConfigDataProvider {
public:
    const Json* Data(const std::string& tag) const override {
        const Json& part = tag == "rateConfig" ? rateConfig : config;
        return part.is_null() ? nullptr : &part;
    }
    Engine::Subscription DataFetchCompleted(
        std::function<void(const std::string&)> handler) override {
        return completed.Add(std::move(handler));
    }

    Json config, rateConfig;
    Engine::Event<std::string> completed;
};
